#include "ui/sound/MakeAudioListenerFollowThis.h"

#include "platform/object/Registration.h"
#include "ui/sound/SoundFacade.h"

REGISTER(MakeAudioListenerFollowThis)

void MakeAudioListenerFollowThis::OnCreate() {
    Component::OnCreate();
    SoundFacade::MakeAudioListenerTrackTransform(Object());
}
