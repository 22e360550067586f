#include "cafe/bubbles/Dialogue.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "cafe/CafeController.h"
#include "core/pools/ObjectPoolProject.h"
#include "platform/base/Random.h"
#include "platform/frame/Sequence.h"
#include "platform/input/Screen.h"
#include "platform/object/Registration.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiCamera.h"
#include "platform/ui/UiRect.h"

REGISTER(Dialogue)

namespace {

constexpr float LEAST_RISE = 0.05f, MOST_RISE = 0.2f;
constexpr float LEAST_RISE_SECONDS = 1, MOST_RISE_SECONDS = 1.2f;
constexpr float LINE_FADE_SECONDS = 1;
/// In canvas units.
constexpr float LINE_MARGIN = 16;
/// More would hide the café.
constexpr int MOST_LINES_AT_ONCE = 3;
/// A line that has faded further may be covered.
constexpr float FAINTEST_READABLE_ALPHA = 0.3f;
/// Lines rise at different speeds, so a new one needs half its height of room above and below.
constexpr float HEIGHTS_FOR_A_NEW_LINE = 1.5f;

bool AreTooClose(Rect a, Rect b, float heights) {
    return a.x < b.x + b.width && b.x < a.x + a.width && std::abs(a.y - b.y) < a.height * heights;
}

bool IsInSight(Rect place) {
    const Vec2 screen = Screen::Size();
    return place.x + place.width > 0 && place.x < screen.x && place.y + place.height > 0 && place.y < screen.y;
}

/// Moves a line sideways until all of it can be read. That of a speaker who is out of sight stays out there.
void KeepLineOnScreen(UiRect& line) {
    const float width = Screen::Size().x;
    const Vec2 speaker = UiCamera::ToPixels(line.Position());
    if (speaker.x < 0 || speaker.x > width) return;

    const Rect place = line.ScreenRect();
    const float margin = LINE_MARGIN * UiCamera::PixelsPerUnit();
    const float left = std::max(margin, std::min(place.x, width - margin - place.width));
    line.SetPosition(UiCamera::ToWorld(speaker + Vec2(left - place.x, 0)));
}

}  // namespace

void Dialogue::OnCreate() {
    _rect = Get<UiRect>();
    CafeController::_OnExitCafe->Add<&Dialogue::OnExitCafe>(*this);
}

void Dialogue::Setup(const std::string& text, Vec3 uiPosition) {
    _rect->SetPosition(uiPosition);
    if (_dialogueText) _dialogueText->SetText(text);
    _rect->RebuildLayout();
    KeepLineOnScreen(*_rect);
    if (_canvasGroup) _canvasGroup->SetAlpha(1);
    if (!_rectTransform) return;

    const float rise = Random::Range(LEAST_RISE, MOST_RISE);
    Sequence sequence;
    sequence.Append(Rise(rise, Random::Range(LEAST_RISE_SECONDS, MOST_RISE_SECONDS)));
    if (_canvasGroup) {
        sequence.Append(Tween::To<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>(*_canvasGroup, 0, LINE_FADE_SECONDS))
            .OnComplete(Callback<>::To<&Dialogue::ReturnToPool>(*this));
    }
    _sequence = sequence;
    if (!HasRoom(HEIGHTS_FOR_A_NEW_LINE)) _sequence.Finish();
}

/// From further away, speakers stand closer together. By now the other lines have moved along, too.
void Dialogue::OnUpdate() {
    FloatingElement::OnUpdate();
    if (std::exchange(_hasMovedAlong, false) && !HasRoom(1)) _sequence.Finish();
}

bool Dialogue::HasRoom(float heights) const {
    const Rect place = _rect->ScreenRect();
    int linesInSight = 0;
    for (const Ref<Dialogue>& other : Object().Parent()->GetAllBelow<Dialogue>()) {
        if (other.Get() == this || !other->IsReadable()) continue;
        if (AreTooClose(place, other->_rect->ScreenRect(), heights) || ++linesInSight == MOST_LINES_AT_ONCE)
            return false;
    }
    return true;
}

bool Dialogue::IsReadable() const {
    return (!_canvasGroup || _canvasGroup->Alpha() >= FAINTEST_READABLE_ALPHA) && IsInSight(_rect->ScreenRect());
}

void Dialogue::ReturnToPool() { ObjectPoolProject::ReturnObjectToPool(ePooledObjects::DIALOGUE, Object()); }

void Dialogue::OnExitCafe(GameDefines::ECafe) {
    _sequence.FinishSilently();
    ReturnToPool();
}
