/*
 * Sends download requests to a local test server and checks how they end, how often they are
 * repeated and when a kept copy is used in place of the network. The helpers build a request whose
 * callbacks write one sign for each report, send it and run the app until a report arrives. The
 * variants of the request differ in where they may read from, and the tests switch between them to
 * see what an earlier one left on the device. The server's list of requests shows what really went
 * over the wire.
 */
#include "online/DownloadRequest.h"

#include "OnlineTest.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/render/Display.h"
#include "platform/render/PictureCodec.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;

namespace {

class DownloadRequestTest : public OnlineTest {
protected:
    template <class Request = DownloadRequest>
    std::shared_ptr<Request> Make(const std::string& path = "/a.json") {
        // The type is set to TEXT so that the ending of the path has no say in how the reply is
        // read. The short timeout keeps the tests with silent servers quick.
        const auto request = std::make_shared<Request>();
        request->requestUrl(server->Address(path));
        request->SetAssetType(EDownloadAssetType::TEXT);
        request->_requestTimeout = 0.1f;
        request->onSuccessCallBack.Add({}, [this](DownloadRequest&) { reports += "+"; });
        request->onFailCallback.Add({}, [this](DownloadRequest&) { reports += "-"; });
        return request;
    }
    /// The text; or why there is none.
    std::string Finish(DownloadRequest& request) {
        // A request may be sent several times by one test, so the reports of the previous run have
        // to go first.
        reports.clear();
        request.Send();
        EXPECT_TRUE(RunUntil([this] { return !reports.empty(); }));
        // Running on for a moment after the first report gives a mistaken second one time to
        // arrive. The string would then hold two signs and no longer match.
        app->RunFor(0.02, 0.002);
        // The object that carries out the download is named after the file name made from the
        // address, and it must be gone once the request has ended.
        EXPECT_FALSE(ObjectRegistry::FindObject("Download [" +
                                                DownloadRequest::GenerateFileNameFromURL(request.requestUrl()) + "]"));
        if (reports == "+") return request._pResponseString().value();
        return reports + request._pErrorString().value();
    }
    template <class Request>
    std::string Fetch() {
        return Finish(*Make<Request>());
    }

