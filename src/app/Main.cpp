#include <cstdio>
#include <optional>
#include <stdexcept>

#include "app/GameLoop.h"
#include "app/Options.h"
#include "app/SaveNotices.h"
#include "app/Stage.h"
#include "online/ConfigServerAddress.h"
#include "online/TruskBuildInfo.h"
#include "platform/base/Log.h"
#include "platform/base/Random.h"
#include "platform/frame/App.h"
#include "platform/io/Files.h"
#include "platform/io/FolderLock.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "platform/services/AdvertMediation.h"
#include "platform/services/DesktopNotifications.h"
#include "platform/services/PlayerScript.h"
#include "platform/sound/Sounds.h"
#include "promo/CampaignServerAddress.h"

namespace {
constexpr const char* FIRST_SCENE = "start";
/// As in packaging/cafe.desktop.
constexpr const char* PROGRAM = "cafe";

bool LoadFirstScene(const Options& options) {
    // A scene that lies elsewhere has its own templates and assets beside it.
    const Files::Path scene = options.scene;
    if (scene.parent_path().filename() == "scenes") Resources::AddFolder(scene.parent_path().parent_path());
    return Scenes::Load(options.scene.empty() ? FIRST_SCENE : options.scene);
}

/// The save is neither claimed nor read before there is something to show it on.
bool Play(App& app, Options& options, std::optional<FolderLock>& lock) {
    Stage stage(app, options);
    if (!options.isOffscreen && !stage.HasDisplay()) {
        Log::Error("The game can open no window here. To play without one, use --offscreen");
        return false;
    }
    lock.emplace(Files::PersistentFolder());
    const auto refusal = SaveNotices::Refusal(*lock);
    if (refusal) {
        SaveNotices::Refuse(*refusal);
    } else {
        app.On(App::Phase::PUBLISH, [notices = SaveNotices()]() mutable { notices.Update(); });
        if (!options.isOffscreen) {
            Sounds::OpenDevice();
            LocalNotifications::Replace(std::make_shared<DesktopNotifications>(PROGRAM));
        }
        if (!LoadFirstScene(options)) return false;
    }
    const bool hasRecord = GameLoop(app, stage, options).Run();
    const bool hasShot = options.shot.empty() || stage.Shoot(options.shot);
    return hasRecord && hasShot && !refusal;
}

int RunGame(Options options) {
    GameLoop::CatchSignals();
    if (!options.saveFolder.empty()) Files::SetPersistentFolder(options.saveFolder);
    std::optional<FolderLock> lock;  // outlives the app, which still saves when it ends
    App app;
    Log::PrintFrom(Log::Level::ERROR);
    *ConfigServerAddress::root = options.server;
    *CampaignServerAddress::host = options.campaigns;
    if (options.seed) Random::Seed(*options.seed);
    for (const std::string& outcome : options.outcomes) PlayerScript::Next(outcome);
    if (options.hasInterstitials) AdvertMediation::LetStandInHaveInterstitials();
    const bool hasPlayed = Play(app, options, lock);
    const bool hasSaved = app.Shutdown();
    lock.reset();  // the player may start again at once, even while a sound device that hangs keeps this process
    return hasPlayed && hasSaved ? 0 : 1;
}
}  // namespace

int main(int count, char** arguments) {
    try {
        const Options options = Options::Read({arguments + 1, arguments + count});
        if (options.wantsHelp) {
            std::fputs(Options::Help(), stdout);
            return 0;
        }
        if (options.wantsVersion) {
            Log::PrintFrom(Log::Level::ERROR);
            std::printf("cafe %s\n", TruskBuildInfo::_pBundleVersion().c_str());
            return 0;
        }
        return RunGame(options);
    } catch (const std::invalid_argument& mistake) {
        std::fprintf(stderr, "%s\n", mistake.what());
        return 2;
    }
}
