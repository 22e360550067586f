#pragma once

#include <gtest/gtest.h>

#include <optional>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/io/DateTime.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/SceneObject.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "tests/support/TestDevice.h"

/// Runs of the app on one device, with a pause manager and only what the test adds. The wall clock stands still unless
/// the test moves it.
class BareRun : public testing::Test {
protected:
    BareRun() { Restart(); }

    /// Quits, and starts again after so long.
    void Restart(double secondsAway = 0) {
        app.reset();
        Pass(secondsAway);
        app.emplace();
        DateTime::UseClock([this] { return device.now; });
        Add<OnApplicationPauseManager>();
    }
    /// Starts again from the files as they are now, as if the process had been killed.
    void Crash(double secondsAway = 0) {
        const Files::Path kept = device.folder.string() + "-kept";
        std::filesystem::copy(device.folder, kept, std::filesystem::copy_options::recursive);
        app.reset();
        std::filesystem::remove_all(device.folder);
        std::filesystem::rename(kept, device.folder);
        Restart(secondsAway);
    }
    void Pass(double seconds) { device.now += TimeSpan::FromSeconds(seconds); }
    /// Frames run, and the wall clock keeps pace with them.
    void Play(int seconds) {
        for (int i = 0; i < seconds; ++i) {
            Pass(1);
            app->RunFor(1, 0.1);
        }
    }
    void StayAway(double seconds) {
        app->SetPaused(true);
        Pass(seconds);
        app->SetPaused(false);
    }
    template <class T>
    static T& Add() {
        return SceneObject::Make(ShortTypeName<T>()).template Add<T>();
    }

    TestDevice device;
    LogCapture log;
    std::optional<App> app;
};
