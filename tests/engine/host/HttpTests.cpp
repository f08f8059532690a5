// Requests against a small server on this machine, and what is never sent.

#include "engine/host/Http.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <map>
#include <mutex>
#include <thread>

#include "engine/core/Log.h"

namespace {

using namespace std::chrono_literals;
using Answers = std::map<std::string, std::string>;  // by path

// Answers each path with a fixed text, then closes. A path that it doesn't know is never answered.
class Server {
public:
    // The port stays zero in the bind, so the system picks a free one, which getsockname then
    // reads back. The socket is already listening when the constructor returns, so a request can
    // be sent at once.
    explicit Server(Answers answers, in_addr_t host = INADDR_LOOPBACK)
        : answers(std::move(answers)), host(host) {
        listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(host);
        socklen_t size = sizeof(address);
        if (bind(listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(listener, 8) != 0 ||
            getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size) != 0)
            throw std::runtime_error("no server");
        port = ntohs(address.sin_port);
        thread = std::thread([this] { Serve(); });
    }
    ~Server() {
        // Shutting the listener down wakes the blocked accept, which lets Serve return and the
        // join finish. The descriptor is closed only after the join, so that the thread can't call
        // accept on a number that has been reused. By then the silent clients belong to this
        // thread alone and need no lock.
        shutdown(listener, SHUT_RDWR);
        thread.join();
        close(listener);
        for (int client : silent) close(client);
    }
    std::string Address(const std::string& path) const {
        return "http://127.0.0." + std::to_string(host & 255) + ":" + std::to_string(port) + path;
    }
    std::string LastRequest() {
        std::lock_guard guard(lock);
        return last;
    }

private:
    void Serve() {
        for (;;) {
            int client = accept(listener, nullptr, nullptr);
            if (client < 0) return;
            std::string request;
            char block[4096];
            // TCP may deliver a request in several pieces, so reading goes on until it is whole.
            // If the client closes early, what has arrived so far is used.
            while (!IsWhole(request)) {
                ssize_t got = read(client, block, sizeof(block));
                if (got <= 0) break;
                request.append(block, std::size_t(got));
            }
            {
                // The request is stored before its answer goes out, so a test that has received
                // the answer finds that request in LastRequest.
                std::lock_guard guard(lock);
                last = request;
            }
            // Takes the text between the first two spaces: "POST /post HTTP/1.1" gives "/post".
            // For an empty request, npos + 1 wraps to 0 and the path is empty, which matches none
            // of the answers in these tests.
            std::size_t from = request.find(' ') + 1;
            auto answer = answers.find(request.substr(from, request.find(' ', from) - from));
            if (answer == answers.end()) {
                // The connection stays open, so the client sees neither an answer nor an end until
                // the destructor closes it.
                silent.push_back(client);
                continue;
            }
            // A client may have hung up already, for example at its size limit. Without
            // MSG_NOSIGNAL, that could raise SIGPIPE and end the whole test program.
            send(client, answer->second.data(), answer->second.size(), MSG_NOSIGNAL);
            close(client);
        }
    }
    // A request without a Content-Length ends at the blank line. Otherwise the body must be there
    // too: with the blank line at offset 100 and a length of 3, the request is whole at 107 bytes.
    // The 16 skips the header's name, colon and space.
    static bool IsWhole(const std::string& request) {
        std::size_t head = request.find("\r\n\r\n"), length = request.find("Content-Length: ");
        if (head == std::string::npos) return false;
        return length == std::string::npos ||
               request.size() >= head + 4 + std::size_t(std::atoi(request.c_str() + length + 16));
    }

