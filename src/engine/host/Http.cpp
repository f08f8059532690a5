/*
 * Sends HTTP requests through libcurl without blocking the game. Send checks a request with
 * Refusal, Begin gives it a curl handle, and the transfer joins a list. On each Pump, Receive
 * moves the data; a completed transfer goes to Finish, which records the answer or lets Follow
 * start again at a redirect's address. Pump then runs the callbacks of answered transfers and
 * drops them. The list and the network handle are globals without a lock, so all calls belong on
 * one thread.
 */
#include "engine/host/Http.h"

#include <arpa/inet.h>
#include <curl/curl.h>

#include <algorithm>
#include <array>
#include <cctype>
#include <chrono>
#include <string_view>

#include "engine/core/Log.h"

namespace {

constexpr long CONNECT_MILLISECONDS = 5000;
constexpr int MOST_REDIRECTS = 5;
constexpr std::size_t HEADERS_SIZE_LIMIT = 64 << 10;

// libcurl keeps raw pointers to this object, its message buffer and its request's body, so it must
// stay in place while it has a handle. The shared pointer in transfers ensures that, even if the
// caller drops the one returned by Send.
struct Transfer : HttpCall {
    HttpRequest request;
    HttpResponse response;
    std::function<void(const HttpResponse&)> done;
    CURL* handle = nullptr;
    curl_slist* headers = nullptr;
    std::size_t headersSize = 0;
    std::chrono::steady_clock::time_point begin = std::chrono::steady_clock::now();
    int redirects = 0;
    // isAnswered: the response is final, but the callback may still be due. isOver: Pump won't
    // pick the transfer up again.
    bool isAnswered = false, isOver = false;
    bool isLocalOnly = false;  // plain http, which mustn't leave this machine
    char message[CURL_ERROR_SIZE] = "";

