#include <gmock/gmock.h>

#include "persistence/SaveManager.h"
#include "platform/frame/App.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "platform/services/Device.h"
#include "platform/services/PlayerScript.h"
#include "platform/world/Material.h"
#include "platform/world/ModelRenderer.h"
#include "platform/world/WorldView.h"
#include "services/device/DeviceInfoFacade.h"
#include "services/device/FidelityFacade.h"
#include "services/notifications/ProjectLocalPushNotificationFacade.h"
#include "services/notifications/PushNotificationsManager.h"
#include "services/review/InAppReviewFacade.h"
#include "services/review/InAppReviewSystem_Dummy.h"
#include "services/review/ProjectInAppReviewFacade.h"
#include "services/social/FacebookFacade.h"
#include "services/social/Fakebook.h"
#include "tests/support/TestDevice.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using TovixEngine::InAppReview::InAppReviewFacade;

namespace {

void StartService(const char* templateName) {
    SceneObject::Copy(*Resources::Template(templateName)).Get<InstantJob>()->OnStartInitialising();
}

TEST(FidelityTest, TheScoreReachesPictureAndFrameRate) {
    struct Case {
        int processors, memory, graphicsMemory;
        QualityLevel level;
        int frameRate;
    };
    // They score 375, 749, 750, 1000 and 1001; the last is an ordinary desktop.
    // The platform draws no more than 60 pictures a second.
    const Case cases[] = {{3, 1250, 320, QualityLevel::LOW, 30},   {6, 2498, 768, QualityLevel::LOW, 30},
                          {6, 2500, 768, QualityLevel::HIGH, 30},  {8, 3000, 1024, QualityLevel::HIGH, 30},
                          {8, 3010, 1024, QualityLevel::HIGH, 60}, {4, 7800, 1950, QualityLevel::HIGH, 60}};
    for (const Case& device : cases) {
        App app;
        Device::Current() = {
            .processors = device.processors, .memory = device.memory, .graphicsMemory = device.graphicsMemory};
        StartService("fidelity");
        EXPECT_EQ(WorldView::Level(), device.level) << device.memory;
        EXPECT_EQ(App::TargetFrameRate(), device.frameRate) << device.memory;
    }
}

class DeviceServicesTest : public testing::Test {
protected:
    DeviceServicesTest() { Resources::AddFolder(device.folder); }
    void Write(const char* file, std::string_view text) {
        Files::MakeFolder((device.folder / file).parent_path());
        Files::Write(device.folder / file, text);
    }

    TestDevice device;
    LogCapture log;
    App app;
};

TEST_F(DeviceServicesTest, BelievesOnlyAPlausibleDensity) {
    Screen::Set({1200, 1600});
    for (const auto& [density, inches] : {std::pair{0.0f, 5.0f}, {850, 5}, {70, 5}, {250, 8}, {320, 6.25f}}) {
        Device::Current().screenDensity = density;
        DeviceInfoFacade::Initialise();
        EXPECT_FLOAT_EQ(DeviceInfoFacade::_pMobileScreenSizeInches(), inches);
        EXPECT_EQ(DeviceInfoFacade::_pIsTablet(), inches == 8);
    }
    DeviceInfoFacade::_pIsDesktop(true);
    EXPECT_FALSE(DeviceInfoFacade::_pIsTablet());
    EXPECT_THROW(DeviceInfoFacade::_pMobileScreenDpi(), std::logic_error);
}

TEST_F(DeviceServicesTest, AWeakDeviceGetsTheCheaperScene) {
    for (const char* file : {"assets/gloss.json", "assets/matt.json", "assets/other.json"})
        Write(file, R"({"class": "Material"})");
    Write(
        "assets/LowFidelityMaterialLookUp.json",
        R"({"class": "LowFidelityMaterialLookUp", "_rows": [{"_normalMaterial": "gloss", "_loFiMaterial": "matt"}]})");
    Write("scenes/weak.json", R"({"objects": [
        {"name": "Room", "LowFidelityMaterialSwap": {"_specificNormalMaterial": "gloss", "_affectChildren": true},
         "children": [{"name": "A", "ModelRenderer": {"_material": "gloss"}}, {"name": "B", "ModelRenderer": {"_material": "other"}},
                      {"name": "Steam", "DeactivateOnLowFidelity": {}}]}]})");
    Scenes::Load("weak");
    const SceneObject& room = *ObjectRegistry::FindObject("Room");
    EXPECT_EQ(room.Find("A")->Get<ModelRenderer>()->GetMaterial()->Name(), "matt");
    EXPECT_EQ(room.Find("B")->Get<ModelRenderer>()->GetMaterial()->Name(), "other");
    EXPECT_FALSE(room.Find("Steam")->IsActive());
}

TEST_F(DeviceServicesTest, RemindersLastFromAPauseToTheReturn) {
    DateTime::UseClock([this] { return device.now; });
    StartService("notifications");
    app.Frame(0.03);
    app.SetPaused(true);
    PushNotificationsManager::SetResearchCompleteNotification(90.5);
    std::vector<double> delays;
    for (const LocalNotification& reminder : LocalNotifications::Current().All()) {
        delays.push_back((reminder.fireTime - DateTime::Now()).TotalSeconds());
        EXPECT_THAT(reminder.title, AllOf(Not(IsEmpty()), Not(HasSubstr("_"))));
        EXPECT_THAT(reminder.body, Not(IsEmpty()));
    }
    EXPECT_THAT(delays, ElementsAre(24 * 3600, 72 * 3600, 90.5));
    app.SetPaused(false);
    EXPECT_THAT(LocalNotifications::Current().All(), IsEmpty());
}

