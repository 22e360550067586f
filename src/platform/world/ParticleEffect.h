#pragma once

#include <vector>

#include "platform/frame/Routine.h"
#include "platform/object/Component.h"
#include "platform/object/SceneEvent.h"
#include "platform/world/ParticleData.h"

/// Steam, sparks, confetti: plays a ParticleData at its object's place, on scaled time.
///
/// Where each particle is follows from the time alone, so nothing is reckoned until a picture is drawn.
class ParticleEffect final : public Component {
public:
    /// With the effects on all objects below. One that does not loop can be started again while it plays: the earlier
    /// particles fly on. Nothing happens while the object is switched off.
    void Play();
    /// No more particles are made; those in the air finish their way.
    void Stop();
    /// From the call of Play until the last particle has gone, whether it is drawn or not.
    bool IsPlaying() const;

    /// The last particle has gone, also after Stop; not when the object is switched off.
    SceneEvent<> _onStopped;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class UiParticles;
    friend class WorldView;
    /// One play, on the game's clock.
    struct Run {
        double start = 0, stop = 0;
    };

    void Start();
    Routine WaitForEnd();
    bool IsOver(const Run& run) const;
    /// Adds what is in the air, as seen by a camera that turns the world so, when the effect stands there.
    void Collect(const Mat4& at, Quat toCamera, std::vector<ParticleQuad>& quads) const;

    Ref<ParticleData> _effect;
    /// As soon as the object is switched on.
    bool _playsAtOnce = true;
    /// Seconds from Play to the first particle.
    float _delay = 0;
    /// For emitters that take their colour from here.
    std::vector<Colour> _colours;

    std::vector<Run> _runs;
    /// A canvas shows it, not the world.
    bool _isOnCanvas = false;

    FIELDS(Component, _effect, _playsAtOnce, _delay, _colours, _onStopped)
    HANDLERS(Play, Stop)
};
