#include "platform/ui/SafeArea.h"

#include "platform/input/Screen.h"
#include "platform/object/Registration.h"

REGISTER(SafeArea)

void SafeArea::OnEnable() {
    UiPart::OnEnable();
    _screenSeen = 0;
    OnUpdate();
}

void SafeArea::OnUpdate() {
    UiPart::OnUpdate();
    if (_screenSeen == Screen::Version()) return;
    _screenSeen = Screen::Version();
    const Rect safe = Screen::SafeArea();
    const Vec2 low(safe.x, safe.y);
    UiRect& rect = Rectangle();
    rect.SetAnchors(low / Screen::Size(), (low + Vec2(safe.width, safe.height)) / Screen::Size());
    rect.SetOffsets(Vec2(0), Vec2(0));
}
