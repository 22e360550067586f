/*
 * Draws the disc of one stage from the state of HappinessController, whenever it is enabled or
 * given a stage number. It does not listen for changes, so a disc in view keeps its look until
 * UpdateVisuals is called again.
 */
#include "screens/overlays/progression/HappinessLevelMarker.h"

#include <algorithm>
#include <string>

#include "economy/happiness/HappinessController.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"

REGISTER(HappinessLevelMarker)

void HappinessLevelMarker::OnEnable() {
    Component::OnEnable();
    UpdateVisuals();
}

void HappinessLevelMarker::UpdateVisuals(int stageNumber) {
    _stageNumber = stageNumber;
    UpdateVisuals();
}

void HappinessLevelMarker::UpdateVisuals() {
    const Ref<HappinessController> happiness = HappinessController::_pInstance();
    if (!happiness) return;
    const int lastStage = happiness->_pMaxHappinesStage();
    Object().SetActive(_stageNumber <= lastStage);
    if (_stageNumber > lastStage) return;

    _txtLevelNumber->SetText(_stageNumber < lastStage ? NumberText::Of(_stageNumber) : std::string(LEVEL_INFINITE));
    _txtLevelAmount->SetText(NumberText::Of(happiness->GetAmountToReachStage(_stageNumber)));

    // The player's stage is capped, as the last one repeats. With a last stage of 20 and a current
    // one of 23, disc 20 counts as being filled and is reached only when a level-up is ready; 19
    // and below are reached.
    const int beingFilled = std::min(happiness->_pCurrentHappinessStage(), lastStage);
    const bool isReached = _stageNumber == beingFilled ? happiness->_pReadyForLevelUp() : _stageNumber < beingFilled;
    if (_imgBg) _imgBg->SetColour(isReached ? _colourReached : _colourNotReached);
}
