#pragma once

#include "core/jobs/BooleanStateRequests.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

/// Tells that the device's back key was pressed, unless somebody has it disabled or it only leaves a text field.
class BackButtonHandler final : public Component {
public:
    /// Listeners share the flag: who deals with the key sets it, and the later ones leave it alone.
    static inline PerRun<Event<bool&>> _pOnDeviceBackButtonPressed;

    void BlockBackButton(bool wantBlocked, const Identity& source);
    void HandleDeviceBackButton();

    void OnUpdate() override {
        Component::OnUpdate();
        HandleDeviceBackButton();
    }

private:
    bool _isBackButtonDisabled = false;
    BooleanStateRequests _backButtonDisableRequests{[this](bool state) { _isBackButtonDisabled = state; },
                                                    [this] { return _isBackButtonDisabled; }, false,
                                                    BooleanStateRequests::ERequestField::SOURCE};

    FIELDS(Component)
};