    /// "+" and "-" for each report.
    std::string reports;
};

TEST_F(DownloadRequestTest, EndsOnceWhateverTheServerDoes) {
    // Four requests mean the first try and three repeats, which failures go through before they
    // are reported. The slow reply takes 60 / 200 = 0.3 seconds, three times the timeout, and
    // still succeeds, so the timeout limits the silence between bytes and not the whole download.
    // A partial reply with status 206 counts as a failure.
    const struct {
        const char* path;
        HttpServer::Reply reply;
        std::string result;
        int requests;
        DownloadStatus status;
    } cases[] = {
        {"/fine", {.body = "text"}, "text", 1, DownloadStatus::SUCCEEDED},
        {"/slow",
         {.body = std::string(60, 'x'), .bytesPerSecond = 200},
         std::string(60, 'x'),
         1,
         DownloadStatus::SUCCEEDED},
        {"/missing", {.status = 404, .body = "page"}, "-404 Not Found", 4, DownloadStatus::FAILED},
        {"/broken", {.status = 500, .body = "page"}, "-500 Internal Server Error", 4, DownloadStatus::FAILED},
        {"/part", {.status = 206, .body = "par"}, "-", 4, DownloadStatus::FAILED},
        {"/stall", {.body = "text", .stallAfter = 2}, "-Download request timed out", 4, DownloadStatus::FAILED},
        {"/silent", {.raw = "", .stallAfter = 0}, "-Download request timed out", 4, DownloadStatus::FAILED},
    };
    for (const auto& c : cases) {
        server->Answer(c.path, c.reply);
        const auto request = Make<DownloadRequest_RemoteWCaching>(c.path);
        // The server's list keeps growing over the cases, so only the difference belongs to this
        // one.
        const auto before = server->Requests().size();
        EXPECT_EQ(Finish(*request), c.result) << c.path;
        EXPECT_EQ(server->Requests().size() - before, c.requests) << c.path;
        EXPECT_EQ(request->_pCurrentStatus(), c.status) << c.path;
        EXPECT_EQ(request->hasLocalFile(), c.status == DownloadStatus::SUCCEEDED) << c.path;
    }

    // Three replies break off after one byte and the fourth is whole, so the last permitted try
    // succeeds. The text must not contain bytes left from the broken ones.
    server->Answer("/recovers", {.body = "text", .cutAfter = 1}, 3);
    server->Answer("/recovers", {.body = "text"});
    EXPECT_EQ(Finish(*Make("/recovers")), "text");
}

TEST_F(DownloadRequestTest, ReadsCopiesOnlyWhileTheyAreGood) {
    EXPECT_EQ(Fetch<DownloadRequest_LocalOnly>(),
              "-There is no such file: jar:file://" + std::filesystem::absolute(Files::DataFolder()).string() +
                  "!/assets/" + DownloadRequest::GenerateFileNameFromURL(server->Address("/a.json")));
    const struct {
        const char* control;
        bool isGood;
    } cases[] = {{"", true}, {"max-age=300", true}, {"max-age=0", false}, {"no-cache", false}};
    for (const auto& [control, isGood] : cases) {
        Serve("a.json", "old");
        // These headers go out with one reply only, so the copy fetched later in the loop is
        // stored without them. The second header has quotes, a colon and an equals sign in its
        // value, and the stored cache rule must still be found beside it.
        server->Answer("/a.json", {.headers = {{"Cache-Control", control}, {"Alt-Svc", R"(h3=":443")"}}}, 1);
        EXPECT_EQ(Fetch<DownloadRequest_RemoteWCaching>(), "old");
        Serve("a.json", "new");
        const auto before = server->Requests().size();
        // Reading only locally must fail on a stale copy and must not turn to the server, which
        // the unchanged number of requests proves.
        EXPECT_EQ(Fetch<DownloadRequest_LocalOnly>(), isGood ? "old" : "-") << control;
        EXPECT_EQ(server->Requests().size(), before);
        // The plain request takes a good copy first and otherwise fetches the new text. It keeps
        // what it fetched, so the local read after it finds the new text as well.
        EXPECT_EQ(Fetch<DownloadRequest>(), isGood ? "old" : "new") << control;
        EXPECT_EQ(Fetch<DownloadRequest_LocalOnly>(), isGood ? "old" : "new") << control;
    }

    // The device's clock decides, and a copy whose headers are lost is taken as it is.
    server->Answer("/a.json", {.headers = {{"Cache-Control", "max-age=300"}}}, 1);
    // The request is kept in a variable because its local path is needed below to remove the
    // header file.
    const auto request = Make<DownloadRequest_RemoteWCaching>();
    EXPECT_EQ(Finish(*request), "new");
    DateTime::UseClock([] { return DateTime::Of(2200, 1, 1); });
    EXPECT_EQ(Fetch<DownloadRequest_LocalOnly>(), "-");
    std::filesystem::remove(DownloadRequest::makeLocalHeaderFilePath(request->LocalFilePath()));
    EXPECT_EQ(Fetch<DownloadRequest_LocalOnly>(), "new");
}

TEST_F(DownloadRequestTest, FailsWhenACopyCannotBeKept) {
    Serve("a.json", "text");
    const auto request = Make<DownloadRequest_RemoteWCaching>();
    // A plain file stands where the data folder should be, so nothing can be created beneath it.
    // The download itself works and its text stays readable, but the request ends in ERROR, which
    // is a different state from FAILED.
    Files::Write(device / "file", "");
    request->dataPath((device / "file").string());
    EXPECT_EQ(Finish(*request), "-");
    EXPECT_EQ(request->_pCurrentStatus(), DownloadStatus::ERROR);
    EXPECT_TRUE(request->_pHasEncounteredFatalError());
    EXPECT_EQ(request->_pResponseString(), "text");
    EXPECT_EQ(log.Count(Log::Level::ERROR, "Failed to"), 1);
}

TEST_F(DownloadRequestTest, SendsFormsAndTexts) {
    server->Answer("", {.body = ""});
    const auto request = Make<DownloadRequest_RemoteOnly>("/post");
    request->formHeaders = {{"X-Key", "7"}};
    request->_postData = R"({"a":1})";
    Finish(*request);
    EXPECT_EQ(server->Requests().back().body, R"({"a":1})");
    EXPECT_THAT(server->Requests().back().headers,
                testing::IsSupersetOf({HttpHeader{"Content-Type", "application/json"}, {"X-Key", "7"}}));
    // The post data from the first round is still set, so this also shows that form data takes
    // precedence over it.
    request->formData = {{"a", "1"}, {"b", "x y"}};
    Finish(*request);
    EXPECT_EQ(server->Requests().back().body, "a=1&b=x%20y");
    // The body is percent-encoded, while this address keeps the space as it is.
    EXPECT_THAT(request->_pRequestURLWithFormData(), EndsWith("/post?a=1&b=x y"));
}

TEST_F(DownloadRequestTest, RefusesTheTinyPictureThatStandsForAMissingOne) {
    const auto request = Make<DownloadRequest_RemoteOnly>("/picture.png");
    request->SetAssetType(EDownloadAssetType::TEXTURE);
    for (const int size : {8, 9}) {
        // A pixel takes four bytes, so the pictures have 8 * 8 * 4 = 256 and 9 * 8 * 4 = 288 of
        // them. PNG loses nothing, so the pixels can be compared exactly. The second picture is
        // only one column wider, which shows that the refusal needs both sides to be 8.
        const Picture picture{size, 8, std::vector<std::uint8_t>(static_cast<std::size_t>(size) * 8 * 4, 200)};
        std::filesystem::create_directories(served);
        ASSERT_TRUE(picture.WritePng(served / "picture.png"));
        request->doFail8x8Textures = false;
        Finish(*request);
        ASSERT_TRUE(request->_pResponseTexture());
        EXPECT_EQ(request->_pResponseTexture()->pixels, picture.pixels);
        request->doFail8x8Textures = true;
        Finish(*request);
        EXPECT_EQ(reports, size == 8 ? "-" : "+");
    }
}

TEST_F(DownloadRequestTest, TheAddressOfAPictureGivesATextureUnlessATypeIsSet) {
    server->Answer("", {.body = PictureCodec::EncodeJpeg({2, 2, std::vector<std::uint8_t>(16, 255)})});
    // The ending counts in either case and is taken from the path alone: a query behind it does no
    // harm, and an ending inside the query does not make a picture.
    for (const auto& [path, isPicture] : {std::pair("/a.JPG?v=1.2", true), {"/a.txt?like=b.png", false}}) {
        // Make would set the type to TEXT, so the request is built by hand here. It has no
        // callbacks, and the wait looks at its status instead.
        const auto request = std::make_shared<DownloadRequest_RemoteOnly>();
        request->requestUrl(server->Address(path));
        request->Send();
        ASSERT_TRUE(RunUntil([&] { return request->_pCurrentStatus() == DownloadStatus::SUCCEEDED; }));
        EXPECT_EQ(request->_pResponseTexture() != nullptr, isPicture) << path;
    }
    const auto text = Make<DownloadRequest_RemoteOnly>("/a.jpg");
    Finish(*text);
    EXPECT_FALSE(text->_pResponseTexture());
}

TEST(DownloadRequestNames, NamesCopiesAfterTheirAddress) {
    // The separator after the scheme shrinks to one underscore, and slashes, dots, question marks,
    // equals signs and ampersands become one each. The colon before the port, the percent sign and
    // the hash stay.
    EXPECT_EQ(DownloadRequest::GenerateFileNameFromURL("http://host:80/a.b/C%20?x=1&y=2#3"),
              "http_host:80_a_b_C%20_x_1_y_2#3");
    // The dot in the folder name must not be taken for the start of an ending. A copy with .txt
    // and one without it share the same header file name.
    EXPECT_EQ(DownloadRequest::makeLocalHeaderFilePath("/data.d/copy"), "/data.d/copy_headerInfo.txt");
    EXPECT_EQ(DownloadRequest::makeLocalHeaderFilePath("/data.d/copy.txt"), "/data.d/copy_headerInfo.txt");
}

}  // namespace