TEST_F(DeviceServicesTest, EveryReviewRequestIsAnsweredOnce) {
    using Result = InAppReviewFacade::EReviewResult;
    std::vector<Result> results;
    const auto ask = [&] {
        InAppReviewFacade::CheckRequestReview(
            Callback<Result>::Unowned([&](Result result) { results.push_back(result); }));
        for (int frame = 0; frame < 60; ++frame) app.Frame(0.05);
    };
    ask();
    InAppReviewFacade::Initialize();
    for (const auto outcome : {ReviewOutcome::REVIEWED, ReviewOutcome::REQUEST_REFUSED, ReviewOutcome::REVIEW_FAILED}) {
        PlayerScript::Next(outcome);
        ask();
    }
    EXPECT_THAT(results, ElementsAre(Result::ERROR_NOT_INITIALIZED, Result::OK_REVIEW_COMPLETE,
                                     Result::ERROR_REVIEW_SYSTEM, Result::ERROR_REVIEW_SYSTEM));
    EXPECT_FALSE(ProjectInAppReviewFacade::_pHasRatedApp());
    ProjectInAppReviewFacade::RateThisApp();
    EXPECT_TRUE(SaveManager::HasKey("HRA"));
}

TEST_F(DeviceServicesTest, TheTrialReviewPromptCanBePressedAndRemembersANever) {
    using Result = InAppReviewFacade::EReviewResult;
    constexpr float YES = 260, NO = 500, NEVER = 740, END = 500;
    Screen::Set({1000, 1000});
    const auto prompt = std::make_shared<TovixEngine::InAppReview::InAppReviewSystem_Dummy>();
    prompt->Initialize();
    const auto ask = [&](std::initializer_list<float> taps) {
        const auto result = std::make_shared<Result>(Result::NULL_);
        prompt->CheckRequestReview(Callback<Result>::Unowned([result](Result answer) { *result = answer; }));
        for (const float x : taps) {
            for (const auto kind : {DisplayEvent::Kind::POINTER_DOWN, DisplayEvent::Kind::POINTER_UP}) {
                Input::Feed({.kind = kind, .position = {x, 500}});
                app.Frame(0.03);
            }
        }
        return *result;
    };
    EXPECT_EQ(ask({YES, END}), Result::OK_REVIEW_COMPLETE);
    EXPECT_EQ(ask({NO}), Result::OK_REVIEW_DENIED);
    EXPECT_EQ(ask({NEVER}), Result::OK_REVIEW_DENIED);
    EXPECT_EQ(ask({}), Result::OK_REVIEW_DENIED);
    prompt->ResetLastOfferResponse();
    EXPECT_EQ(ask({}), Result::NULL_) << "it waits for the player";
    EXPECT_EQ(ask({}), Result::ERROR_REVIEW_SYSTEM);
}

TEST_F(DeviceServicesTest, ALoginBringsTheUserAndHisFriends) {
    Write("texts/people.json",
          R"({"users": [{"id": "1", "name": "Ada", "pic": ""}, {"id": "2", "name": "Bo", "pic": ""},
        {"id": "3", "name": "No picture"}], "friends": [{"userA": "2", "userB": "1"}, {"userA": "1", "userB": "3"}]})");
    Write("scenes/people.json",
          R"({"objects": [{"name": "Network", "Fakebook": {"_initDataSrc": "people", "_username": "ADA"}}]})");
    Scenes::Load("people");
    FacebookFacade::InitFacade(ObjectRegistry::Find<Fakebook>());
    int answers = 0;
    FacebookFacade::Login(Callback<>::Unowned([&] { ++answers; }), true, true);
    FacebookFacade::Logout();
    EXPECT_EQ(answers, 1);
    EXPECT_EQ(FacebookFacade::_pUserName(), "Ada");
    EXPECT_EQ(FacebookFacade::_pFriendsListCsv(), "2");
    FacebookFacade::RefreshFriends({});
    EXPECT_FALSE(FacebookFacade::_pIsFriendsListValid());
}

TEST_F(DeviceServicesTest, WhatTheSocialNetworkCannotDoIsStillAnswered) {
    std::vector<bool> answers;
    FacebookFacade::ManualInitialize({});
    app.RunFor(0.1);
    const auto note = Callback<bool>::Unowned([&](bool isDone) { answers.push_back(isDone); });
    FacebookFacade::Share("", "", "", "", "", note);
    FacebookFacade::Invite("", "", note);
    FacebookFacade::Login(Callback<>::Unowned([&] { note(FacebookFacade::_pIsLoggedIn()); }), true, true);
    for (int frame = 0; frame < 60; ++frame) app.Frame(0.05);
    EXPECT_THAT(answers, ElementsAre(false, false, false));
    EXPECT_EQ(log.Count(Log::Level::WARNING, "Login failed"), 1);
}

}  // namespace