    ~Transfer() override { Release(); }
    void Release();
    void Abort() override {
        isOver = true;
        Release();
    }
    bool IsDone() const override { return isOver; }
};

CURLM* network = nullptr;
std::vector<std::shared_ptr<Transfer>> transfers;
std::function<HttpResponse(const HttpRequest&)> fakeServer;

// A handle must leave the multi handle before it is cleaned up, and the header list must outlive
// the handle that uses it. Nulling both lets Abort, Follow and the destructor call this
// repeatedly.
void Transfer::Release() {
    if (handle) {
        curl_multi_remove_handle(network, handle);
        curl_easy_cleanup(handle);
    }
    curl_slist_free_all(headers);
    handle = nullptr;
    headers = nullptr;
}

std::string PartOf(const std::string& address, CURLUPart part) {
    std::string text;
    if (CURLU* url = curl_url()) {
        char* value = nullptr;
        if (!curl_url_set(url, CURLUPART_URL, address.c_str(), 0) && !curl_url_get(url, part, &value, 0))
            text = value;
        curl_free(value);
        curl_url_cleanup(url);
    }
    return text;
}

bool IsThisMachine(const std::string& host) {
    in_addr number{};
    return host == "localhost" || host == "[::1]" || host == "::1" ||
           (inet_pton(AF_INET, host.c_str(), &number) == 1 && ntohl(number.s_addr) >> 24 == 127);
}

// A line break in a value would start another header, and a zero byte would cut the text off in
// Begin, which passes it as a C string. The length 3 is needed because the set of characters
// itself contains a zero byte.
bool IsHeader(const std::string& name, const std::string& value) {
    constexpr std::string_view OTHERS = "!#$%&'*+-.^_`|~";
    return !name.empty() && std::all_of(name.begin(), name.end(), [&](char c) {
        return std::isalnum(static_cast<unsigned char>(c)) || OTHERS.find(c) != std::string_view::npos;
    }) && value.find_first_of(std::string_view("\r\n\0", 3)) == std::string::npos;
}

// Returns why a request may not be sent, or "". Doesn't quote the address or the headers, which may contain
// secrets.
std::string Refusal(const HttpRequest& request) {
    constexpr std::array METHODS{"GET", "POST", "PUT", "DELETE", "HEAD"};
    const std::string scheme = Http::SchemeOf(request.address);
    if (scheme.empty()) return "the address is invalid";
    if (scheme != "https" && (scheme != "http" || !IsThisMachine(PartOf(request.address, CURLUPART_HOST))))
        return "only https is allowed";
    if (std::find(METHODS.begin(), METHODS.end(), request.method) == METHODS.end())
        return "unknown HTTP method " + request.method;
    for (const auto& [name, value] : request.headers)
        if (!IsHeader(name, value)) return "a header has an invalid name or value";
    return "";
}

// The third argument is the number of bytes. Returning any other number makes the transfer fail,
// and Finish then prefers the error set here to libcurl's own. A body of exactly sizeLimit bytes
// still passes.
std::size_t TakeBody(char* data, std::size_t, std::size_t size, void* to) {
    Transfer& transfer = *static_cast<Transfer*>(to);
    if (transfer.response.body.size() + size > transfer.request.sizeLimit) {
        transfer.response.error = Format("the response is larger than {} bytes", transfer.request.sizeLimit);
        return 0;  // ends the transfer
    }
    transfer.response.body.append(data, size);
    return size;
}

// Gets one header line per call. A status line starts a new set of headers, while headersSize goes
// on counting. Lines are split at the first colon, so values may contain colons; the blank line at
// the end has none and is skipped.
std::size_t TakeHeader(char* data, std::size_t, std::size_t size, void* to) {
    Transfer& transfer = *static_cast<Transfer*>(to);
    transfer.headersSize += size;
    if (transfer.headersSize > HEADERS_SIZE_LIMIT) {
        transfer.response.error =
            Format("the response's headers are larger than {} bytes", HEADERS_SIZE_LIMIT);
        return 0;
    }
    std::string_view line(data, size);
    std::size_t colon = line.find(':');
    if (line.starts_with("HTTP/"))
        transfer.response.headers.clear();  // those were of an interim response, e.g. a proxy's
    else if (colon != std::string_view::npos)
        transfer.response.headers.emplace_back(line.substr(0, colon), Trim(line.substr(colon + 1)));
    return size;
}

// Called when a connection is established, before anything is sent.
int CheckConnection(void* to, char* remote, char*, int, int) {
    // Refusal saw only the name in the address, and a name could resolve to another machine. Here
    // remote is the numeric address that was reached.
    const Transfer& transfer = *static_cast<const Transfer*>(to);
    return transfer.isLocalOnly && !IsThisMachine(remote) ? CURL_PREREQFUNC_ABORT : CURL_PREREQFUNC_OK;
}

// Starts a transfer, or restarts it after a redirect, when the previous handle must have been
// released. libcurl isn't told to follow redirects, so Finish gets to see them.
void Begin(Transfer& transfer) {
    if (!network) {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        network = curl_multi_init();
    }
    const HttpRequest& request = transfer.request;
    CURL* handle = transfer.handle = curl_easy_init();
    transfer.isLocalOnly = Http::SchemeOf(request.address) == "http";

    curl_easy_setopt(handle, CURLOPT_URL, request.address.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, transfer.isLocalOnly ? "http" : "https");
    // An empty string turns off proxies, also those set in the environment. Through one, the
    // request could leave this machine.
    if (transfer.isLocalOnly) curl_easy_setopt(handle, CURLOPT_PROXY, "");
    curl_easy_setopt(handle, CURLOPT_PREREQFUNCTION, CheckConnection);
    curl_easy_setopt(handle, CURLOPT_PREREQDATA, &transfer);

    curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT_MS, CONNECT_MILLISECONDS);
    const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - transfer.begin;
    // The time left, as redirects don't reset begin: with a limit of 15 s and 4 s already spent,
    // 11000 ms. At least 1, because libcurl takes 0 as no limit.
    curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS,
                     std::max(1L, long((request.timeLimit - passed.count()) * 1000)));
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // don't wait for a name server when the game ends
    curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, transfer.message);
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, TakeBody);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer);
    curl_easy_setopt(handle, CURLOPT_HEADERFUNCTION, TakeHeader);
    curl_easy_setopt(handle, CURLOPT_HEADERDATA, &transfer);

    if (request.method == "HEAD") {
        curl_easy_setopt(handle, CURLOPT_NOBODY, 1L);
    } else if (request.method == "POST" || !request.body.empty()) {
        // The explicit size allows zero bytes in the body. libcurl doesn't copy the body, so
        // request.body must not change before Release.
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, request.body.data());
    }
    if (request.method != "HEAD" && request.method != "POST")
        curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, request.method.c_str());

    // A name with nothing after the colon removes a header; otherwise libcurl may announce a large
    // body with Expect and wait for the server's consent. That is also why a header with an empty
    // value is written as "Name;", which sends it empty.
    transfer.headers = curl_slist_append(nullptr, "Expect:");
    for (const auto& [name, value] : request.headers)
        transfer.headers =
            curl_slist_append(transfer.headers, (value.empty() ? name + ";" : name + ": " + value).c_str());
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer.headers);
    curl_easy_setopt(handle, CURLOPT_PRIVATE, &transfer);
    curl_multi_add_handle(network, handle);
}

void Fail(Transfer& transfer, const std::string& why) {
    transfer.isAnswered = true;
    transfer.response = {};
    transfer.response.networkError = true;
    transfer.response.error = why;
    Log::Warning("Network exception: {}", why);
}

bool IsSameServer(const std::string& a, const std::string& b) {
    for (CURLUPart part : {CURLUPART_SCHEME, CURLUPART_HOST, CURLUPART_PORT})
        if (!EqualsIgnoringCase(PartOf(a, part), PartOf(b, part))) return false;
    return true;
}

