#pragma once
// An HTTP client for one server. Completes addresses, adds headers that only this server may get, and repeats
// failed requests.

#include "engine/host/Http.h"

class LoomHttpClient {
public:
    using ResponseHandler = std::function<void(const HttpResponse&)>;
    explicit LoomHttpClient(const std::string& endpoint);  // "https://host/api"; "": requests to it fail

    HttpHeaders Headers;  // sent with every request to the endpoint, and to no other address
    void SetBasicAuthorizationToken(const std::string& token);
    bool HasEndpoint() const { return !endpoint.empty(); }

    // url: a "/path" below the endpoint, or a complete address.
    HttpRequest Get(const std::string& url) const;
    HttpRequest Post(const std::string& url, const std::string& postData) const;

private:
    std::string endpoint;
};

// Repeats a request if the status is 400 or above, after a pause in real time.
struct HttpRepeater {
    int attempts = 2;                                            // 0: unlimited
    std::function<double(int)> pause = [](int) { return 1.0; };  // seconds to wait after this many attempts
    // The request's time limit covers all attempts together, or each one if their number is unlimited.
    std::shared_ptr<HttpCall> Send(const HttpRequest& request,
                                   const LoomHttpClient::ResponseHandler& done) const;
};

namespace HttpRequests {
void SetParameter(HttpRequest& request, const std::string& key, const std::string& value);  // URL-encoded
void SetHeader(HttpHeaders& headers, const std::string& name, const std::string& value);    // overwrites
void IfNonMatch(HttpRequest& request, const std::string& eTag);
std::string ETag(const HttpResponse& response);  // without its quotes
}  // namespace HttpRequests
