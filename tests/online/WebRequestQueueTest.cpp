/*
 * Checks the order, the limit, pausing and cancelling of a queue of web requests, without any
 * network. A fake request writes its name to the fixture's list when it is sent and is answered
 * when the test raises its event. Queued requests go out during Update, which the tests call by
 * hand; for the one global queue the app's frames do it.
 */
#include "online/WebRequestQueue.h"

#include <gmock/gmock.h>

#include "online/GlobalDownloadQueue.h"
#include "platform/frame/App.h"

using testing::ElementsAre;
using testing::IsEmpty;
using TovixEngine::WebRequestQueue;

namespace {

class WebRequestQueueTest : public testing::Test {
protected:
    struct Request : IWebRequest {
        Request(WebRequestQueueTest& test, std::string name) : test(test), name(std::move(name)) {}
        void Send() override {
            test.sent.push_back(name);
            // Answers inside Send, so the queue hears it only if it has added its handler before
            // sending.
            if (isQuick) onResult.Raise();
        }
        void _pOnResult(const Owner& owner, std::function<void()> action) override {
            onResult.Add(owner, std::move(action));
        }
        std::string ToString() const override { return name; }

        WebRequestQueueTest& test;
        std::string name;
        bool isQuick = false;
        Event<> onResult;
    };
    std::shared_ptr<Request> Make(std::string name) { return std::make_shared<Request>(*this, std::move(name)); }

    // Declared first and so destroyed last, after the queue and the list of names.
    App app;
    std::vector<std::string> sent;
    std::shared_ptr<WebRequestQueue> queue = std::make_shared<WebRequestQueue>("test");
};

TEST_F(WebRequestQueueTest, SendsInOrderAndWithinTheLimit) {
    const auto a = Make("a"), b = Make("b"), c = Make("c"), now = Make("now");
    b->isQuick = true;
    queue->SendRequest(a);
    queue->SendRequest(c, "group");
    // Goes ahead of everything that waits: the order is now b, a, c.
    queue->SendRequestNext(b);
    queue->Update();
    queue->Update();
    EXPECT_THAT(sent, ElementsAre("b", "a"));  // b reported at once and so left room
    // Is sent without an Update and although a still fills the only place.
    queue->SendRequestNow(now);
    EXPECT_THAT(sent, ElementsAre("b", "a", "now"));
    a->onResult.Raise();
    queue->Update();
    // The answer to a makes no room yet, because "now" counts towards the limit as well.
    EXPECT_EQ(sent.size(), 3u);
    now->onResult.Raise();
    queue->Update();
    EXPECT_EQ(sent.back(), "c");
    EXPECT_FALSE(queue->IsAllResponsesReceived("group"));
    c->onResult.Raise();
    EXPECT_TRUE(queue->IsAllResponsesReceived("group") && queue->IsAllResponsesReceived());

    queue->SetMaxConcurrentDownloads(0);
    queue->SendRequest(a);
    queue->Update();
    EXPECT_FALSE(queue->IsAllResponsesReceived());
    queue->SetMaxConcurrentDownloads(-1);
    queue->SendRequest(c);
    queue->Update();
    // The second a is never answered, yet the second c was sent: a limit of -1 does not make it
    // wait.
    EXPECT_THAT(sent, ElementsAre("b", "a", "now", "c", "a", "c"));
}

TEST_F(WebRequestQueueTest, WaitsForAllWhoPauseIt) {
    queue->SendRequest(Make("a"));
    queue->PauseRequests(true, "one");
    queue->PauseRequests(true, "two");
    // Pauses are kept by name, so the release by "one" leaves that of "two" in force.
    queue->PauseRequests(false, "one");
    queue->Update();
    EXPECT_THAT(sent, IsEmpty());
    queue->PauseRequests(false, "two");
    queue->Update();
    EXPECT_THAT(sent, ElementsAre("a"));
}

TEST_F(WebRequestQueueTest, ForgetsCancelledRequests) {
    const auto running = Make("running"), waiting = Make("waiting"), next = Make("next");
    const int runningId = queue->SendRequest(running);
    const int waitingId = queue->SendRequest(waiting);
    queue->SendRequest(next);
    queue->Update();
    queue->CancelRequest(waitingId);
    // Cancelling a request that was already sent frees its place, and the next Update sends
    // "next".
    queue->CancelRequest(runningId);
    queue->Update();
    EXPECT_THAT(sent, ElementsAre("running", "next"));
    // A late answer to a cancelled request must not be taken for the answer to "next", which is
    // still open.
    running->onResult.Raise();
    EXPECT_FALSE(queue->IsAllResponsesReceived());
    queue->CancelRequests();
    EXPECT_TRUE(queue->IsAllResponsesReceived());
}

TEST_F(WebRequestQueueTest, TheGameHasOneQueue) {
    const Ref<GlobalDownloadQueue> global = GlobalDownloadQueue::_pInstance();
    std::vector<int> ended;
    global->_pOnDownloadEnded.Add(*global, [&](int id) { ended.push_back(id); });
    const auto a = Make("a"), b = Make("b");
    const int id = global->Download(a);
    global->Download(b);
    SceneObject& other = SceneObject::Make("another queue");
    // A second queue does not replace the first: after some frames the first is still the instance
    // and the only one left.
    other.Add<GlobalDownloadQueue>();
    app.RunFor(0.1);
    EXPECT_THAT(sent, ElementsAre("a"));
    a->onResult.Raise();
    app.RunFor(0.1);
    EXPECT_THAT(sent, ElementsAre("a", "b"));
    // Only a has been answered by now; b is sent but still open.
    EXPECT_THAT(ended, ElementsAre(id));
    EXPECT_TRUE(GlobalDownloadQueue::_pInstance().Get() == global.Get());
    EXPECT_EQ(ObjectRegistry::FindAll<GlobalDownloadQueue>().size(), 1u);
}

}  // namespace
