/*
 * Lists the light settings that are enabled and hands out the light of the last one, or a default
 * WorldLight when the list is empty. Light turns the fields into a WorldLight and keeps it until a
 * field changes or the object's place version differs.
 */
#include "platform/world/LightSettings.h"

#include "platform/base/PerRun.h"
#include "platform/object/Registration.h"

REGISTER(LightSettings)

namespace {
struct State {
    std::vector<Ref<LightSettings>> on;
    WorldLight day;
};
PerRun<State> state;

std::vector<WorldLight::Stop> Stops(const std::vector<LightSettings::Stop>& stops) {
    std::vector<WorldLight::Stop> all;
    for (const LightSettings::Stop& stop : stops) all.push_back({stop.at, stop.colour});
    return all;
}
}  // namespace

const WorldLight& LightSettings::InUse() { return state->on.empty() ? state->day : state->on.back()->Light(); }

void LightSettings::OnEnable() {
    Component::OnEnable();
    state->on.push_back(*this);
}

void LightSettings::OnDisable() {
    // Erased by value, since settings may be switched off in another order than they came on.
    std::erase(state->on, Ref<LightSettings>(*this));
    Component::OnDisable();
}

void LightSettings::SetHaloPlace(Vec2 centre, float radius) {
    // Written to the fields and to the finished light alike, so a moving halo does not rebuild the
    // lists of stops.
    _halo.centre = _light.halo.centre = centre;
    _halo.radius = _light.halo.radius = radius;
}

const WorldLight& LightSettings::Light() {
    const std::uint32_t version = Object().PlaceVersion();
    // The place counts too, because the sun's direction turns with the object.
    if (_isFresh && version == _placeVersion) return _light;
    _light.sunFrom = Object().Rotation() * _sunFrom;
    _light.sun = {_sun, _sunStrength};
    _light.sky = {_sky, _skyStrength};
    _light.ground = {_ground, _groundStrength};
    _light.fog = _fog;
    _light.fogRange = _fogRange;
    _light.shadowCentre = _shadowCentre;
    _light.shadowReach = _shadowReach;
    _light.backdrop = Stops(_backdrop);
    _light.halo = {_halo.centre, _halo.radius, Stops(_halo.stops)};
    _isFresh = true;
    _placeVersion = version;
    return _light;
}
