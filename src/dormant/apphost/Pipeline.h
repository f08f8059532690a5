#pragma once
// A pipeline is a list of tasks that share a context and run one after another. An executor runs one pipeline
// at a time. Each task decides whether it also runs after a failure or a cancellation.

#include <deque>

#include "engine/core/Enum.h"
#include "framework/Task.h"

ENUM(PipelineStatus, None = 0, WaitingToRun = 1, Running = 2, Succeeded = 3, Failed = 4, Canceled = 5)
ENUM(PipelineTaskStatus, None = 0, Succeeded = 1, Failed = 2, Canceled = 3)
FLAGS(PipelineTaskRunCase, None = 0, OnSuccess = 1, OnFailure = 2, OnCancel = 4, Always = 7)

class IPipeline {
public:
    virtual ~IPipeline() = default;

    PipelineStatus Status() const { return status; }
    bool IsCompleted() const { return status >= PipelineStatus::Succeeded; }
    bool IsCancellationRequested() const { return isCancellationRequested; }
    bool HasFailedTasks() const { return hasFailedTasks; }
    void Cancel() { isCancellationRequested = true; }  // doesn't interrupt the running task
    void RegisterException(std::exception_ptr error) { exceptions.push_back(std::move(error)); }
    const std::vector<std::exception_ptr>& Exceptions() const { return exceptions; }

    virtual Task<PipelineStatus> ExecuteAsync() = 0;  // can be called only once
    bool TrySetWaitingToRun();                        // false if it is waiting or has started

protected:
    // True if a task with this run case should run now. Until a task fails or the pipeline is cancelled, all
    // tasks run.
    bool ShouldRun(PipelineTaskRunCase runCase) const;
    void Start();
    PipelineStatus Finish();
    void FailWithCurrentException();

    PipelineStatus status = PipelineStatus::None;
    bool isCancellationRequested = false, hasFailedTasks = false;
    std::vector<std::exception_ptr> exceptions;
};

template <class Context>
class IPipelineTask {
public:
    virtual ~IPipelineTask() = default;
    virtual PipelineTaskRunCase RunCase() const { return PipelineTaskRunCase::OnSuccess; }
    virtual void Prepare(IPipeline&) {}  // called for all tasks before the first one runs
    virtual Task<PipelineTaskStatus> ExecuteAsync(IPipeline& pipeline, Context& context) = 0;
};

template <class T>
class Pipeline : public IPipeline, public std::enable_shared_from_this<Pipeline<T>> {
public:
    using Tasks = std::deque<std::shared_ptr<IPipelineTask<T>>>;
    Pipeline(std::shared_ptr<T> context, std::shared_ptr<Tasks> tasks)
        : context(std::move(context)), tasksQueue(std::move(tasks)) {}

    T& Context() const { return *context; }

    Task<PipelineStatus> ExecuteAsync() override {
        auto self = this->shared_from_this();
        Start();
        try {
            for (const auto& task : Tasks(*tasksQueue)) task->Prepare(*this);
        } catch (...) {
            FailWithCurrentException();
            co_return Finish();
        }
        while (!tasksQueue->empty()) {
            auto task = tasksQueue->front();
            tasksQueue->pop_front();
            if (!ShouldRun(task->RunCase())) continue;
            try {
                if (co_await task->ExecuteAsync(*this, *context) == PipelineTaskStatus::Failed)
                    hasFailedTasks = true;
            } catch (...) {
                FailWithCurrentException();
            }
        }
        co_return Finish();
    }

private:
    std::shared_ptr<T> context;
    std::shared_ptr<Tasks> tasksQueue;
};

class PipelineExecutor {
public:
    static PipelineExecutor& Instance();
    bool IsRunning() const { return isRunning; }
    // Runs the pipeline after those that were added before, or at once if there are none.
    void Add(const std::shared_ptr<IPipeline>& pipeline);

private:
    Task<> Execute();
    std::deque<std::shared_ptr<IPipeline>> pipelines;
    bool isRunning = false;
};

// Tasks added after Build() still join the pipeline.
template <class T>
class PipelineBuilder {
public:
    explicit PipelineBuilder(std::shared_ptr<T> context = std::make_shared<T>())
        : context(std::move(context)) {}
    PipelineBuilder& SetExecutor(PipelineExecutor& newExecutor) {
        executor = &newExecutor;
        return *this;
    }
    PipelineBuilder& AddTask(std::shared_ptr<IPipelineTask<T>> task) {
        tasks->push_back(std::move(task));
        return *this;
    }
    std::shared_ptr<Pipeline<T>> Build() const { return std::make_shared<Pipeline<T>>(context, tasks); }
    std::shared_ptr<Pipeline<T>> BuildAndSubmit() const {
        auto pipeline = Build();
        (executor ? *executor : PipelineExecutor::Instance()).Add(pipeline);
        return pipeline;
    }

private:
    std::shared_ptr<T> context;
    std::shared_ptr<typename Pipeline<T>::Tasks> tasks = std::make_shared<typename Pipeline<T>::Tasks>();
    PipelineExecutor* executor = nullptr;
};

// Steps that configure an object, in order. Each runs once. If one throws, the next call of Process continues
// with the step after it.
template <class T>
class ConfigurationQueue {
public:
    template <class Step>  // a function of T& that returns a Task<> or nothing
    void Add(Step step) {
        if constexpr (!std::is_void_v<std::invoke_result_t<Step, T&>>)
            queue.push_back(std::move(step));
        else
            queue.push_back([step = std::move(step)](T& config) {
                step(config);
                return Task<>::Completed();
            });
    }
    Task<> Process(T& config) {
        while (!queue.empty()) {
            auto step = std::move(queue.front());
            queue.pop_front();
            co_await step(config);
        }
    }

private:
    std::deque<std::function<Task<>(T&)>> queue;
};
