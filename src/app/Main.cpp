#include <chrono>
#include <cmath>
#include <cstdio>
#include <stdexcept>
#include <thread>

#include "app/Options.h"
#include "app/Stage.h"
#include "platform/base/Log.h"
#include "platform/base/Random.h"
#include "platform/frame/App.h"
#include "platform/io/Files.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "platform/services/PlayerScript.h"
#include "platform/sound/Sounds.h"

namespace {
constexpr const char* FIRST_SCENE = "start";
constexpr double LONGEST_STEP = 1 / 20.0, DRIVEN_STEP = 1 / 30.0;

double Now() {
    using namespace std::chrono;
    return duration<double>(steady_clock::now().time_since_epoch()).count();
}

/// Real time, perhaps faster; or one frame after the other.
void Play(App& app, Stage& stage, Options& options) {
    const double end = options.seconds.value_or(INFINITY);
    TouchScript record;
    double time = 0, last = Now();
    while (!app.HasQuit() && time < end) {
        stage.TakeEvents(record, time);
        const double now = Now(), passed = now - std::exchange(last, now);
        if (app.IsInBackground()) {
            app.Frame(passed);  // real time goes on
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            continue;
        }
        // Sped up, several frames of the game make one picture: none of them may be long.
        const double length = options.speed > 0 ? passed * options.speed : DRIVEN_STEP;
        const int steps = std::max(1, static_cast<int>(std::ceil(std::min(length, 5.0) / LONGEST_STEP)));
        for (int i = 1; i <= steps && !app.HasQuit(); ++i) {
            options.touches.Play(time);
            stage.SetDrawing(i == steps && !(options.isOffscreen && options.speed == 0));
            app.Frame(length / steps);
            time += length / steps;
        }
        stage.Present(options.speed > 0 && !App::IsFrameRateUncapped());
        if (options.isOffscreen && options.speed > 0) std::this_thread::sleep_for(std::chrono::milliseconds(4));
    }
    if (!options.record.empty() && !Files::Write(options.record, record.Text())) {
        Log::Error("The touches cannot be written", options.record);
    }
}

int Run(Options options) {
    if (!options.saveFolder.empty()) Files::SetPersistentFolder(options.saveFolder);
    App app;
    Log::PrintFrom(Log::Level::ERROR);
    if (options.seed) Random::Seed(*options.seed);
    for (const std::string& outcome : options.outcomes) PlayerScript::Next(outcome);
    Stage stage(app, options);
    if (!options.isOffscreen) Sounds::OpenDevice();
    // A scene that lies elsewhere has its own templates and assets beside it.
    const Files::Path scene = options.scene;
    if (scene.parent_path().filename() == "scenes") Resources::AddFolder(scene.parent_path().parent_path());
    if (!Scenes::Load(options.scene.empty() ? FIRST_SCENE : options.scene)) return 1;
    Play(app, stage, options);
    return options.shot.empty() || stage.Shoot(options.shot) ? 0 : 1;
}
}  // namespace

int main(int count, char** arguments) {
    try {
        const Options options = Options::Read({arguments + 1, arguments + count});
        if (options.wantsHelp) {
            std::fputs(Options::Help(), stdout);
            return 0;
        }
        return Run(options);
    } catch (const std::invalid_argument& mistake) {
        std::fprintf(stderr, "%s\n", mistake.what());
        return 2;
    }
}
