/*
 * Runs the asset cache and the video player against a local HTTP server and checks what they
 * deliver, keep on disk and log, above all for damaged or hostile input. Pictures and player
 * errors come through callbacks that fill a list in the fixture. The helpers run frames until the
 * first one arrives and then a little longer, so that a second one fails the test. The video tests
 * also check at their end that no decoder process is left.
 */
#include <sys/stat.h>
#include <sys/wait.h>

#include <cstdlib>
#include <set>

#include "platform/io/OpenFile.h"
#include "platform/io/Text.h"
#include "platform/render/PictureCodec.h"
#include "platform/video/VideoDecoder.h"
#include "platform/video/VideoPlayer.h"
#include "promo/OstrevoAssetCache.h"
#include "promo/models/OstrevoCampaignInternal.h"
#include "tests/promo/PromoTest.h"
#include "tools/campaigns/CampaignArt.h"

class CacheTest : public PromoTest {
protected:
    CacheTest() { Start(); }

    static sdk::OstrevoAssetCache& Cache() { return *Connection().assetCache; }
    void AskForPicture(const std::string& url) {
        Cache().GetTexture(url, Sprite::Named("gift"),
                           {Connection(), [this](const auto&, Sprite picture) { pictures.push_back(picture); }});
    }
    /// Whether it came as a picture of its own.
    bool FetchPicture(const std::string& url) {
        pictures.clear();
        AskForPicture(url);
        Await([&] { return !pictures.empty(); });
        app->RunFor(0.1);
        EXPECT_EQ(pictures.size(), 1U);
        return pictures.at(0) != Sprite::Named("gift");
    }
    std::string FetchVideo(const std::string& url) {
        std::optional<std::string> file;
        Cache().GetVideoURL(url, {Connection(), [&](const auto&, const std::string& path) { file = path; }});
        Await([&] { return file.has_value(); });
        return file.value();
    }
    std::vector<Files::Path> CachedFiles() const {
        // With an error code a missing folder gives the end iterator, and so an empty list instead
        // of an exception. The order of the files is unspecified, so at(0) suits only a folder
        // with one file.
        std::error_code none;
        return {std::filesystem::directory_iterator(folder, none), {}};
    }

    const Files::Path folder = Files::TemporaryFolder() / "Ostrevo";
    const std::string jpeg = server.Address("/picture.jpg");
    std::vector<Sprite> pictures;
};

TEST_F(CacheTest, DownloadsOnceForAllWhoAskAndKeepsAPngForLaterRuns) {
    AskForPicture(jpeg);
    AskForPicture(jpeg);
    ASSERT_TRUE(Await([&] { return pictures.size() == 2; }));
    // No frame runs between this call and the check, so a picture that is already loaded has to be
    // answered within the call.
    AskForPicture(jpeg);
    EXPECT_THAT(pictures, testing::ElementsAre(pictures[0], pictures[0], pictures[0]));

    const auto kept = Picture::ReadPng(CachedFiles().at(0));
    ASSERT_TRUE(kept);
    EXPECT_EQ(std::pair(kept->width, kept->height), std::pair(CampaignArt::WIDTH, CampaignArt::HEIGHT));
    EXPECT_THAT(std::vector<int>(kept->pixels.begin(), kept->pixels.begin() + 4),
                testing::ElementsAre(testing::Gt(240), testing::Gt(180), testing::Lt(150), 255));
    // The server outlives the app and counts on over both runs, so a total of one request means
    // that the second run read the kept file.
    Start();
    EXPECT_TRUE(FetchPicture(jpeg));
    EXPECT_EQ(RequestsFor("/picture.jpg"), 1);

    Files::Write(CachedFiles().at(0), "rotten");
    EXPECT_FALSE(FetchPicture(jpeg));
    EXPECT_TRUE(FetchPicture(jpeg));
}

TEST_F(CacheTest, HostilePicturesGiveOneErrorLineAndTheDefault) {
    std::string giant = CampaignArt::Jpeg();
    // In a JPEG's frame header the size follows two bytes of marker, two of length and one of
    // precision, hence the 5. Height and width become 0xEA60, which is 60000 each. At 4 bytes a
    // pixel that would take 14.4 GB, though the file itself stays small.
    giant.replace(giant.find("\xFF\xC0") + 5, 4, "\xEA\x60\xEA\x60");
    const std::string wide = PictureCodec::EncodePng({4097, 1, std::vector<std::uint8_t>(4097 * 4)});
    std::vector<std::string> urls{"",
                                  "null",
                                  "../../preferences",
                                  "file:///etc/passwd",
                                  "http://example.org/a.png",
                                  server.Address("/missing/../..")};
    for (const std::string& body : {std::string("<html>"), CampaignArt::Jpeg().substr(0, 4000), giant, wide,
                                    CampaignArt::LogoPng().substr(0, 500), std::string(17 << 20, 'x')}) {
        // Six addresses are in the list already, so the paths run from /6 to /11 and stay distinct
        // as it grows.
        const std::string path = "/" + std::to_string(urls.size());
        server.Answer(path, {.body = body});
        urls.push_back(server.Address(path));
    }
    for (const std::string& url : urls) {
        log.Clear();
        EXPECT_FALSE(FetchPicture(url)) << url;
        EXPECT_EQ(Errors(), 1) << url;
    }
    EXPECT_THAT(CachedFiles(), testing::IsEmpty());
}

