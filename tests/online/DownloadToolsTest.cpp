/*
 * Covers the helpers around downloads: the manager that runs and queues them, the builder that
 * puts addresses together and the scrambling of form fields. The manager tests drive it by calling
 * Update in a loop and collect the results in the order of their arrival. The builder is checked
 * for the order in which parts may be added. The form tests scramble marked fields, either in
 * steps with a callback or at once, and turn them back to compare them with the original.
 */
#include "core/helpers/Utils.h"
#include "online/DownloadManager.h"
#include "online/DownloadRequest.h"
#include "online/FormDataEncryption.h"
#include "online/UrlBuilder.h"
#include "persistence/BasicEncryption.h"
#include "platform/render/Display.h"
#include "tests/online/OnlineTest.h"

namespace {
using testing::ElementsAre;
using TovixEngine::UrlBuilder;

class DownloadManagerTest : public OnlineTest {
protected:
    DownloadManagerTest() {
        // Each file holds its own name as text, so the list of results shows the order in which
        // the downloads ended.
        for (const char* name : {"a", "b", "c"}) Serve(name, name);
    }
    // The callback holds a bare pointer to the fixture, so it must not be called after the fixture
    // is gone. A download without text is noted as "none".
    DownloadManager::DResultCallback Note() {
        return DownloadManager::DResultCallback::Unowned(
            [this](auto& result) { results.push_back(result._pText().value_or("none")); });
    }
    /// Answers the most that ran together.
    int RunUntilResults(DownloadManager& manager, std::size_t count) {
        // The manager moves on only when Update is called, so the loop does that before it counts.
        // Only ids 1 to 3 are looked at, so a test that starts more downloads on one manager would
        // need a wider range. An id that is no longer found counts as inactive.
        int most = 0;
        EXPECT_TRUE(RunUntil([&] {
            manager.Update();
            int active = 0;
            for (int id = 1; id <= 3; ++id)
                active += manager.FindDownload(id) && manager.FindDownload(id)->_pIsActive();
            most = std::max(most, active);
            return results.size() >= count;
        }));
        return most;
    }