// Follows a redirect. Headers and body are meant for the first server: another one doesn't get them.
void Follow(Transfer& transfer, int status, const std::string& address) {
    HttpRequest& request = transfer.request;
    HttpRequest next = request;
    next.address = address;
    // A POST answered with 302 goes on as a GET without its body or the headers describing it. A
    // PUT answered with 302 stays a PUT, and 307 and 308 keep method and body.
    if (status == 303 || (status < 303 && request.method == "POST")) {
        if (next.method != "HEAD") next.method = "GET";
        next.body.clear();
        std::erase_if(next.headers,
                      [](const auto& header) { return ToLower(header.first).starts_with("content-"); });
    }
    if (!IsSameServer(request.address, address)) {
        if (next.method != "GET" && next.method != "HEAD")
            return Fail(transfer, "the server redirects the request's data to another server");
        next.headers.clear();
        next.body.clear();
    }
    const std::string refusal = Refusal(next);
    if (!refusal.empty()) return Fail(transfer, "the server's redirect can't be followed: " + refusal);
    // Refusal alone would let https lead to plain http on this machine.
    if (Http::SchemeOf(address) != Http::SchemeOf(request.address))
        return Fail(transfer, "the server redirects from http to https, or back");
    if (++transfer.redirects > MOST_REDIRECTS)
        return Fail(transfer, Format("the server redirects more than {} times", MOST_REDIRECTS));
    // The old handle points into request.body, so it has to go before request is overwritten.
    transfer.Release();
    request = next;
    transfer.response = {};
    transfer.headersSize = 0;
    Begin(transfer);
}

// CURLE_OK means that a response arrived, whatever its status: a 404 is an answer, not a network
// error. For a failure, the error set by TakeBody or TakeHeader comes first, then libcurl's
// detailed message, then its general text.
void Finish(Transfer& transfer, CURLcode result) {
    if (result != CURLE_OK) {
        const std::string why = transfer.response.error;
        return Fail(transfer, !why.empty()          ? why
                              : transfer.message[0] ? transfer.message
                                                    : curl_easy_strerror(result));
    }
    long status = 0;
    char* address = nullptr;
    curl_easy_getinfo(transfer.handle, CURLINFO_RESPONSE_CODE, &status);
    curl_easy_getinfo(transfer.handle, CURLINFO_REDIRECT_URL, &address);
    if (address) return Follow(transfer, int(status), std::string(address));
    transfer.response.status = int(status);
    transfer.isAnswered = true;
}

// Reads what has arrived, and finishes completed transfers.
void Receive() {
    int running = 0, left = 0;
    curl_multi_perform(network, &running);
    while (CURLMsg* message = curl_multi_info_read(network, &left)) {
        if (message->msg != CURLMSG_DONE) continue;
        Transfer* transfer = nullptr;
        // Copied, because message is invalid once Finish has released the handle.
        const CURLcode result = message->data.result;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        Finish(*transfer, result);
    }
}

}  // namespace

std::string HttpResponse::Header(std::string_view name) const {
    for (const auto& [header, value] : headers)
        if (EqualsIgnoringCase(header, name)) return value;
    return "";
}

// The callback isn't called from here, even if the request is refused or the fake server has
// answered: it waits for Pump. The fake server gets only requests that pass Refusal, and its
// redirects aren't followed.
std::shared_ptr<HttpCall> Http::Send(HttpRequest request, std::function<void(const HttpResponse&)> done) {
    auto transfer = std::make_shared<Transfer>();
    transfer->request = std::move(request);
    transfer->done = std::move(done);
    transfer->response.error = Refusal(transfer->request);
    if (!transfer->response.error.empty()) {
        transfer->isAnswered = true;
        Log::Warning("a request was refused: {}", transfer->response.error);
    } else if (fakeServer) {
        transfer->response = fakeServer(transfer->request);
        transfer->isAnswered = true;
    } else {
        Begin(*transfer);
    }
    transfers.push_back(transfer);
    return transfer;
}

void Http::Pump() {
    if (transfers.empty()) return;
    if (network) Receive();
    // A copy of the list, as callbacks may send and abort requests.
    std::vector<std::shared_ptr<Transfer>> current = transfers;
    for (const auto& transfer : current) {
        if (!transfer->isAnswered || transfer->isOver) continue;
        // Comes before the callback, so that a Pump within the callback can't call it twice. The
        // response stays readable.
        transfer->Abort();
        if (transfer->done) TryRun("http", [&] { transfer->done(transfer->response); });
    }
    std::erase_if(transfers, [](const auto& transfer) { return transfer->isOver; });
}

// Ends without a limit of its own, as each transfer has a timeout. Without a network, the requests
// in the list are already answered.
void Http::WaitForResponses() {
    auto isAnswered = [](const auto& transfer) { return transfer->isAnswered || transfer->isOver; };
    while (network && !std::all_of(transfers.begin(), transfers.end(), isAnswered)) {
        Receive();
        curl_multi_poll(network, nullptr, 0, 10, nullptr);
    }
}

// The handles must be gone before the multi handle is cleaned up. A transfer that a caller still
// holds then has none, so its destructor doesn't touch the network. A later Send makes a new one.
void Http::Stop() {
    for (const auto& transfer : transfers) transfer->Abort();
    transfers.clear();
    if (network) curl_multi_cleanup(network);
    network = nullptr;
}

std::string Http::SchemeOf(const std::string& address) {
    return PartOf(address, CURLUPART_SCHEME);
}

void Http::SetFakeServer(std::function<HttpResponse(const HttpRequest&)> newFakeServer) {
    fakeServer = std::move(newFakeServer);
}
