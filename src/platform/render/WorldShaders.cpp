#include "platform/render/WorldShaders.h"

namespace WorldShaders {
const char* const BODY_VERTEX = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec4 aNormal;
layout(location = 2) in vec4 aColour;       // square roots of linear parts; alpha says what dyes it
layout(location = 3) in vec4 aRow0;         // the object's matrix
layout(location = 4) in vec4 aRow1;
layout(location = 5) in vec4 aRow2;
layout(location = 6) in vec4 aTint;
layout(location = 7) in vec4 aEffects;      // glimmer, whiteness
layout(location = 8) in vec4 aDye0;
layout(location = 9) in vec4 aDye1;
uniform mat4 uView, uProjection, uSunMatrix;
uniform vec3 uSunDirection;                 // towards the sun
out vec3 vNormal, vSunPosition, vView;
out vec4 vColour;
out vec3 vEffects;                          // place along the band of light, glimmer, whiteness
void main() {
    vec4 position = vec4(aPosition, 1.0);
    vec3 world = vec3(dot(aRow0, position), dot(aRow1, position), dot(aRow2, position));
    vNormal = normalize(vec3(dot(aRow0.xyz, aNormal.xyz), dot(aRow1.xyz, aNormal.xyz), dot(aRow2.xyz, aNormal.xyz)));
    vec3 colour = aColour.rgb * aColour.rgb;
    if (aColour.a > 0.2) {
        vec3 dye = aColour.a < 0.5 ? aDye0.rgb : aDye1.rgb;
        colour *= dye * dye;
    }
    vColour = vec4(colour * aTint.rgb, aTint.a);
    vEffects = vec3(world.x + world.y * 0.7 + world.z * 0.3, aEffects.xy);
    vec4 view = uView * vec4(world, 1.0);
    vView = view.xyz;
    float side = 1.0 - max(dot(vNormal, uSunDirection), 0.0);
    vSunPosition = (uSunMatrix * vec4(world + vNormal * (0.015 + 0.035 * side), 1.0)).xyz;   // 0 to 1
    gl_Position = uProjection * view;
}
)";

const char* const BODY_FRAGMENT = R"(
precision highp float;
precision highp sampler2DShadow;
uniform vec3 uSun, uSky, uGround, uFog, uSunDirection;
uniform vec2 uFogRange;                     // from, to, in metres
uniform float uSoftness;                    // step between the shadow taps: two texels
uniform float uTime;
uniform sampler2DShadow uSunMap;
in vec3 vNormal, vSunPosition, vView;
in vec4 vColour;
in vec3 vEffects;
out vec4 oColour;

float Sunlit() {
#if SHADOW_TAPS == 0
    return 1.0;
#else
    if (any(greaterThan(abs(vSunPosition - 0.5), vec3(0.495)))) return 1.0;          // beyond the map all is lit
    // The taps follow the slope of the surface, so that it does not shade itself.
    vec3 dx = dFdx(vSunPosition), dy = dFdy(vSunPosition);
    float det = dx.x * dy.y - dx.y * dy.x;
    vec2 slope = abs(det) < 1e-12 ? vec2(0.0) : clamp(vec2(dy.y * dx.z - dx.y * dy.z, dx.x * dy.z - dy.x * dx.z) / det, -1.5, 1.5);
    float lit = 0.0;
#if SHADOW_TAPS == 16
    for (int i = 0; i < 16; i++) {
        vec2 o = (vec2(i & 3, i >> 2) - 1.5) * uSoftness;
        lit += texture(uSunMap, vSunPosition + vec3(o, dot(o, slope) - 0.0001));
    }
    return lit / 16.0;
#else
    for (int i = 0; i < 4; i++) {
        vec2 o = (vec2(i & 1, i >> 1) - 0.5) * uSoftness;
        lit += texture(uSunMap, vSunPosition + vec3(o, dot(o, slope) - 0.0001));
    }
    return lit / 4.0;
#endif
#endif
}
vec3 ToScreen(vec3 c) {
    return mix(1.055 * pow(max(c, 0.0), vec3(1.0 / 2.4)) - 0.055, 12.92 * c, lessThan(c, vec3(0.0031308)));
}
void main() {
#ifdef MASKED
    // Every pixel of a small square has a threshold of its own.
    float threshold = fract(52.9829189 * fract(dot(floor(gl_FragCoord.xy), vec2(0.06711056, 0.00583715))));
    if (vColour.a <= threshold) discard;
#endif
    vec3 n = normalize(vNormal);
    float facing = clamp((dot(n, uSunDirection) + 0.15) / 1.15, 0.0, 1.0);   // wraps a little round the edge
    float lit = facing > 0.0 ? facing * Sunlit() : 0.0;
    vec3 light = mix(uGround, uSky, n.y * 0.5 + 0.5) + uSun * lit;
    vec3 colour = vColour.rgb * light;
    float band = abs(fract(vEffects.x * 0.25 - uTime * 0.6) - 0.5) * 8.0;
    colour = mix(colour, vec3(1.0), clamp(vEffects.z + vEffects.y * 0.6 * max(1.0 - band, 0.0), 0.0, 1.0));
    colour = mix(colour, uFog, smoothstep(uFogRange.x, uFogRange.y, length(vView)));
    oColour = vec4(ToScreen(colour), vColour.a);
}
)";

