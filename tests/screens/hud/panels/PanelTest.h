/*
 * Puts a test into a café that has already been entered and gives it shortcuts to balances, areas
 * and touches. Touches come in two kinds: TapInCafe aims at a point in the world and waits for the
 * result, while Fingers feeds raw pointer events and runs a single frame, for cases where the
 * exact timing matters. Press, Release and TapTogether are built on Fingers.
 */
#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>

#include "cafe/areas/CafeAreaUpgrade.h"
#include "economy/currency/CurrencyController.h"
#include "flow/camera/CameraController.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/ui/UiRect.h"
#include "platform/world/Camera.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "tests/support/OpenCafeTest.h"

/// A café that is played by touches. Its lessons are over, and nobody has paid yet.
class PanelTest : public OpenCafeTest {
protected:
    using ETrack = GameDefines::EAreaUpgradeType;

    // Sixty frames make a second, so RunFrames(30) lasts half a second.
    static constexpr double FRAME = 1 / 60.0;
    static inline const std::string SHEET = "ScreenOverlayAreas/Safe/Slide/Root/Column/";
    static inline const std::string PAGES = SHEET + "Pages/";
    static inline const std::string CLOSE = SHEET + "Close";

    PanelTest() {
        game->GoToCafe();
        CafeSetUp::SilenceGoals();
    }

    static double Money() { return CurrencyController::_pInstance()->_pMoney(); }
    static double Gold() { return CurrencyController::_pInstance()->_pGold(); }
    // Overwrites the balance, whereas AddGold adds to it. Tests on gold therefore compare with an
    // earlier reading.
    static void SetMoney(double money) { CurrencyController::_pInstance()->_pMoney(money); }
    static void AddGold(double gold) {
        CurrencyController::_pInstance()->AddGold(gold, GameDefines::EAddCurrencyReason::REWARD);
    }
    // The name must belong to an area in the scene, because the result is dereferenced at once.
    static CafeAreaBase& Area(std::string_view name) { return *Find(name).Get<CafeAreaBase>(); }
    static int LevelOf(const CafeAreaBase& area, ETrack track) { return area.GetAreaUpgrade(track)->_pLevel(); }
    static bool IsOpen() { return IsScreenShowing<ScreenOverlayAreas>(); }
    static bool IsSeen(const std::string& path) { return GameRun::Find(path).Object().IsActiveInScene(); }

    /// Brings the point into the middle of the screen, and taps it.
    void TapInCafe(Vec3 point) {
        CameraController::_pInstance()->AutoMoveCamera(point);
        // The camera needs this time to arrive. The screen position is worked out only afterwards,
        // since it would be wrong for a camera still on its way.
        game->app.RunFor(1.1);
        game->TapAt(Camera::Main()->ToScreen(point));
        game->app.RunFor(0.6);
    }
    void Open(const CafeAreaBase& area) { TapInCafe(area._pTapPosition()); }

    /// One finger on each element, all in one frame.
    void Fingers(DisplayEvent::Kind kind, std::initializer_list<std::string> paths) {
        // Fingers are numbered from 1 in the order of the list, so naming one path twice puts two
        // fingers on the same element. A later call with the same list lifts the same fingers.
        int finger = 0;
        for (const std::string& path : paths) {
            const Rect place = GameRun::Find(path).ScreenRect();
            // Screen rectangles count y from the bottom and pointer events count it from the top.
            // On a screen 1000 high, a rectangle at y 100 with height 50 has its middle at 1000 -
            // 100 - 25 = 875.
            const Vec2 middle(place.x + place.width / 2, Screen::Size().y - place.y - place.height / 2);
            Input::Feed({.kind = kind, .pointer = ++finger, .position = middle});
        }
        game->app.Frame(FRAME);
    }
    void Press(const std::string& path) { Fingers(DisplayEvent::Kind::POINTER_DOWN, {path}); }
    void Release(const std::string& path) { Fingers(DisplayEvent::Kind::POINTER_UP, {path}); }
    /// Without any time after it.
    void TapTogether(std::initializer_list<std::string> paths) {
        // Takes two frames in all, one for the touch and one for the release.
        Fingers(DisplayEvent::Kind::POINTER_DOWN, paths);
        Fingers(DisplayEvent::Kind::POINTER_UP, paths);
    }
    void RunFrames(int frames) {
        for (int i = 0; i < frames; ++i) game->app.Frame(FRAME);
    }
};
