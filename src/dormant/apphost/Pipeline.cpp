/*
 * Keeps the rules for the state of a pipeline and runs queued pipelines one by one. The status
 * only moves forward, and waiting may be skipped if a pipeline is executed directly. Add starts
 * the loop in Execute if it is idle; otherwise the running loop picks the new pipeline up.
 */
#include "dormant/apphost/Pipeline.h"

#include <stdexcept>

bool IPipeline::TrySetWaitingToRun() {
    if (status != PipelineStatus::None) return false;
    status = PipelineStatus::WaitingToRun;
    return true;
}

bool IPipeline::ShouldRun(PipelineTaskRunCase runCase) const {
    // After both a failure and a cancellation, a task needs both flags: OnFailure (2) alone is
    // skipped, OnFailure with OnCancel (6) runs.
    return (!hasFailedTasks || Has(runCase, PipelineTaskRunCase::OnFailure)) &&
           (!isCancellationRequested || Has(runCase, PipelineTaskRunCase::OnCancel));
}

void IPipeline::Start() {
    if (status >= PipelineStatus::Running)
        throw std::logic_error("The pipeline is already awaiting execution.");
    status = PipelineStatus::Running;
}

PipelineStatus IPipeline::Finish() {
    // Cancellation is tested first, so a pipeline that also has failed tasks ends as Canceled.
    return status = isCancellationRequested ? PipelineStatus::Canceled
                    : hasFailedTasks        ? PipelineStatus::Failed
                                            : PipelineStatus::Succeeded;
}

void IPipeline::FailWithCurrentException() {
    Log::CurrentException("a task of a pipeline");
    RegisterException(std::current_exception());
    hasFailedTasks = true;
}

PipelineExecutor& PipelineExecutor::Instance() {
    static PipelineExecutor instance;
    return instance;
}

void PipelineExecutor::Add(const std::shared_ptr<IPipeline>& pipeline) {
    if (!pipeline->TrySetWaitingToRun())
        throw std::logic_error("The pipeline is already added to another pipeline executor");
    pipelines.push_back(pipeline);
    if (!isRunning) Execute();
}

Task<> PipelineExecutor::Execute() {
    Log::Info("Executor: Started.");
    isRunning = true;
    while (!pipelines.empty()) {
        // Taken out before the wait, because Add may change the queue meanwhile.
        auto next = std::move(pipelines.front());
        pipelines.pop_front();
        try {
            co_await next->ExecuteAsync();
        } catch (...) {
            Log::CurrentException("a pipeline");
        }
    }
    Log::Info("Executor: Finished.");
    isRunning = false;
}