const char* const DEPTH_VERTEX = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 3) in vec4 aRow0;
layout(location = 4) in vec4 aRow1;
layout(location = 5) in vec4 aRow2;
uniform mat4 uSunProjection;
uniform float uSize;
void main() {
    vec4 position = vec4(aPosition * uSize, 1.0);
    gl_Position = uSunProjection * vec4(dot(aRow0, position), dot(aRow1, position), dot(aRow2, position), 1.0);
}
)";
const char* const DEPTH_FRAGMENT = R"(
precision mediump float;
void main() {}
)";

const char* const SHADE_VERTEX = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 2) in vec4 aColour;       // red is the darkness of the ring
layout(location = 3) in vec4 aRow0;
layout(location = 4) in vec4 aRow1;
layout(location = 5) in vec4 aRow2;
layout(location = 6) in vec4 aTint;         // as shown on the screen
uniform mat4 uView, uProjection;
out vec4 vColour;
void main() {
    vec4 position = vec4(aPosition, 1.0);
    vColour = vec4(aTint.rgb, aTint.a * aColour.r);
    gl_Position = uProjection * uView * vec4(dot(aRow0, position), dot(aRow1, position), dot(aRow2, position), 1.0);
}
)";
const char* const SHADE_FRAGMENT = R"(
precision highp float;
in vec4 vColour;
out vec4 oColour;
void main() { oColour = vColour; }
)";

const char* const SPRITE_VERTEX = R"(
layout(location = 0) in vec4 aPlace;        // where, and the turn in radians
layout(location = 1) in vec4 aShape;        // half width, half height, shape
layout(location = 2) in vec4 aTint;
uniform mat4 uView, uProjection;
out vec4 vColour;
out vec2 vAt;
flat out int vShape;
void main() {
    vAt = vec2((gl_VertexID & 1) * 2 - 1, (gl_VertexID >> 1) * 2 - 1);
    float c = cos(aPlace.w), s = sin(aPlace.w);
    vec2 corner = vAt * aShape.xy;
    vec4 view = uView * vec4(aPlace.xyz, 1.0);
    view.xy += vec2(corner.x * c + corner.y * s, corner.y * c - corner.x * s);
    vColour = aTint;
    vShape = int(aShape.z + 0.5);
    gl_Position = uProjection * view;
}
)";
const char* const SPRITE_FRAGMENT = R"(
precision highp float;
in vec4 vColour;
in vec2 vAt;
flat in int vShape;
out vec4 oColour;
float Inside(float distance) { return clamp(0.5 - distance / max(fwidth(distance), 1e-6), 0.0, 1.0); }
void main() {
    float cover = 0.0;
    float away = length(vAt);
    vec2 p = abs(vAt);
    if (vShape == 0) cover = Inside(away - 1.0);
    else if (vShape == 1) cover = max(1.0 - away, 0.0);
    else if (vShape == 2) cover = Inside(max(p.x, p.y) + min(p.x, p.y) * 5.0 - 1.0);
    else if (vShape == 3) cover = Inside(p.x - (1.0 - p.y * p.y));
    else cover = 1.0;
    oColour = vec4(vColour.rgb, vColour.a * cover);
}
)";

const char* const BACKDROP_VERTEX = R"(
out vec2 vAt;                               // shares from the top left corner
void main() {
    vec2 corner = vec2((gl_VertexID & 1) * 4 - 1, (gl_VertexID >> 1) * 4 - 1);
    vAt = vec2(corner.x, -corner.y) * 0.5 + 0.5;
    gl_Position = vec4(corner, 1.0, 1.0);
}
)";
const char* const BACKDROP_FRAGMENT = R"(
precision highp float;
uniform vec4 uStops[8];                     // colour and place
uniform vec4 uHalo[8];                      // the same for the halo, colour and opacity below
uniform float uHaloAt[8];
uniform int uStopCount, uHaloCount;
uniform vec3 uHaloPlace;                    // centre and radius in widths
uniform float uHeight;                      // in widths
in vec2 vAt;
out vec4 oColour;
void main() {
    vec3 colour = uStops[0].rgb;
    for (int i = 1; i < uStopCount; i++) {
        float part = (vAt.y - uStops[i - 1].a) / max(uStops[i].a - uStops[i - 1].a, 1e-5);
        if (part > 0.0) colour = mix(uStops[i - 1].rgb, uStops[i].rgb, min(part, 1.0));
    }
    if (uHaloCount > 0) {
        float away = length(vec2(vAt.x, vAt.y * uHeight) - uHaloPlace.xy) / uHaloPlace.z;
        vec4 glow = uHalo[0];
        for (int i = 1; i < uHaloCount; i++) {
            float part = (away - uHaloAt[i - 1]) / max(uHaloAt[i] - uHaloAt[i - 1], 1e-5);
            if (part > 0.0) glow = mix(uHalo[i - 1], uHalo[i], min(part, 1.0));
        }
        colour = mix(colour, glow.rgb, glow.a);
    }
    oColour = vec4(colour, 1.0);
}
)";
}  // namespace WorldShaders
