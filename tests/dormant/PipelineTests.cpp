/*
 * Checks which tasks of a pipeline run after success, failure or cancelling, how an executor lines
 * up whole pipelines, and how a queue of configuration steps goes on after an error. Step adds its
 * name to the Story that the pipeline hands to its tasks, so comparing stories shows both what ran
 * and in which order. Tasks are completed at once or by hand through a TaskSource, so the tests
 * need no waiting.
 */
#include "dormant/apphost/Pipeline.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

using Story = std::vector<std::string>;
using Case = PipelineTaskRunCase;
using Result = PipelineTaskStatus;

class Step : public IPipelineTask<Story> {
public:
    Step(std::string name, Case runCase, std::function<Task<Result>(IPipeline&)> run = {})
        : name(std::move(name)), runCase(runCase), run(std::move(run)) {}
    Case RunCase() const override { return runCase; }
    Task<Result> ExecuteAsync(IPipeline& pipeline, Story& story) override {
        // Written before the function runs, so a step that throws or fails still appears in the
        // story.
        story.push_back(name);
        // A step without a function succeeds at once.
        return run ? run(pipeline) : Task<Result>::Completed(Result::Succeeded);
    }

private:
    std::string name;
    Case runCase;
    std::function<Task<Result>(IPipeline&)> run;
};

// Throws straight from the call and doesn't return a failed task. The pipeline must turn this into
// the status Failed, just as for a task that returns Failed.
Task<Result> Raise(IPipeline&) {
    throw std::runtime_error("broken");
}

}  // namespace

TEST(Pipeline, TasksRunAfterSuccessFailureOrCancelling) {
    struct Row {
        std::function<Task<Result>(IPipeline&)> first;
        PipelineStatus status;
        Story story;
    };
    auto cancel = [](IPipeline& pipeline) {
        // The request to cancel decides the outcome, although the step itself then reports
        // success.
        pipeline.Cancel();
        return Task<Result>::Completed(Result::Succeeded);
    };
    // Returning Canceled is not the same as calling Cancel: the pipeline goes on and ends as
    // Succeeded.
    auto canceled = [](IPipeline&) { return Task<Result>::Completed(Result::Canceled); };
    auto failed = [](IPipeline&) { return Task<Result>::Completed(Result::Failed); };
    // After a success the tasks of all four cases run. After a failure only OnFailure and Always
    // are left, and after cancelling only OnCancel and Always.
    const Row rows[] = {
        {nullptr, PipelineStatus::Succeeded, {"first", "success", "failure", "cancel", "always"}},
        {Raise, PipelineStatus::Failed, {"first", "failure", "always"}},
        {failed, PipelineStatus::Failed, {"first", "failure", "always"}},
        {cancel, PipelineStatus::Canceled, {"first", "cancel", "always"}},
        {canceled, PipelineStatus::Succeeded, {"first", "success", "failure", "cancel", "always"}},
    };
    for (const Row& row : rows) {
        PipelineBuilder<Story> builder;
        builder.AddTask(std::make_shared<Step>("first", Case::OnSuccess, row.first))
            .AddTask(std::make_shared<Step>("success", Case::OnSuccess))
            .AddTask(std::make_shared<Step>("failure", Case::OnFailure))
            .AddTask(std::make_shared<Step>("cancel", Case::OnCancel))
            .AddTask(std::make_shared<Step>("always", Case::Always));
        auto pipeline = builder.Build();
        EXPECT_EQ(pipeline->ExecuteAsync().Get(), row.status);
        EXPECT_EQ(pipeline->Context(), row.story);
        EXPECT_THROW(pipeline->ExecuteAsync().Get(), std::logic_error);  // a pipeline runs only once
    }
}

TEST(Pipeline, TheExecutorRunsOneAtATime) {
    PipelineExecutor executor;
    auto story = std::make_shared<Story>();
    // Stays open until it is completed by hand, which keeps the first pipeline running while the
    // second waits.
    const TaskSource<Result> slow;
    // Both pipelines write into one story, so their order relative to each other can be seen.
    PipelineBuilder<Story> first(story), second(story);
    first.SetExecutor(executor).AddTask(
        std::make_shared<Step>("slow", Case::Always, [&](auto&) { return slow; }));
    second.SetExecutor(executor).AddTask(std::make_shared<Step>("next", Case::Always));
    auto running = first.BuildAndSubmit();
    auto waiting = second.BuildAndSubmit();
    // A pipeline that is already waiting can't be added a second time.
    EXPECT_THROW(executor.Add(waiting), std::logic_error);
    EXPECT_EQ(*story, (Texts{"slow"}));
    EXPECT_EQ(waiting->Status(), PipelineStatus::WaitingToRun);

    slow.Complete(Result::Succeeded);
    // Completing the slow task runs the waiting pipeline before Complete returns, so no further
    // step is needed here.
    EXPECT_EQ(*story, (Texts{"slow", "next"}));
    EXPECT_FALSE(executor.IsRunning());
}

TEST(Pipeline, AFailedStepLeavesTheLaterOnesForTheNextTime) {
    ConfigurationQueue<Story> queue;
    queue.Add([](Story&) -> Task<> { throw std::runtime_error("broken"); });
    queue.Add([](Story& story) {
        story.push_back("second");
        return Task<>::Completed();
    });
    queue.Add([](Story& story) { story.push_back("plain"); });
    Story story;
    EXPECT_THROW(queue.Process(story).Get(), std::runtime_error);
    EXPECT_THAT(story, ElementsAre());
    // The step that failed is gone from the queue, or it would throw again here. The later two
    // were kept and now run in the order in which they were added.
    queue.Process(story).Get();
    EXPECT_EQ(story, (Texts{"second", "plain"}));
}
