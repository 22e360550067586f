#pragma once

#include "platform/object/Component.h"
#include "platform/world/FigureRenderer.h"

/// Keeps its object at a joint of the figure above it: a tray before the chest, a coin in the hand.
class JointFollower final : public Component {
public:
    /// After whatever poses the figure.
    static constexpr int LATE_ORDER = 10;

    /// Instead of the figure above it.
    void SetFigure(Ref<FigureRenderer> figure) { _figure = figure; }

protected:
    void OnEnable() override;
    void OnLateUpdate() override;

private:
    void Follow();

    Ref<FigureRenderer> _figure;
    std::string _joint = "armR";
    /// From the joint, in its space.
    Vec3 _at{0, -0.35f, 0};
    Vec3 _turn{0};
    /// Turned as the whole figure is, whatever the joint does.
    bool _isUpright = false;

    FIELDS(Component, _figure, _joint, _at, _turn, _isUpright)
};
