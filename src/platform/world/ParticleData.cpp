/*
 * Derives the effect's time spans from the upper bound of each emitter's life.
 */
#include "platform/world/ParticleData.h"

#include "platform/object/Registration.h"

REGISTER(ParticleData)

float ParticleData::LongestLife() const {
    float longest = 0;
    for (const Emitter& emitter : _emitters) longest = std::max(longest, emitter.life.y);
    return longest;
}

float ParticleData::WholeLength() const {
    float end = 0;
    for (const Emitter& emitter : _emitters) {
        // With length 1, start 0.2 and lives up to 0.7, an emitter with a rate ends at 1.7 s, one
        // without at 0.9 s.
        const float lastBirth = emitter.rate > 0 ? std::max(Length(), emitter.start) : emitter.start;
        end = std::max(end, lastBirth + emitter.life.y);
    }
    return end;
}
