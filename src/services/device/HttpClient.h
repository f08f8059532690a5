#pragma once
// Requests to one server: completes addresses, sends along what that server alone should get, and tries
// again.

#include "engine/host/Http.h"

class LoomHttpClient {
public:
    using Answer = std::function<void(const HttpResponse&)>;
    explicit LoomHttpClient(const std::string& endpoint);  // "https://host/api"; empty: nothing is ever sent

    HttpHeaders Headers;  // of every request to the endpoint, to no other address
    void SetBasicAuthorizationToken(const std::string& token);
    bool HasEndpoint() const { return !endpoint.empty(); }

    // "/path" lies below the endpoint; any other address is taken as it is.
    HttpRequest Get(const std::string& url) const;
    HttpRequest Post(const std::string& url, const std::string& postData) const;

private:
    std::string endpoint;
};

// Answers with status 400 and above are asked for again, after a pause in real time.
struct HttpRepeater {
    int attempts = 2;                                            // 0: for as long as it takes
    std::function<double(int)> pause = [](int) { return 1.0; };  // seconds, after so many attempts
    // The request's time limit holds for all attempts together; for each alone when they have no end.
    std::shared_ptr<HttpCall> Send(const HttpRequest& request, const LoomHttpClient::Answer& done) const;
};

namespace HttpRequests {
void SetParameter(HttpRequest& request, const std::string& key, const std::string& value);  // escaped
void SetHeader(HttpHeaders& headers, const std::string& name, const std::string& value);    // replaces one
void IfNonMatch(HttpRequest& request, const std::string& eTag);
std::string ETag(const HttpResponse& response);  // without its quotes
}  // namespace HttpRequests