    std::vector<std::string> results;
};

TEST_F(DownloadManagerTest, QueuedOnesWaitUntilNothingElseRuns) {
    DownloadManager together;
    // This one is queued first but must end last: it waits for both downloads begun after it, so
    // at most two run together. Queued and begun downloads share one numbering, which makes the
    // third id 3.
    together.QueueDownload(server->Address("/c"), Note());
    together.BeginDownload(server->Address("/a"), Note());
    EXPECT_EQ(together.BeginDownload(server->Address("/b"), Note()), 3);
    EXPECT_EQ(RunUntilResults(together, 3), 2);
    EXPECT_EQ(results.back(), "c");

    results.clear();
    // With false, downloads that are begun also wait for each other and run in the order they were
    // given.
    DownloadManager inTurn(false);
    for (const char* path : {"/b", "/c", "/a"}) inTurn.BeginDownload(server->Address(path), Note());
    EXPECT_EQ(RunUntilResults(inTurn, 3), 1);
    EXPECT_THAT(results, ElementsAre("b", "c", "a"));
    // Both managers together fetched six files of one byte each.
    EXPECT_EQ(log.Count(Log::Level::INFO, "[DownloadManager] Download size: 1B"), 6);
}

TEST_F(DownloadManagerTest, ACancelledOneReportsOnceOrNotAtAll) {
    DownloadManager manager;
    int progressCalls = 0;
    const int queued = manager.QueueDownload(
        server->Address("/a"), Note(), DownloadManager::DProgressCallback::Unowned([&](auto&) { ++progressCalls; }));
    // The item is held here because it is cancelled a second time below, when its id is no longer
    // valid. The second call must not report again.
    const auto item = manager.FindDownload(queued);
    manager.CancelDownload(queued);
    manager.CancelDownload(item);
    EXPECT_THAT(results, ElementsAre("none"));
    EXPECT_EQ(item->Id(), DownloadManager::INVALID_DOWNLOAD_ID);

    // The reply stops at 500 of 1000 bytes, so progress reaches 0.5 and passes the limit of 0.4.
    // The download is then cancelled from inside its own progress callback, which gives no result,
    // and the queued one gets its turn.
    server->Answer("/slow", {.body = std::string(1000, 'x'), .stallAfter = 500});
    manager.BeginDownload(server->Address("/slow"), Note(), DownloadManager::DProgressCallback::Unowned([](auto& self) {
                              if (self._pProgress() > 0.4f) self.Cancel();
                          }));
    manager.QueueDownload(server->Address("/b"), Note());
    RunUntilResults(manager, 2);
    EXPECT_THAT(results, ElementsAre("none", "b"));
    // The one call comes from cancelling the queued download, since it never ran. The server
    // accordingly saw only the two requests for /slow and /b.
    EXPECT_EQ(progressCalls, 1);
    EXPECT_EQ(server->Requests().size(), 2u);
}

TEST_F(DownloadManagerTest, AFailureIsLoggedAndItsCallbackMayTryAnother) {
    Utils::GetSolidTexture({}, 3, 2)->WritePng(served / "picture.png");
    DownloadManager manager;
    const auto onPicture = DownloadManager::DResultCallback::Unowned(
        [&](auto& result) { results.push_back(fmt::format("{} wide", result._pTexture()->width)); });
    // The callback cancels the download that is just reporting and begins another, so the manager
    // must cope with changes to its downloads during a report. It notes no result itself, so the
    // wait below ends only with the picture.
    manager.BeginDownload(server->Address("/missing"), DownloadManager::DResultCallback::Unowned([&](auto& result) {
                              EXPECT_FALSE(result._pTexture());
                              manager.CancelDownload(1);
                              manager.BeginDownload(server->Address("/picture.png"), onPicture);
                          }));
    RunUntilResults(manager, 1);
    EXPECT_THAT(results, ElementsAre("3 wide"));
    EXPECT_EQ(log.Count(Log::Level::ERROR, "[DownloadManager] Error: "), 1);
}

TEST(UrlBuilderTest, PartsComeInTheirOrderOnly) {
    UrlBuilder url;
    url.AppendScheme("s").AppendAuthority("h");
    // A query may not follow the authority directly, and the message names the part that was added
    // last.
    EXPECT_THAT([&] { url.AppendQuery("x", "1"); },
                testing::ThrowsMessage<std::logic_error>("Invalid call. _lastPart = AUTH"));
    // The false keeps the value unencoded, so its space stays. The second pair is encoded in both
    // name and value, giving y%26 and 2%20.
    url.AppendPath("a/b").AppendQuery("x", "1 ", false).AppendQuery("y&", "2 ");
    EXPECT_EQ(url.ToString(), "s://h/a/b?x=1 &y%26=2%20");
    EXPECT_THROW(url.AppendPath("c"), std::logic_error);
    // A port of 0 is written out like any other, and a path that already starts with a slash does
    // not get a second one.
    EXPECT_EQ(UrlBuilder("s:").AppendAuthority("h", "me", 0).AppendPath("/a").ToString(), "s://me@h:0/a");

    // A scheme counts only once its colon is there, and a slash inside the query does not turn it
    // back into a path.
    const std::pair<const char*, const char*> cases[] = {
        {"s", "NULL"}, {"s:x", "SCHEME"}, {"s://h", "AUTH"}, {"s://h/a", "PATH"}, {"s://h/a?x=/", "QUERY"}};
    for (const auto& [text, part] : cases) EXPECT_EQ(EnumText(UrlBuilder::GetLastPart(text)), part);
    EXPECT_THAT([&] { url.SetUrl("/a"); }, testing::ThrowsMessage<std::logic_error>("Invalid slash placement: 0"));
}

class FormDataEncryptionTest : public OnlineTest {
protected:
    using Form = std::vector<FormDataEntry>;

