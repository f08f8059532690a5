#pragma once
// Downloads files from a server, one at a time, and each only if it is newer than the copy on disk.

#include <deque>

#include "engine/host/Files.h"
#include "services/device/HttpClient.h"
#include "services/device/Reachability.h"
#include "utils/Scheduler.h"

// Repeats a request after a pause that grows by baseDelay seconds each time, up to maxDelay (0: no limit).
inline HttpRepeater IncrementalRepeater(double baseDelay = 1, double maxDelay = 0, int maxAttempts = 3) {
    return {maxAttempts, [=](int attempt) {
                return maxDelay > 0 ? std::min(maxDelay, baseDelay * attempt) : baseDelay * attempt;
            }};
}

// A request that waits until the network is reachable.
class WaitingCall : public HttpCall, public std::enable_shared_from_this<WaitingCall> {
public:
    explicit WaitingCall(std::function<std::shared_ptr<HttpCall>()> send) : send(std::move(send)) {}
    void Try() {
        if (isAborted) return;
        if (ReachabilityHandler::IsReachable())
            sent = send();
        else
            LaterInRealTime(Scheduler::Instance(), 1, [self = shared_from_this()] { self->Try(); });
    }
    void Abort() override {
        isAborted = true;
        if (sent) sent->Abort();
    }
    bool IsDone() const override { return isAborted || (sent && sent->IsDone()); }

private:
    const std::function<std::shared_ptr<HttpCall>()> send;
    std::shared_ptr<HttpCall> sent;
    bool isAborted = false;
};

inline std::shared_ptr<HttpCall> SendOnceReachable(const HttpRequest& request,
                                                   const LoomHttpClient::ResponseHandler& done,
                                                   const HttpRepeater& repeater = {1}) {
    const auto call = std::make_shared<WaitingCall>([=] { return repeater.Send(request, done); });
    call->Try();
    return call;
}

struct DownloadFileResponse {
    int ResponseCode = 0;    // 200: there is a new file; 304: the copy on disk is the latest
    std::string Path, ETag;  // Path: only for a new file
    std::string Error;       // human-readable
    bool IsCancelled = false;
};

struct DownloadFileRequest {
    std::string Url, Path;
    std::string ETag;                                       // of the copy on disk, if there is one
    std::function<void(const DownloadFileResponse&)> Done;  // called once
    std::size_t SizeLimit = 256 << 20;
    double SecondsLimit = 600;
};

class DownloadingQueue {
public:
    explicit DownloadingQueue(LoomHttpClient client) : httpClient(std::move(client)) {}
    DownloadingQueue(const DownloadingQueue&) = delete;
    ~DownloadingQueue() { Cancel(); }

    bool InProgress() const { return !queue.empty(); }
    void Enqueue(DownloadFileRequest request) {
        queue.push_back(std::move(request));
        if (queue.size() == 1) Begin();
    }
    void Cancel() {
        if (call) call->Abort();
        DownloadFileResponse cancelled;
        cancelled.IsCancelled = true;
        for (const DownloadFileRequest& request : std::exchange(queue, {})) request.Done(cancelled);
    }

private:
    void Begin() {
        HttpRequest request = httpClient.Get(queue.front().Url);
        request.sizeLimit = queue.front().SizeLimit;
        request.timeLimit = queue.front().SecondsLimit;
        if (!queue.front().ETag.empty()) HttpRequests::IfNonMatch(request, queue.front().ETag);
        call = HttpRepeater().Send(request, [this](const HttpResponse& response) { End(response); });
    }
    // Starts the next download before calling Done, which may change the queue.
    void End(const HttpResponse& response) {
        const DownloadFileRequest ended = std::move(queue.front());
        queue.pop_front();
        if (!queue.empty()) Begin();
        ended.Done(SaveDownload(response, ended.Path));
    }
    // The old file stays until the new one has been downloaded completely.
    static DownloadFileResponse SaveDownload(const HttpResponse& response, const std::string& path) {
        if (response.status == 304) return {304, "", HttpRequests::ETag(response), "", false};
        if (response.status != 200) return {response.status, "", "", response.error, false};
        if (!Files::WriteAtomically(path, response.body))
            return {0, "", "", path + " can't be written", false};
        return {200, path, HttpRequests::ETag(response), "", false};
    }

    const LoomHttpClient httpClient;
    std::deque<DownloadFileRequest> queue;  // the first one is being downloaded
    std::shared_ptr<HttpCall> call;
};
