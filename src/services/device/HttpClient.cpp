#include "services/device/HttpClient.h"

#include "engine/core/Clock.h"
#include "engine/host/Files.h"
#include "utils/Scheduler.h"

LoomHttpClient::LoomHttpClient(const std::string& address) : endpoint(address) {
    while (endpoint.ends_with('/')) endpoint.pop_back();
}

void LoomHttpClient::SetBasicAuthorizationToken(const std::string& token) {
    Headers.emplace_back("Authorization", "Basic " + token);
}

HttpRequest LoomHttpClient::Get(const std::string& url) const {
    HttpRequest request;
    const bool isOurs = url.starts_with('/');
    request.address = isOurs && HasEndpoint() ? endpoint + url : isOurs ? "" : url;
    if (isOurs) request.headers = Headers;
    return request;
}

HttpRequest LoomHttpClient::Post(const std::string& url, const std::string& postData) const {
    HttpRequest request = Get(url);
    request.method = "POST";
    request.body = postData;
    HttpRequests::SetHeader(request, "Content-Type", "application/json");
    return request;
}

void HttpRepeater::Send(HttpRequest request, const LoomHttpClient::Answer& done) const {
    const double begin = Clock::RealTime();
    Http::Send(request, [again = *this, request, done, begin](const HttpResponse& response) mutable {
        request.timeLimit -= Clock::RealTime() - begin + again.delay;
        if (response.status < 400 || --again.attempts <= 0 || request.timeLimit <= 0) return done(response);
        const double delay = std::exchange(again.delay, again.delay * again.growth);
        Scheduler::Instance()->CallMethodWithDelay(
            Scheduler::Instance(), [again, request, done] { again.Send(request, done); }, float(delay), true);
    });
}

// ---------------------------------------------------------------------------------------------------
// requests

static std::string Escaped(const std::string& text) {
    constexpr std::string_view PLAIN = "-._~";
    std::string escaped;
    for (unsigned char c : text) {
        if (std::isalnum(c) || PLAIN.find(char(c)) != std::string_view::npos) {
            escaped += char(c);
        } else {
            escaped += '%';
            escaped += "0123456789ABCDEF"[c >> 4];
            escaped += "0123456789ABCDEF"[c & 15];
        }
    }
    return escaped;
}

void HttpRequests::SetParameter(HttpRequest& request, const std::string& key, const std::string& value) {
    const char* link = request.address.find('?') == std::string::npos ? "?" : "&";
    request.address += link + Escaped(key) + "=" + Escaped(value);
}

void HttpRequests::SetHeader(HttpRequest& request, const std::string& name, const std::string& value) {
    std::erase_if(request.headers,
                  [&](const auto& header) { return EqualsIgnoringCase(header.first, name); });
    request.headers.emplace_back(name, value);
}

void HttpRequests::IfNonMatch(HttpRequest& request, const std::string& eTag) {
    SetHeader(request, "If-None-Match", "\"" + eTag + "\"");
}

std::string HttpRequests::ETag(const HttpResponse& response) {
    std::string tag = response.Header("ETag");
    const std::size_t first = tag.find_first_not_of('"'), last = tag.find_last_not_of('"');
    return first == std::string::npos ? "" : tag.substr(first, last - first + 1);
}

void HttpRequests::Download(const HttpRequest& request, const std::string& path,
                            const LoomHttpClient::Answer& done) {
    Http::Send(request, [path, done](const HttpResponse& response) {
        if (response.status != 200 || Files::WriteWhole(path, response.body)) return done(response);
        done({0, false, "the file can't be written", {}, ""});
    });
}
