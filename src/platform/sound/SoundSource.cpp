/*
 * Plays only while active and enabled, starting from the object's present place.
 */
#include "platform/sound/SoundSource.h"

#include "platform/object/Registration.h"

REGISTER(SoundSource)

void SoundSource::Play() {
    if (!IsActiveAndEnabled()) return;
    _source.position = Position();
    _source.Play();
}
