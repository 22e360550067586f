#pragma once

#include "platform/object/Component.h"

class HappinessController;
class Image;
class RichText;
class UiRect;

/// The stretch of the road that leads down to one stage. While that stage is being filled, an arrow travels along it.
class HappinessProgressTracker final : public Component {
public:
    void _pHeightBar(float height);
    /// Reads the sizes, once.
    void Initialize();
    void UpdateVisuals();
    void UpdateVisuals(int stageNumber);

    void OnCreate() override;
    void OnEnable() override;

private:
    void OnRewardClaimed(int stageNumber);
    void ShowProgress(const HappinessController& happiness);

    /// From 1.
    int _stageNumber = 0;
    Ref<Image> _imgFill;
    Ref<RichText> _txtAmount;
    Ref<UiRect> _rectTransArrow;

    bool _hasInit = false;
    Ref<UiRect> _rectTransUs;
    float _heightBar = 0;
    float _posArrowInitialX = 0;

    FIELDS(Component, _stageNumber, _imgFill, _txtAmount, _rectTransArrow)
};
