/*
 * Ties the loaded blueprints to their list, without which none of them finds its parent.
 */
#include "actors/blueprints/BlueprintManager.h"

#include "platform/object/Registration.h"

namespace DataBlueprints {

REGISTER(BlueprintManager)

void BlueprintManager::OnLoaded() {
    TovixScriptableSingleton::OnLoaded();
    _blueprintList.OnBlueprintManagerInitialise();
}

}  // namespace DataBlueprints
