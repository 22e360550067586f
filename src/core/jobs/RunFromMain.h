#pragma once

#include "platform/base/PerRun.h"
#include "platform/object/Component.h"

namespace TovixEngine {

/// Stands in the main scene and so tells whether the app was started there.
class RunFromMain final : public Component {
public:
    /// Logs a warning when it was not.
    static bool _pDidRunFromMain();

    void OnCreate() override;

private:
    static inline PerRun<bool> _didRunFromMain;

    FIELDS(Component)
};

}  // namespace TovixEngine
