/*
 * Turns screen colours into linear light, channel by channel, before strength scales it.
 */
#include "platform/render/WorldLight.h"

Vec3 ToLinear(Colour colour) { return {ToLinear(colour.r), ToLinear(colour.g), ToLinear(colour.b)}; }

Vec3 WorldLight::Lamp::Linear() const { return ToLinear(colour) * strength; }
