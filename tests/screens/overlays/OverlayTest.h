#pragma once

#include <string>
#include <string_view>

#include "economy/currency/CurrencyController.h"
#include "flow/camera/CameraController.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/services/PlayerScript.h"
#include "platform/ui/UiRect.h"
#include "screens/ScreenQueries.h"
#include "tests/support/OpenCafeTest.h"

/// The open café, after its splash, with one part of one overlay to look at.
class OverlayTest : public OpenCafeTest {
protected:
    /// Paths are then given from this object of the interface.
    explicit OverlayTest(std::string root) : _root(std::move(root)) { game->GoToCafe(); }

    std::string Path(std::string_view path) const { return _root + "/" + std::string(path); }
    bool IsSeen(std::string_view path) const { return GameRun::Find(Path(path)).Object().IsActiveInScene(); }
    std::string Text(std::string_view path) const { return GameRun::TextAt(Path(path)); }
    void Tap(std::string_view path) { game->Tap(Path(path)); }
    void Wait(double seconds) { game->app.RunFor(seconds); }

    /// Without the time for anything to settle.
    void TapQuickly(const UiRect& element) { game->TapAt(MiddleOf(element)); }
    void TapTwice(std::string_view path) {
        const Vec2 point = MiddleOf(GameRun::Find(Path(path)));
        game->TapAt(point);
        game->TapAt(point);
        Wait(1);
    }
    /// Two fingers come down, and are lifted within one frame.
    void TapTogether(std::string_view first, std::string_view second) {
        for (const auto kind : {DisplayEvent::Kind::POINTER_DOWN, DisplayEvent::Kind::POINTER_UP}) {
            int finger = 0;
            for (const std::string_view path : {first, second}) {
                const Vec2 point = MiddleOf(GameRun::Find(Path(path)));
                Input::Feed({.kind = kind, .pointer = ++finger, .position = {point.x, Screen::Size().y - point.y}});
            }
            Wait(0.03);
        }
    }
    /// Until all that the network has to say has come.
    void WatchAdvert(std::string_view path, AdvertOutcome outcome) {
        PlayerScript::Next(outcome);
        TapTwice(path);
        Wait(5);
    }

    static CurrencyController& Purse() { return *CurrencyController::_pInstance(); }
    static void SetGold(double gold) {
        Purse().AddGold(gold - Purse()._pGold(), GameDefines::EAddCurrencyReason::FREE_GOLD, false);
    }

private:
    static Vec2 MiddleOf(const UiRect& element) {
        const Rect place = element.ScreenRect();
        return {place.x + place.width / 2, place.y + place.height / 2};
    }

    std::string _root;
};
