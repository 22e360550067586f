#pragma once

#include <string>

#include "core/startup/InitialisationObject.h"

class ScreenBase;

/// The start-up job that shows the first screen of a scene.
class ScreenFlowInit final : public InitialisationObject {
protected:
    void startInitialising() override;

private:
    std::string _screenName;
    bool _doClearHistory = false;

    FIELDS(InitialisationObject, _screenName, _doClearHistory)
};
