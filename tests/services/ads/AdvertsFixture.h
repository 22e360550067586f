#pragma once

#include <gmock/gmock.h>

#include <string_view>
#include <vector>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/object/SceneObject.h"
#include "platform/scene/Resources.h"
#include "services/ads/AdFacade.h"
#include "tests/support/TestDevice.h"

/// The game's advert services over the platform's stand-ins, without the rest of the game. The calendar stands still.
class AdvertsFixture : public testing::Test {
protected:
    using AdFacade = TovixEngine::Ads::AdFacade;

    /// Long enough for an advert, its reports and the next one to load.
    static constexpr double VISIT_SECONDS = 6;

    AdvertsFixture() {
        DateTime::UseClock([this] { return device.now; });
        Resources::AddFolder("tests/services/ads/data");
        Make("internet-time");
    }

    static SceneObject& Make(std::string_view name) { return SceneObject::Copy(*Resources::Template(name), nullptr); }
    void StartAdverts(std::string_view name = "adverts") {
        adverts = Make(name).Get<AdFacade>();
        adverts->OnStartInitialising();
        app.RunFor(2);
    }
    Callback<bool> NoteAnswer() {
        return Callback<bool>::Unowned([this](bool isRewarded) { answers.push_back(isRewarded); });
    }
    static Callback<> Count(int& count) {
        return Callback<>::Unowned([&count] { ++count; });
    }

    TestDevice device;
    LogCapture log;
    App app;
    Ref<AdFacade> adverts;
    std::vector<bool> answers;
};