TEST_F(CacheTest, ManyPicturesTakeNeitherAllConnectionsNorAllMemory) {
    server.Answer("/slow", {.body = "x", .stallAfter = 0});
    Http::Limits().silentSeconds = 0.1;
    for (int i = 0; i < 6; ++i) AskForPicture(server.Address("/slow?" + std::to_string(i)));
    Await([&] { return !pictures.empty(); });
    EXPECT_LE(RequestsFor("/slow"), 4);
    EXPECT_TRUE(Await([&] { return pictures.size() == 6; }));

    const std::size_t roomForOne = std::size_t{4} * CampaignArt::WIDTH * CampaignArt::HEIGHT;
    // Cache() looks the cache up on the connection at each call, so the fetches below go to this
    // new one.
    Connection().assetCache = std::make_shared<sdk::OstrevoAssetCache>(Connection(), roomForOne);
    EXPECT_TRUE(FetchPicture(jpeg));
    EXPECT_FALSE(FetchPicture(server.Address("/logo.png")));
    EXPECT_TRUE(FetchPicture(jpeg));
    EXPECT_EQ(Errors("no more room"), 1);
}

TEST_F(CacheTest, AVideoThatWasNotKeptHasNoFileAndIsFetchedAgain) {
    const std::string url = server.Address("/film?name=../../x");
    server.Answer("/film", {.body = "film", .cutAfter = 2}, 1);
    server.Answer("/film", {.body = "film"});
    EXPECT_EQ(FetchVideo(url), "");

    // Removing a folder this way throws if something is in it, so this line also shows that the
    // broken download left no file.
    std::filesystem::remove(folder);
    // With a file in its place the folder cannot be made. The download is complete but has nowhere
    // to go, and must be answered like a failed one.
    Files::Write(folder, "a file in the folder's place");
    EXPECT_EQ(FetchVideo(url), "");
    EXPECT_EQ(log.Count(Log::Level::EXCEPTION), 1);

    std::filesystem::remove(folder);
    const Files::Path file = FetchVideo(url);
    EXPECT_EQ(file.parent_path(), folder);
    EXPECT_EQ(Files::Read(file), "film");
    EXPECT_EQ(FetchVideo(url), file);
    EXPECT_EQ(RequestsFor("/film"), 3);
}

TEST_F(CacheTest, AModelClearsItsOwnFilesAndTheConnectionAll) {
    Connection().ClearCache();
    EXPECT_FALSE(Files::Exists(folder));
    server.Answer("/video.mp4", {.body = "film"});
    FetchVideo(server.Address("/video.mp4"));
    // The query makes the third address an asset of its own. With the film that is four files, of
    // which the campaign's clearing has to leave one.
    for (const std::string& url : {jpeg, server.Address("/logo.png"), jpeg + "?other"}) FetchPicture(url);
    Facade::_pCampaign()->ClearCache();
    EXPECT_EQ(CachedFiles().size(), 1U);
    Connection().ClearCache();
    EXPECT_THAT(CachedFiles(), testing::IsEmpty());

    sdk::OstrevoCampaignInternal(CampaignWith({{"campaign_image", Json::None()}}))
        .GetBoxTexture("", {Connection(), [&](const auto&, Sprite box) { pictures = {box}; }});
    // The last fetch left a picture in the list, so at(0) is valid even before the callback
    // replaces it.
    EXPECT_TRUE(Await([&] { return pictures.at(0) == Connection().defaultPrizeBox(); }));
}

class VideoTest : public PromoTest {
protected:
    // Skipping here also keeps the test body from running, which would otherwise use a null
    // player.
    void SetUp() override {
        if (Video().empty()) GTEST_SKIP() << "ffmpeg is not installed";
        Start();
        server.Answer("/video.mp4", {.body = Video()});
        player = SceneObject::Make("Player").Add<VideoPlayer>();
        player->_OnError.Add(*player, [this](VideoPlayer&, const std::string& message) { errors.push_back(message); });
    }
    // PATH belongs to the whole process, so it is put back for the tests that follow. The app goes
    // before the check, as its players may still have decoders. After that waitpid gives -1 if no
    // child is left, 0 if one still runs, and a process id if one had ended without being
    // collected.
    ~VideoTest() override {
        setenv("PATH", programFolders.c_str(), 1);
        app.reset();
        EXPECT_EQ(waitpid(-1, nullptr, WNOHANG), -1) << "a decoder was left behind";
    }

