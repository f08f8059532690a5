/*
 * Runs downloads against a fake server inside the process and checks when requests are sent and
 * what happens to the files. The fixture notes the name and time of each request and chooses its
 * answer by name and tag. Tests queue their requests first and then call PassAndPump, because
 * answers, repeats and waiting move on only while it runs. The fake server is global and has to be
 * removed before the fixture's lists go away.
 */
#include "dormant/device/Downloads.h"
#include "engine/SceneTest.h"
#include "engine/TemporaryFolder.h"

namespace {

class Downloads : public SceneTest {
protected:
    Downloads() {
        Http::SetFakeServer([this](const HttpRequest& request) {
            requested.push_back(request.address.substr(request.address.rfind('/') + 1));
            times.push_back(Clock::RealTime());
            // Compares with the quotes that ETags have in HTTP. The tests give and receive tags
            // without them, so the client adds and strips them. The tag has to be the first header
            // of the request.
            const bool isKnown = !request.headers.empty() && request.headers[0].second == "\"old\"";
            const int status = requested.back() == "broken" ? 500 : isKnown ? 304 : 200;
            return HttpResponse{status, false, "", {{"ETag", isKnown ? "\"old\"" : "\"new\""}}, "content"};
        });
    }
    // The fake server holds a pointer to this fixture. It is removed here, while the lists it
    // writes to still exist.
    ~Downloads() override {
        Http::SetFakeServer(nullptr);
        Http::Stop();
    }
    void PassAndPump(double seconds) {
        // Pumps before each frame and measures with the clock that also fills `times`, so pauses
        // can be compared with it.
        for (const double end = Clock::RealTime() + seconds; Clock::RealTime() < end; Frame()) Http::Pump();
    }

    std::vector<std::string> requested;
    std::vector<double> times;
};

TEST_F(Downloads, RunOneAfterAnotherAndKeepGoodCopies) {
    const TemporaryFolder folder;
    std::vector<std::string> finished;
    DownloadingQueue queue{LoomHttpClient("https://127.0.0.1")};
    const auto add = [&](const std::string& name, const std::string& tag) {
        const std::string path = folder / name;
        // Each file exists beforehand, which shows whether a failed or unchanged download leaves
        // the old copy alone.
        Files::WriteAtomically(path, "copy");
        // The callback runs later, from PassAndPump, so it copies the name and path and refers
        // only to `finished`, which outlives the queue.
        queue.Enqueue({"/" + name, path, tag, [&finished, name, path](const DownloadFileResponse& response) {
                           EXPECT_EQ(response.Path, response.ResponseCode == 200 ? path : "");
                           finished.push_back(
                               response.IsCancelled
                                   ? name + " cancelled"
                                   : Format("{} {} {}", name, response.ResponseCode, response.ETag));
                       }});
    };
    add("broken", "");
    add("known", "old");
    add("fresh", "older");
    // Half a second is enough for the first answer but not for the pause before its repeat, and
    // that pause also holds up the rest of the queue.
    PassAndPump(0.5);
    EXPECT_EQ(requested, std::vector<std::string>{"broken"}) << "the other downloads wait for the first one";
    PassAndPump(2);
    EXPECT_EQ(requested, (std::vector<std::string>{"broken", "broken", "known", "fresh"}));
    // A failed download reports no tag, although the server sent one. With 304 the old file stays
    // and no path is reported.
    EXPECT_EQ(finished, (std::vector<std::string>{"broken 500 ", "known 304 old", "fresh 200 new"}));
    EXPECT_EQ(Files::Read(folder / "broken"), "copy");
    EXPECT_EQ(Files::Read(folder / "known"), "copy");
    EXPECT_EQ(Files::Read(folder / "fresh"), "content");
    EXPECT_FALSE(queue.InProgress());

    finished.clear();
    add("broken", "");
    add("fresh", "");
    PassAndPump(0.5);
    // "broken" is waiting for its repeat and "fresh" hasn't started. Both still get their
    // callback, in order, and only one request was added to the earlier four.
    queue.Cancel();
    PassAndPump(2);
    EXPECT_EQ(finished, (std::vector<std::string>{"broken cancelled", "fresh cancelled"}));
    EXPECT_EQ(requested.size(), 5u) << "cancelled downloads aren't repeated";
}

TEST_F(Downloads, WaitForANetwork) {
    int answers = 0;
    const Ref<ReachabilityHandler> device = ReachabilityHandler::Instance();
    device->SetEnabled(false);  // or it would check this machine's network
    device->SetNetworkStatus(NetworkStatus::NotReachable);
    SendOnceReachable(LoomHttpClient("https://127.0.0.1").Get("/fresh"),
                      [&](const HttpResponse& response) { answers += response.status; });
    const auto other = SendOnceReachable(LoomHttpClient("https://127.0.0.1").Get("/known"),
                                         [&](const HttpResponse&) { answers = -1000; });
    PassAndPump(5);
    EXPECT_EQ(requested.size(), 0u);
    // Has to happen before the network returns, or the second request would be sent as well and
    // spoil both counts.
    other->Abort();
    device->SetNetworkStatus(NetworkStatus::ReachableViaWwan);
    PassAndPump(1.5);
    EXPECT_EQ(answers, 200);
    PassAndPump(5);
    EXPECT_EQ(requested.size(), 1u);
}

TEST_F(Downloads, AreRetriedAfterIncreasingPauses) {
    int answers = 0;
    // Four attempts with pauses of 1, 1.5 and 1.5 seconds: the pause grows up to the second
    // argument and then stays there. The callback is called once, after the last attempt, so the
    // sum is 500 and not 2000.
    IncrementalRepeater(1, 1.5, 4).Send(LoomHttpClient("https://127.0.0.1").Get("/broken"),
                                        [&](const HttpResponse& response) { answers += response.status; });
    PassAndPump(6);
    ASSERT_EQ(times.size(), 4u);
    EXPECT_NEAR(times[1] - times[0], 1, 0.1);
    EXPECT_NEAR(times[2] - times[1], 1.5, 0.1);
    EXPECT_NEAR(times[3] - times[2], 1.5, 0.1);
    EXPECT_EQ(answers, 500);
}

}  // namespace
