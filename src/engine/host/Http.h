#pragma once
// Requests to servers: https only (plain http to this machine alone), with limits on time and size. They are
// pumped once a frame and answer on the main thread. A redirect is followed, but neither headers nor data go
// along to another server.

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

using HttpHeaders = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
    std::string address;
    std::string method = "GET";  // or POST, PUT, DELETE, HEAD
    HttpHeaders headers;
    std::string body;
    double timeLimit = 15;            // seconds for everything
    std::size_t sizeLimit = 1 << 20;  // of the answer
};

struct HttpResponse {
    int status = 0;             // 0: there was no answer, or it broke a limit
    bool networkError = false;  // the network failed; not set for a request that was refused here
    std::string error;          // for people
    HttpHeaders headers;
    std::string body;
    std::string Header(std::string_view name) const;  // whatever its case
};

class HttpCall {  // keep it to abort; letting go of it doesn't
public:
    virtual ~HttpCall() = default;
    virtual void Abort() = 0;  // no answer comes then
    virtual bool IsDone() const = 0;
};

namespace Http {
std::shared_ptr<HttpCall> Send(HttpRequest request, std::function<void(const HttpResponse&)> done);
void Pump();    // the frame calls it
void Settle();  // waits until all are answered; the callbacks run in the next Pump
void Stop();    // aborts all
std::string SchemeOf(const std::string& address);  // "https"; empty when it is no address
// Answers instead of the network, for tests; null: the network again.
void SetStandIn(std::function<HttpResponse(const HttpRequest&)> standIn);
}  // namespace Http
