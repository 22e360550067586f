/*
 * Looks for the back key at every update and raises a shared event for it, with a flag that starts
 * as false. Requests to block are collected by source, and their outcome is kept in
 * _isBackButtonDisabled, which is checked before the key.
 */
#include "ui/screens/BackButtonHandler.h"

#include "platform/base/Log.h"
#include "platform/input/Input.h"
#include "platform/object/Registration.h"
#include "platform/ui/TextField.h"

REGISTER(BackButtonHandler)

void BackButtonHandler::BlockBackButton(bool wantBlocked, const Identity& source) {
    Log::Info("[ScreenFacade] BlockBackButton: " + std::string(wantBlocked ? "True" : "False"), Name());
    _backButtonDisableRequests.RequestState(wantBlocked, source, BooleanStateRequests::DEFAULT_PRIORITY, true);
}

void BackButtonHandler::HandleDeviceBackButton() {
    if (_isBackButtonDisabled || !Input::HasBackGoneDown() || TextField::HasKeyboard()) return;
    bool isHandled = false;
    _pOnDeviceBackButtonPressed->Raise(isHandled);
}
