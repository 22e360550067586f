#pragma once

#include "platform/base/Maths.h"
#include "platform/object/Component.h"
#include "platform/ui/Sprite.h"

class CanvasGroup;
class Image;
class RichText;
class Tile;
class UiRect;

/// The name and price of the next table, over one free place. All places cost the same, so one sign is enough.
///
/// The sign keeps inside this object's rectangle, which is clear of the HUD. It shrinks with the café when the
/// player zooms out, so that it never covers the neighbouring tables.
class TablePriceSign final : public Component {
public:
    /// None while the sign is away.
    Ref<Tile> _pPlace() const { return _place; }
    void OnPressed();

    void OnCreate() override;
    void OnLateUpdate() override;

    /// After the camera has moved.
    static constexpr int LATE_ORDER = 100;

private:
    static bool IsCafeInFreeView();
    void ChoosePlace();
    /// False when there is no room for it there.
    bool MoveOver(const Tile& place);
    void ShowOffer();
    void ForgetOffer() { _shownNumber = 0; }

    Ref<UiRect> _sign;
    Ref<CanvasGroup> _group;
    Ref<Image> _face, _tail;
    Ref<RichText> _nameText, _priceText;
    Sprite _affordableTail, _tooDearTail;

    Ref<Tile> _place;
    int _shownNumber = 0;
    double _shownPrice = 0;

    FIELDS(Component, _sign, _group, _face, _tail, _nameText, _priceText, _affordableTail, _tooDearTail)
    HANDLERS(OnPressed)
};
