#pragma once

#include "platform/object/Component.h"
#include "ui/widgets/ScrollingPooledListBase.h"

/// Fills the pooled list on its object with rows that tell their number.
class NumberedRows final : public Component, public TovixEngine::ScrollingPooledListBase::IOwner {
public:
    int _pElementCount() const override { return _count; }
    void InitialiseElementUI(SceneObject& element, int index) override;
    void UninitialiseElementUI(SceneObject& element, int index) override;

    /// 0 shows the first row, 1 the last.
    void JumpTo(float share);

private:
    int _count = 0;

    FIELDS(Component, _count)
    HANDLERS(JumpTo)
};
