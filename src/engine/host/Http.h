#pragma once
// An HTTP client: https only, or plain http to this machine, with limits on time and size. Callbacks run on
// the main thread, in Pump. Redirects are followed, but neither headers nor the body are sent on to another
// server.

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
    double timeLimit = 15;            // seconds in total, redirects included
    std::size_t sizeLimit = 1 << 20;  // bytes of the response's body
};

struct HttpResponse {
    int status = 0;             // 0: no response: the request was invalid or failed, or a limit was exceeded
    bool networkError = false;  // the transfer failed or exceeded a limit; false if the request was invalid
    std::string error;          // a readable message
    HttpHeaders headers;
    std::string body;
    std::string Header(std::string_view name) const;  // ignores case; "" if there is none
};

// A request that was sent. Releasing the pointer to it doesn't abort it.
class HttpCall {
public:
    virtual ~HttpCall() = default;
    virtual void Abort() = 0;  // the callback isn't called then
    virtual bool IsDone() const = 0;
};

namespace Http {
std::shared_ptr<HttpCall> Send(HttpRequest request, std::function<void(const HttpResponse&)> done);
void Pump();              // called every frame
void WaitForResponses();  // waits for all responses; the next Pump runs the callbacks
void Stop();              // aborts all requests
std::string SchemeOf(const std::string& address);  // "https"; empty if the address is invalid
// For tests: a function that responds in place of the network. Null restores the network.
void SetFakeServer(std::function<HttpResponse(const HttpRequest&)> fakeServer);
}  // namespace Http
