#pragma once

#include <string>

#include "core/startup/InitialisationObject.h"

/// Start-up waits for the page's parameters where there is a page; here it goes on at once.
class WebGLBootParams final : public InitialisationObject {
public:
    void OnCreate() override;

protected:
    void startInitialising() override { _currentState = InitialisationState::FINISHED; }

private:
    /// Stands in for the page's in a scene editor.
    std::string _editorBootParams = "lang=EN";

    FIELDS(InitialisationObject, _editorBootParams)
};