    Answers answers;
    in_addr_t host;
    int listener, port;
    std::vector<int> silent;
    // Guards the last request, which the server's thread writes and the test's thread reads.
    std::mutex lock;
    std::string last;
    std::thread thread;
};

// Turns the callback into a return value by pumping on this thread until the callback has stored a
// copy of the response. After ten seconds without one, it returns an empty response, so a hanging
// request fails the test instead of blocking it.
HttpResponse Fetch(HttpRequest request) {
    std::optional<HttpResponse> answer;
    auto call = Http::Send(std::move(request), [&](const HttpResponse& response) { answer = response; });
    EXPECT_FALSE(answer) << "the callback must never be called inside Send";
    auto end = std::chrono::steady_clock::now() + 10s;
    while (!answer && std::chrono::steady_clock::now() < end) {
        Http::Pump();
        std::this_thread::sleep_for(1ms);
    }
    EXPECT_TRUE(call->IsDone());
    return answer.value_or(HttpResponse{});
}

HttpResponse Get(const std::string& address) {
    HttpRequest request;
    request.address = address;
    return Fetch(request);
}

class HttpTest : public testing::Test {
protected:
    // The fake server and the log listener may hold references to variables of the test body,
    // which are gone by now. They are also shared by the whole program, so they would reach the
    // next test.
    void TearDown() override {
        Http::SetFakeServer(nullptr);
        Http::Stop();
        Log::SetListener(nullptr);
    }
};

TEST_F(HttpTest, SendsAndReceives) {
    // The answer has no Content-Length: its body ends where the server closes the connection.
    Server server(
        Answers{{"/post", "HTTP/1.1 404 Not Found\r\nETag: \"7\"\r\nX-Empty:\r\n\r\nno such thing"}});
    HttpRequest request;
    request.address = server.Address("/post");
    request.method = "POST";
    // The explicit length keeps the zero byte, at which a plain literal would end.
    request.body = std::string("a\0b", 3);
    request.headers = {{"Content-Type", "text/odd"}, {"If-None-Match", ""}};
    HttpResponse response = Fetch(request);
    // A 404 is still an answer from the server, so it must not count as a network error.
    EXPECT_EQ(response.status, 404);
    EXPECT_FALSE(response.networkError);
    EXPECT_EQ(response.body, "no such thing");
    EXPECT_EQ(response.Header("etag"), "\"7\"");
    const std::string sent = server.LastRequest();
    EXPECT_TRUE(sent.starts_with("POST /post HTTP/1.1\r\n")) << sent;
    EXPECT_TRUE(sent.ends_with("\r\n\r\n" + request.body)) << sent;
    EXPECT_NE(sent.find("Content-Type: text/odd\r\n"), std::string::npos) << sent;
    EXPECT_NE(sent.find("If-None-Match:\r\n"), std::string::npos) << sent;
}

TEST_F(HttpTest, KeepsItsLimits) {
    Server server(Answers{{"/large", "HTTP/1.1 200 OK\r\n\r\n" + std::string(5000, 'x')},
                          {"/loop", "HTTP/1.1 302 Found\r\nLocation: /loop\r\n\r\n"},
                          {"/once", "HTTP/1.1 302 Found\r\nLocation: /fine\r\nX-Old: 1\r\n\r\n"},
                          {"/fine", "HTTP/1.1 200 OK\r\n\r\nfine"},
                          {"/file", "HTTP/1.1 302 Found\r\nLocation: file:///etc/passwd\r\n\r\n"}});
    HttpRequest request;
    request.address = server.Address("/large");
    // The body has 5000 bytes, one more than allowed. The request must then fail as a whole,
    // without handing over a part of the body, while a limit of exactly 5000 lets it through.
    request.sizeLimit = 4999;
    HttpResponse response = Fetch(request);
    EXPECT_EQ(response.status, 0);
    EXPECT_TRUE(response.networkError);
    EXPECT_EQ(response.body, "");
    request.sizeLimit = 5000;
    EXPECT_EQ(Fetch(request).body.size(), 5000u);

    EXPECT_EQ(Get(server.Address("/once")).body, "fine");
    // Headers of the redirect itself must not show up in the final response.
    EXPECT_EQ(Get(server.Address("/once")).Header("X-Old"), "");
    // The first path leads to itself forever and the second to a local file, so both must end
    // without a status.
    for (const char* path : {"/loop", "/file"}) EXPECT_EQ(Get(server.Address(path)).status, 0) << path;

    request.address = server.Address("/silent");
    request.timeLimit = 0.2;
    auto start = std::chrono::steady_clock::now();
    EXPECT_TRUE(Fetch(request).networkError);
    // The bound is well below the ten seconds of Fetch, so it was the request's own time limit
    // that ended it.
    EXPECT_LT(std::chrono::steady_clock::now() - start, 3s);
}

TEST_F(HttpTest, RedirectsTakeNoSecretsToOtherServers) {
    Server other(Answers{{"/new", "HTTP/1.1 200 OK\r\n\r\nnew"}}, INADDR_LOOPBACK + 1);
    auto to = [](int status, const std::string& address) {
        return "HTTP/1.1 " + std::to_string(status) + " Look there\r\nLocation: " + address + "\r\n\r\n";
    };
    // 0.0.0.0 is this machine too, but Http doesn't count it as local.
    const std::string elsewhere =
        "http://0.0.0.0" + other.Address("/new").substr(std::string("http://127.0.0.2").size());
    Server server(Answers{{"/other", to(302, other.Address("/new"))},
                          {"/other307", to(307, other.Address("/new"))},
                          {"/303", to(303, "/here")},
                          {"/307", to(307, "/here")},
                          {"/away", to(302, elsewhere)},
                          {"/here", "HTTP/1.1 200 OK\r\n\r\nhere"}});
    HttpRequest request;
    request.headers = {{"Authorization", "SECRET"}, {"Content-Type", "text/odd"}};
    request.body = "SECRET";

    // The last two members describe the request after the redirect: how it starts, and whether it
    // still carries the secrets. The flag also tells which of the two servers receives it.
    struct Case {
        const char *method, *path, *answer, *arrives;
        bool withSecrets;
    };
    // A 302 or 303 turns a POST into a GET, and a 303 does so with a PUT too, while a 307 keeps
    // the method.
    const Case cases[] = {
        {"GET", "/here", "here", "GET /here", true},  {"GET", "/other", "new", "GET /new", false},
        {"POST", "/other", "new", "GET /new", false}, {"POST", "/303", "here", "GET /here", true},
        {"PUT", "/303", "here", "GET /here", true},   {"POST", "/307", "here", "POST /here", true}};
    for (const Case& one : cases) {
        SCOPED_TRACE(std::string(one.method) + " " + one.path);
        request.method = one.method;
        request.address = server.Address(one.path);
        EXPECT_EQ(Fetch(request).body, one.answer);
        const std::string sent = (one.withSecrets ? server : other).LastRequest();
        EXPECT_TRUE(sent.starts_with(one.arrives)) << sent;
        EXPECT_EQ(sent.find("SECRET") != std::string::npos, one.withSecrets) << sent;
        // A 303 drops the body, so the header describing its type must go as well. Authorization
        // stays, as the server is the same.
        if (one.withSecrets)
            EXPECT_EQ(sent.find("text/odd") == std::string::npos, one.path == std::string("/303"));
    }
    request.method = "POST";
    request.address = server.Address("/other307");
    EXPECT_EQ(Fetch(request).status, 0)
        << "a 307 would send the body to another server, so the request must fail";
    request.method = "GET";
    request.address = server.Address("/away");
    EXPECT_EQ(Fetch(request).status, 0);
}

TEST_F(HttpTest, RefusesUnsafeRequestsAndLogsNoSecrets) {
    std::string log;
    Log::SetListener([&](Log::Level, const std::string& message) { log += message; });
    int asked = 0;
    // Counts the requests that get past the checks. Its empty response has status 0 too, so the
    // status alone wouldn't prove a refusal.
    Http::SetFakeServer([&](const HttpRequest&) {
        ++asked;
        return HttpResponse{};
    });
    for (const char* address :
         {"http://example.com/?key=SECRET", "http://127.0.0.1.example.com/", "ftp://localhost/",
          "file:///etc/passwd", "example.com", "", "http://localhost@example.com/"}) {
        HttpResponse response = Get(address);
        EXPECT_EQ(response.status, 0) << address;
        EXPECT_FALSE(response.error.empty()) << address;
    }
    HttpRequest request;
    request.address = "https://example.com/";
    // The address is fine here, so the headers must be the cause: a line break that would smuggle
    // in another header, a space in a name, and an empty name.
    for (const HttpHeaders& headers : {HttpHeaders{{"Authorization", "SECRET\r\nX: 1"}},
                                       HttpHeaders{{"A B", "1"}}, HttpHeaders{{"", "1"}}}) {
        request.headers = headers;
        EXPECT_FALSE(Fetch(request).error.empty());
    }
    EXPECT_EQ(asked, 0);
    EXPECT_NE(log, "");
    EXPECT_EQ(log.find("SECRET"), std::string::npos) << log;
}

TEST_F(HttpTest, AnAbortedCallNeverAnswers) {
    Server server(Answers{{"/fine", "HTTP/1.1 200 OK\r\n\r\nfine"}});
    int answers = 0;
    std::shared_ptr<HttpCall> second;
    auto count = [&](const HttpResponse&) {
        ++answers;
        if (second) second->Abort();  // a call can be aborted in another call's callback, too
    };
    HttpRequest request;
    request.address = server.Address("/silent");
    auto first = Http::Send(request, count);
    first->Abort();
    EXPECT_TRUE(first->IsDone());

    Http::SetFakeServer([](const HttpRequest&) { return HttpResponse{200, false, "", {}, "canned"}; });
    // Nobody keeps this call's handle, yet it must still be answered. Its callback aborts the
    // second call, so one answer is counted in all.
    Http::Send(request, count);
    second = Http::Send(request, count);
    for (int i = 0; i < 20; ++i) Http::Pump();
    EXPECT_EQ(answers, 1);
}

}  // namespace
