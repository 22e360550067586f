/*
 * Twirls the table and its cloth together: both start at time 0, and a twirl still running is
 * stopped first.
 */
#include "cafe/tables/TableDecorLevel.h"

#include "platform/frame/Sequence.h"
#include "platform/object/Registration.h"

REGISTER(TableDecorLevel)

void TableDecorLevel::PlayVisualUpgradeAnimation() {
    _visualUpgradeSequence.Kill();
    Sequence sequence;
    for (const Ref<SceneObject>& part : {_tableObj, _tableCloth}) {
        if (part) sequence.Insert(0, Tween::PunchRotation(*part, PUNCH_DEGREES, PUNCH_SECONDS));
    }
    _visualUpgradeSequence = sequence;
}
