#pragma once

#include <string_view>

#include "cafe/bubbles/FloatingElement.h"
#include "core/pools/ePooledObjects.h"
#include "gamedata/GameDefines.h"
#include "platform/object/Callback.h"

class Canvas;
class RichText;
class Sequence;

/// An amount of cash that rises from a table, or one icon of a burst on its way to the top bar. It goes back to its
/// pool by itself. One that is cut short, as when the café is left, calls nobody.
class PaymentUI final : public FloatingElement {
public:
    bool _pIsMoney() const { return _poolToReturnTo == ePooledObjects::PAYMENT; }

    // Both begin where the element stands. What comes from a page flies above all pages, the rest below them.

    void Initialise(double amount, Callback<> onComplete = {});
    void InitialiseExplosion(Vec3 destination, ePooledObjects poolToReturnTo, Callback<> onReachedDestination,
                             float scale, bool isFromCafe = false);

    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDisable() override;

private:
    static constexpr std::string_view DEFAULT_LAYER_NAME = "PaymentUI", TOP_LAYER_NAME = "Top",
                                      TOP_BAR_LAYER_NAME = "TopMain";
    static constexpr int DEFAULT_SORTING_ORDER = 0, TOP_SORTING_ORDER = 10;

    void SetCanvas(bool isExplosion);
    void PassUnderPages();
    void ShowPicture(bool isBurst);
    void AppendFlight(Sequence& sequence, Vec3 destination);
    void AppendVanishing(Sequence& sequence, Callback<> onGone);
    void ReturnToPool();
    void OnExitCafe(GameDefines::ECafe cafe);

    ePooledObjects _poolToReturnTo = ePooledObjects::PAYMENT;
    /// An amount flies on to the money counter after it has risen.
    bool _moveToUI = false;
    Ref<RichText> _amountText;
    Ref<Canvas> _canvas;
    /// Money has two pictures: a small note before an amount, and a large one for bursts.
    Ref<SceneObject> _labelObj, _burstObj;
    bool _isFromCafe = false;
    Tween _sequence;

    FIELDS(FloatingElement, _poolToReturnTo, _moveToUI, _amountText, _canvas, _labelObj, _burstObj)
};
