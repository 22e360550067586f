/*
 * Runs the app, its scene and a local campaign server together for one test, with a clock and a
 * log that the test controls. Launch builds a new app around the device, server and service, which
 * stay, so a second Launch acts as a later run on the same device. The server is polled from the
 * app's frames, so a request gets its answer only while a test keeps running frames, through Await
 * or directly.
 */
#pragma once

#include <gmock/gmock.h>

#include <chrono>
#include <functional>
#include <optional>
#include <string>
#include <thread>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/input/Screen.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "promo/CampaignServerAddress.h"
#include "promo/OstrevoConnectInternal.h"
#include "promo/ProjectOstrevoFacade.h"
#include "tests/support/TestDevice.h"
#include "tools/campaigns/CampaignArt.h"
#include "tools/campaigns/CampaignService.h"

namespace sdk = KorvaneOstrevoSDK;

/// The scene with the popups, and a campaign server that is polled in every frame.
class PromoTest : public testing::Test {
protected:
    using Error = sdk::OstrevoConnect::OstrevoConnectError;
    using Facade = ProjectOstrevoFacade;
    static constexpr const char* CAMPAIGN = "/prize_distribution/cafe/prize_campaign";
    static constexpr const char* CLAIM = "/prize_distribution/cafe/prize";
    static constexpr const char* HISTORY = "/prize_distribution/cafe/prize_history";
    /// Short, as frames keep to real time while a request is open.
    static constexpr double FRAME = 0.002;

    /// A new run on the same device, before its first frame.
    void Launch(Vec2 screenSize = {540, 960}, std::string_view scene = "promo") {
        app.reset();
        app.emplace();
        app->On(App::Phase::PUBLISH, [this] { server.Poll(); });
        // Read anew at each call, so a test moves the time by changing device.now.
        DateTime::UseClock([this] { return device.now; });
        Screen::Set(screenSize);
        *CampaignServerAddress::host = server.Address();
        Resources::AddFolder("tests/scenes/promo");
        // Comes last, so that the scene's objects find the clock, the screen size and the server's
        // address in place.
        Scenes::Load(scene);
    }
    void Start(Vec2 screenSize = {540, 960}) {
        Launch(screenSize);
        ASSERT_TRUE(Await(&Facade::_pIsInitialized));
    }
    /// In real time, for what other processes do.
    bool Await(const std::function<bool()>& condition) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!condition() && std::chrono::steady_clock::now() < end) {
            app->Frame(FRAME);
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        // Asks once more after the loop, so a condition that came true in the last frame counts.
        // It has to bear repeated calls and stay true.
        return condition();
    }

    /// Small, since drawing the server's own takes a second. Empty without ffmpeg.
    static const std::string& Video() {
        static const std::string BYTES = CampaignArt::EncodeVideo(64, 36);
        return BYTES;
    }
    static sdk::OstrevoConnectInternal& Connection() { return *sdk::OstrevoConnectInternal::instance(); }
    static Json Success(const Json& data) {
        Json envelope = Json::Parse(R"({"message": "Fine", "status": "SUCCESS", "user_id": "player-77"})");
        envelope.Set("data", data);
        return envelope;
    }
    /// The service's campaign with these members changed.
    Json CampaignWith(std::initializer_list<std::pair<const char*, Json>> changes) const {
        Json campaign = service.Campaign();
        for (const auto& [name, value] : changes) campaign.Set(name, value);
        return campaign;
    }
    void AnswerOnce(const char* path, const Json& envelope) { server.Answer(path, {.body = envelope.ToJson()}, 1); }
    int RequestsFor(std::string_view path) const {
        // Counts over the whole test, across several starts, and compares the path without its
        // query.
        return static_cast<int>(std::ranges::count(server.Requests(), path, &HttpServer::Request::path));
    }
    const std::string& LastBody() const { return server.Requests().back().body; }
    int Errors(std::string_view text = {}) const { return log.Count(Log::Level::ERROR, text); }

    TestDevice device;
    LogCapture log;
    HttpServer server;
    CampaignService service{server, device.now};
    // Declared last and so destroyed first, while the server, the log and the device that it uses
    // still exist.
    std::optional<App> app;
};