    std::string FileWith(std::string_view bytes, const char* name = "video") const {
        Files::Write(device.folder / name, bytes, Files::Sync::NO);
        return device.folder / name;
    }
    std::string ErrorOfPlaying() {
        errors.clear();
        player->Play();
        EXPECT_THAT(errors, testing::IsEmpty());
        Await([&] { return !errors.empty(); });
        app->RunFor(0.1);
        EXPECT_EQ(errors.size(), 1U);
        return errors.empty() ? "" : errors.front();
    }
    /// Plays for so many frames of the video, and answers the different pictures.
    std::set<std::string> Watch(int frames) {
        std::set<std::string> seen;
        player->Play();
        Await([&] { return player->IsPrepared(); });
        for (int frame = 0; frame < frames && player->IsPlaying(); ++frame) {
            const std::vector<std::uint8_t>& pixels = player->RenderTarget()->pixels;
            // Only the first 2560 bytes count, so pictures that differ further down are taken as
            // one.
            seen.insert(Text::Md5({reinterpret_cast<const char*>(pixels.data()), 2560}));
            // The decoder is another process and needs real time, while the app's clock moves on
            // by one video frame.
            std::this_thread::sleep_for(std::chrono::milliseconds(4));
            app->Frame(1.0 / VideoDecoder::FRAMES_PER_SECOND);
        }
        return seen;
    }

    const std::string programFolders = std::getenv("PATH");
    Ref<VideoPlayer> player;
    std::vector<std::string> errors;
};

TEST_F(VideoTest, PlaysToItsEndOrInALoopWhateverTheFileIsCalled) {
    // To ffmpeg such a name could look like an option, a protocol or a playlist. It has to be
    // opened as a plain file.
    player->SetFile(FileWith(Video(), "-i concat:a|b.m3u8"));
    EXPECT_GE(Watch(2000).size(), 5U);
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_TRUE(player->RenderTarget());

    player->SetUrl(server.Address("/video.mp4"));
    player->SetLooping(true);
    EXPECT_GE(Watch(80).size(), 5U);
    EXPECT_TRUE(player->IsPlaying());
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(VideoTest, HostileFilesAndAddressesGiveOneErrorAndReachNothingElse) {
    const std::string good = FileWith(Video(), "good.mp4");
    // A decoder that followed this playlist would open the good file and ask the server, so both
    // the expected error and the request count at the end test it.
    const std::string playlist = "#EXTM3U\n#EXT-X-TARGETDURATION:1\n#EXT-X-MEDIA-SEQUENCE:0\n#EXTINF:1,\n" + good +
                                 "\n#EXTINF:1,\n" + server.Address("/video.mp4") + "\n#EXT-X-ENDLIST\n";
    player->SetLooping(true);
    for (const std::string& bytes : {std::string(), Video().substr(0, 400), playlist}) {
        player->SetFile(FileWith(bytes));
        EXPECT_EQ(ErrorOfPlaying(), "The video cannot be decoded");
    }
    // Opening a pipe for reading normally blocks until someone writes, and /dev/zero has no end,
    // so either could hang the app.
    mkfifo((device.folder / "pipe").c_str(), 0600);
    for (const Files::Path& file : {device.folder / "pipe", Files::Path("/dev/zero"), device.folder / "missing"}) {
        player->SetFile(file);
        EXPECT_EQ(ErrorOfPlaying(), "The video's file cannot be opened");
    }
    for (const std::string& url : {good, "file://" + good, "concat:" + good, std::string("http://example.org/v.mp4")}) {
        player->SetUrl(url);
        EXPECT_EQ(ErrorOfPlaying(), "The video's address is no secure web address");
    }
    EXPECT_EQ(RequestsFor("/video.mp4"), 0);
}

TEST_F(VideoTest, ADecoderThatIsMissingCrashesOrHangsIsAnError) {
    const auto useDecoder = [&](const std::string& script) {
        chmod(FileWith("#!/bin/sh\n" + script, "ffmpeg").c_str(), 0700);
    };
    player->SetFile(FileWith(Video()));
    // The device's folder becomes the whole PATH. It holds no ffmpeg yet, which gives the case of
    // the missing program; useDecoder then puts scripts there under that name.
    setenv("PATH", device.folder.c_str(), 1);
    EXPECT_THAT(ErrorOfPlaying(), testing::HasSubstr("need the program ffmpeg"));
    useDecoder("kill -KILL $$");
    EXPECT_EQ(ErrorOfPlaying(), "The video cannot be decoded");

    // With exec the sleep takes the shell's place, so ending the decoder ends it too and leaves no
    // child. It needs its full path because PATH no longer leads to /bin.
    useDecoder("exec /bin/sleep 100");
    VideoDecoder decoder(OpenFile::InMemory(""), {.width = 2, .height = 2, .patienceSeconds = 0.05});
    Picture frame;
    Await([&] { return decoder.TakeFrame(frame) || decoder.HasEnded(); });
    EXPECT_EQ(decoder.Error(), "The video's decoder does not answer");
}
