#pragma once

namespace render {

// The programs of the world renderer, without their first line.
namespace WorldShaders {
extern const char* const BODY_VERTEX;
extern const char* const BODY_FRAGMENT;
extern const char* const DEPTH_VERTEX;
extern const char* const DEPTH_FRAGMENT;
extern const char* const SHADE_VERTEX;
extern const char* const SHADE_FRAGMENT;
extern const char* const SPRITE_VERTEX;
extern const char* const SPRITE_FRAGMENT;
extern const char* const BACKDROP_VERTEX;
extern const char* const BACKDROP_FRAGMENT;
extern const char* const SMOOTH_VERTEX;
extern const char* const SMOOTH_FRAGMENT;
}  // namespace WorldShaders

}  // namespace render