    /// Sends it when it is scrambled.
    std::shared_ptr<DownloadRequest> Scramble(const Form& form) {
        const auto request = std::make_shared<DownloadRequest_RemoteOnly>();
        request->requestUrl(server->Address("/form"));
        request->formData = form;
        // The request is sent from the completion callback, so nothing leaves before the fields
        // are scrambled. The object made here is a temporary, yet the callback may come long after
        // this statement.
        FormDataEncryption(request, Callback<DownloadRequest&>::Unowned([this](DownloadRequest& scrambled) {
                               ++completions;
                               scrambled.Send();
                           }));
        return request;
    }
    int completions = 0;
};

TEST_F(FormDataEncryptionTest, NoMarkedTextReachesTheServerEvenWhileTheScramblerIsBusy) {
    server->Answer("/form", {.body = "thanks"});
    const Form form{{"open", "1"}, {"long", std::string(201, '7'), true}, {"empty", "", true}, {"pin", "4711", true}};
    // The first form is worked on over time, so nothing has completed on return. The second
    // arrives while the scrambler is busy and is completed at once instead of waiting.
    const auto first = Scramble(form);
    EXPECT_EQ(completions, 0);
    const auto second = Scramble(form);
    EXPECT_EQ(completions, 1);
    ASSERT_TRUE(RunUntil([&] { return server->Requests().size() == 2; }));
    EXPECT_EQ(completions, 2);
    // The pattern must match the whole body: the unmarked field stays readable, and marked names
    // and values consist of lower-case letters only. The order of the fields is kept.
    for (const auto& sent : server->Requests())
        EXPECT_THAT(sent.body, testing::MatchesRegex("open=1&[a-z]{20,}=[a-z]+&[a-z]{20,}=&[a-z]{12,}=[a-z]+"));
    for (const auto& request : {first, second}) {
        // Both ways of scrambling must be undone by the same call, which restores names, values
        // and marks.
        FormDataEncryption::DecryptImmediate(request->formData);
        EXPECT_EQ(request->formData, form);
    }
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(FormDataEncryptionTest, AFieldWithoutANameEndsTheChain) {
    Scramble({{"", "x", true}});
    // The completion callback is not called after such an error, so the request is never sent. A
    // missing value, as in the second form, is logged but does not stop the chain.
    EXPECT_EQ(completions, 0);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "Uh oh. Encryption failed!"), 1);
    Scramble({{"open", std::nullopt}});
    EXPECT_EQ(completions, 1);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "FormDataEntry created with NULL value. Key [open]"), 1);
}

TEST_F(FormDataEncryptionTest, MarkedFieldsArePackedIntoOneAndComeBack) {
    constexpr const char* ALPHABET = "abcdefghijklmnop";
    Form form{{"a", "1&=", true}, {"open", "x"}, {"b", "", true}};
    FormDataEncryption::EncryptImmediate(form, ALPHABET, "all");
    // The two marked fields become one, placed after the open one. Inside it the values are
    // percent-encoded, so an ampersand or equals sign in a value cannot be taken for a separator:
    // 1&= becomes 1%26%3D.
    ASSERT_EQ(form.size(), 2u);
    EXPECT_EQ(BasicEncryption::DecryptImmediateFast(form[1].value, ALPHABET), "a=1%26%3D&b=&");

    const Form packed = form;
    EXPECT_THROW(FormDataEncryption::DecryptImmediate(form, {}, "all"), std::runtime_error);
    // Asking for a field name that the form does not have changes nothing. The comparison below
    // also covers the call that threw, since the copy was taken before it.
    FormDataEncryption::DecryptImmediate(form, ALPHABET, "another");
    EXPECT_EQ(form, packed);
    FormDataEncryption::DecryptImmediate(form, ALPHABET, "all");
    // The unpacked fields are added at the end with their marks, so a now stands behind the open
    // field although it came first.
    EXPECT_EQ(form, (Form{{"open", "x"}, {"a", "1&=", true}, {"b", "", true}}));

    form = {{"open", "x"}};
    // Without marked fields there is nothing to pack, and no empty field may be added.
    FormDataEncryption::EncryptImmediate(form, {}, "all");
    EXPECT_EQ(form.size(), 1u);
}
}  // namespace
