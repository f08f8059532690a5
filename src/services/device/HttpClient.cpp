/*
 * Builds requests for one server and repeats those that fail. LoomHttpClient turns a path into an
 * address with the client's headers; the caller may then adjust the request with the HttpRequests
 * helpers and send it, either directly or through HttpRepeater. A repeater starts a RepeatedCall,
 * which sends, waits and sends again until it has a final response for the handler.
 */
#include "services/device/HttpClient.h"

#include <curl/curl.h>

#include "engine/core/Clock.h"
#include "utils/Scheduler.h"

LoomHttpClient::LoomHttpClient(const std::string& address) : endpoint(address) {
    while (endpoint.ends_with('/')) endpoint.pop_back();
}

void LoomHttpClient::SetBasicAuthorizationToken(const std::string& token) {
    // The token is sent as it is, so it must already be Base64 text.
    HttpRequests::SetHeader(Headers, "Authorization", "Basic " + token);
}

HttpRequest LoomHttpClient::Get(const std::string& url) const {
    HttpRequest request;
    const bool isOurs = url.starts_with('/');
    // A path without an endpoint gets an empty address. A complete address is left alone and gets
    // none of the client's headers, which may hold the authorization.
    request.address = isOurs && HasEndpoint() ? endpoint + url : isOurs ? "" : url;
    if (isOurs) request.headers = Headers;
    return request;
}

HttpRequest LoomHttpClient::Post(const std::string& url, const std::string& postData) const {
    HttpRequest request = Get(url);
    request.method = "POST";
    request.body = postData;
    const auto isType = [](const auto& header) { return EqualsIgnoringCase(header.first, "Content-Type"); };
    // A type that the client's headers already set wins over the default, whatever the case of its
    // name.
    if (std::ranges::none_of(request.headers, isType))
        request.headers.emplace_back("Content-Type", "application/json");
    return request;
}

namespace {

// Keeps itself alive: the handlers for the response and for the pause each hold a shared pointer
// to it, so the caller may drop the returned call. It holds the current request only weakly.
class RepeatedCall : public HttpCall, public std::enable_shared_from_this<RepeatedCall> {
public:
    RepeatedCall(const HttpRepeater& rules, const HttpRequest& request,
                 const LoomHttpClient::ResponseHandler& done)
        : rules(rules), request(request), done(done) {}

    void Send() {
        // Abort() may have come during the pause, when there is no request to stop; the pending
        // repeat then ends here.
        if (isDone) return;
        ++attempts;
        const double begin = Clock::RealTime();
        current = Http::Send(request, [self = shared_from_this(), begin](const HttpResponse& response) {
            self->HandleResponse(response, Clock::RealTime() - begin);
        });
    }
    void Abort() override {
        isDone = true;
        if (const std::shared_ptr<HttpCall> call = current.lock()) call->Abort();
    }
    bool IsDone() const override { return isDone; }

private:
    void HandleResponse(const HttpResponse& response, double seconds) {
        const double pause = rules.pause(attempts);
        // Time spent and the coming pause are taken from the limit. With 10 seconds, a failure
        // after 3 and a pause of 1, the next attempt gets 6. With unlimited attempts, each keeps
        // the full limit.
        if (rules.attempts > 0) request.timeLimit -= seconds + pause;
        // With rules.attempts at 0 the second test can't be true, as attempts is at least 1 here.
        if (response.status < 400 || attempts == rules.attempts || request.timeLimit <= 0) {
            isDone = true;
            return done(response);
        }
        Log::Info("[BaseRepeater] Retry to perform operation in {} milliseconds.", int(pause * 1000));
        LaterInRealTime(Scheduler::Instance(), float(pause), [self = shared_from_this()] { self->Send(); });
    }

    const HttpRepeater rules;
    HttpRequest request;
    const LoomHttpClient::ResponseHandler done;
    std::weak_ptr<HttpCall> current;
    int attempts = 0;
    bool isDone = false;
};

}  // namespace

std::shared_ptr<HttpCall> HttpRepeater::Send(const HttpRequest& request,
                                             const LoomHttpClient::ResponseHandler& done) const {
    // Has to be a shared pointer before Send() runs, since that calls shared_from_this(). The
    // rules are copied, so the repeater may be a temporary.
    const auto call = std::make_shared<RepeatedCall>(*this, request, done);
    call->Send();
    return call;
}

// -------------------------------------------------------------------------------------------------- requests

static std::string Escaped(const std::string& text) {
    // curl allocates the text, so curl_free must release it.
    const std::unique_ptr<char, decltype(&curl_free)> escaped(
        curl_easy_escape(nullptr, text.data(), int(text.size())), &curl_free);
    return escaped ? escaped.get() : "";
}

void HttpRequests::SetParameter(HttpRequest& request, const std::string& key, const std::string& value) {
    const char* link = request.address.find('?') == std::string::npos ? "?" : "&";
    request.address += link + Escaped(key) + "=" + Escaped(value);
}

void HttpRequests::SetHeader(HttpHeaders& headers, const std::string& name, const std::string& value) {
    // Removes earlier entries whatever their case, so that the name occurs just once.
    std::erase_if(headers, [&](const auto& header) { return EqualsIgnoringCase(header.first, name); });
    headers.emplace_back(name, value);
}

void HttpRequests::IfNonMatch(HttpRequest& request, const std::string& eTag) {
    SetHeader(request.headers, "If-None-Match", "\"" + eTag + "\"");
}

std::string HttpRequests::ETag(const HttpResponse& response) {
    std::string tag = response.Header("ETag");
    const std::size_t first = tag.find_first_not_of('"'), last = tag.find_last_not_of('"');
    return first == std::string::npos ? "" : tag.substr(first, last - first + 1);
}
