/*
 * Holds the GLSL text of the world's drawing programs, in pairs of a vertex and a fragment shader
 * whose in and out variables must agree. The body pair draws lit things and looks up their shadows
 * in a map seen from the sun; the depth pair places the same shapes for that view. FIGURE,
 * PATTERN, MASKED and SHADOW_TAPS pick variants when the text is compiled, and both body shaders
 * need the same choice for PATTERN. The other pairs draw flat shades, sprites that face the
 * viewer, a backdrop, and a pass that smooths the edges in a picture.
 */
#include "platform/render/WorldShaders.h"

namespace render {

namespace WorldShaders {
// The alpha of a vertex colour picks the dye: below 0.2 none, between 0.5 and 0.8 the second,
// otherwise the first; above 0.8, PATTERN also hands on the second as vOther. With FIGURE, each
// joint fills three texels of its row in uJoints, so joint 2 starts at texel 6. Pattern fields are
// measured on the position before the matrix, so they stick to the thing when it moves. The point
// for the shadow lookup is pushed out along the normal, by 0.015 where the surface faces the sun
// and 0.05 where it is edge-on, to keep it from shading itself.
const char* const BODY_VERTEX = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec4 aNormal;
layout(location = 2) in vec4 aColour;       // square roots of linear parts; alpha says what dyes it
layout(location = 3) in vec4 aRow0;         // the object's matrix, or for figures the row of its joints
layout(location = 4) in vec4 aRow1;
layout(location = 5) in vec4 aRow2;
layout(location = 6) in vec4 aTint;
layout(location = 7) in vec4 aEffects;      // glimmer, whiteness, fields of the pattern in a metre
layout(location = 8) in vec4 aDye0;
layout(location = 9) in vec4 aDye1;
layout(location = 10) in float aJoint;
uniform highp sampler2D uJoints;
uniform mat4 uView, uProjection, uSunMatrix;
uniform vec3 uSunDirection;                 // towards the sun
// As few as can be: without a graphics card, each of them costs time and memory for every triangle.
out vec4 vNormalAndGlimmer, vSunPositionAndWhiteness, vColour;
#ifdef PATTERN
out vec3 vOther;                            // the second colour, when it shares the surface
out vec2 vField;
#endif
void main() {
    vec4 position = vec4(aPosition, 1.0);
#ifdef FIGURE
    ivec2 joint = ivec2(int(aJoint) * 3, int(aRow0.x));
    vec4 row0 = texelFetch(uJoints, joint, 0), row1 = texelFetch(uJoints, joint + ivec2(1, 0), 0), row2 = texelFetch(uJoints, joint + ivec2(2, 0), 0);
#else
    vec4 row0 = aRow0, row1 = aRow1, row2 = aRow2;
#endif
    vec3 world = vec3(dot(row0, position), dot(row1, position), dot(row2, position));
    vec3 normal = normalize(vec3(dot(row0.xyz, aNormal.xyz), dot(row1.xyz, aNormal.xyz), dot(row2.xyz, aNormal.xyz)));
    vec3 colour = aColour.rgb * aColour.rgb * aTint.rgb, dye0 = aDye0.rgb * aDye0.rgb, dye1 = aDye1.rgb * aDye1.rgb;
    vec3 first = aColour.a < 0.2 ? colour : aColour.a > 0.5 && aColour.a < 0.8 ? colour * dye1 : colour * dye0;
#ifdef PATTERN
    vOther = aColour.a > 0.8 ? colour * dye1 : first;
    vec3 facing = abs(aNormal.xyz);
    vField = (facing.y > 0.7 ? aPosition.xz : facing.x > 0.7 ? aPosition.zy : aPosition.xy) * aEffects.zw;
    vField += vec2(equal(aEffects.zw, vec2(0.0))) * 0.5;   // stripes: always in the middle of a field
#endif
    vColour = vec4(first, aTint.a);
    float side = 1.0 - max(dot(normal, uSunDirection), 0.0);
    vec3 sunPosition = (uSunMatrix * vec4(world + normal * (0.015 + 0.035 * side), 1.0)).xyz;   // 0 to 1
    vNormalAndGlimmer = vec4(normal, aEffects.x);
    vSunPositionAndWhiteness = vec4(sunPosition, aEffects.y);
    gl_Position = uProjection * (uView * vec4(world, 1.0));
}
)";

// SHADOW_TAPS must be defined, since the text tests it. With 16, places where the first eight taps
// agree skip the other eight. In Other(), a small pixel at field (0.5, 0.5) has both factors 1,
// which gives a share of 0; at (1.5, 0.5) one factor is -1 and the share is 1. With MASKED, alpha
// 0 drops every pixel and alpha 1 none, as thresholds run from 0 to just below 1. Fog is mixed in
// after glimmer and whiteness, so that these fade with distance too. ToScreen comes last because
// the mixing before it works on linear light.
const char* const BODY_FRAGMENT = R"(
precision highp float;
precision highp sampler2DShadow;
uniform vec3 uSun, uSky, uGround, uFog, uSunDirection;
uniform vec2 uFogRange;                     // from, to, in metres
uniform float uSoftness;                    // step between the shadow taps: two texels
uniform float uSunShare;                    // of the shadow map's width that is in use
uniform float uTime;
uniform sampler2DShadow uSunMap;
uniform mat4 uSunToView;
uniform vec4 uBand;                         // from a place in the sun's map to one along the band of light
in vec4 vNormalAndGlimmer, vSunPositionAndWhiteness, vColour;
#ifdef PATTERN
in vec3 vOther;
in vec2 vField;
// How much of the pixel the second colour covers: fields of width 1 take turns, like a chessboard or stripes.
float Other() {
    vec2 width = max(fwidth(vField), 1e-4);
    vec2 first = 2.0 * (abs(fract((vField - 0.5 * width) * 0.5) - 0.5) - abs(fract((vField + 0.5 * width) * 0.5) - 0.5)) / width;
    return 0.5 - 0.5 * first.x * first.y;
}
#endif
out vec4 oColour;

float Sunlit(vec3 at) {
#if SHADOW_TAPS == 0
    return 1.0;
#else
    if (any(greaterThan(abs(at / vec3(uSunShare, uSunShare, 1.0) - 0.5), vec3(0.495)))) return 1.0;   // beyond the map all is lit
    // The taps follow the slope of the surface, so that it does not shade itself.
    vec3 dx = dFdx(at), dy = dFdy(at);
    float det = dx.x * dy.y - dx.y * dy.x;
    vec2 slope = abs(det) < 1e-12 ? vec2(0.0) : clamp(vec2(dy.y * dx.z - dx.y * dy.z, dx.x * dy.z - dy.x * dx.z) / det, -1.5, 1.5);
    float lit = 0.0;
#if SHADOW_TAPS == 16
    // A grid of four by four, the dark fields of a chessboard first: where they agree, the others would too.
    for (int i = 0; i < 8; i++) {
        vec2 o = (vec2((i & 1) * 2 + (i >> 1 & 1), i >> 1) - 1.5) * uSoftness;
        lit += texture(uSunMap, at + vec3(o, dot(o, slope) - 0.0001));
    }
    if (lit <= 0.0 || lit >= 8.0) return lit / 8.0;
    for (int i = 0; i < 8; i++) {
        vec2 o = (vec2((i & 1) * 2 + 1 - (i >> 1 & 1), i >> 1) - 1.5) * uSoftness;
        lit += texture(uSunMap, at + vec3(o, dot(o, slope) - 0.0001));
    }
    return lit / 16.0;
#else
    for (int i = 0; i < SHADOW_TAPS; i++) {   // the corners of a square, opposite ones first
        vec2 o = (vec2(i & 1, (i & 1) ^ (i >> 1)) - 0.5) * uSoftness;
        lit += texture(uSunMap, at + vec3(o, dot(o, slope) - 0.0001));
    }
    return lit / float(SHADOW_TAPS);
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
    vec3 n = normalize(vNormalAndGlimmer.xyz);
    vec4 sunPosition = vec4(vSunPositionAndWhiteness.xyz, 1.0);
    float glimmer = vNormalAndGlimmer.w, whiteness = vSunPositionAndWhiteness.w;
    float facing = clamp((dot(n, uSunDirection) + 0.15) / 1.15, 0.0, 1.0);   // wraps a little round the edge
    float lit = facing > 0.0 ? facing * Sunlit(sunPosition.xyz) : 0.0;
    vec3 light = mix(uGround, uSky, n.y * 0.5 + 0.5) + uSun * lit;
#ifdef PATTERN
    vec3 colour = mix(vColour.rgb, vOther, Other()) * light;
#else
    vec3 colour = vColour.rgb * light;
#endif
    float band = abs(fract(dot(uBand, sunPosition) * 0.25 - uTime * 0.6) - 0.5) * 8.0;
    colour = mix(colour, vec3(1.0), clamp(whiteness + glimmer * 0.6 * max(1.0 - band, 0.0), 0.0, 1.0));
    colour = mix(colour, uFog, smoothstep(uFogRange.x, uFogRange.y, length((uSunToView * sunPosition).xyz)));
    oColour = vec4(ToScreen(colour), vColour.a);
}
)";

// Looks up joints and rows just as BODY_VERTEX does, and at the same attribute locations; a change
// to one must be made in the other, or shadows part from their things. uSize scales the mesh about
// its own origin before the matrix, so 1 leaves it as it is.
const char* const DEPTH_VERTEX = R"(
layout(location = 0) in vec3 aPosition;
layout(location = 3) in vec4 aRow0;
layout(location = 4) in vec4 aRow1;
layout(location = 5) in vec4 aRow2;
layout(location = 10) in float aJoint;
uniform highp sampler2D uJoints;
uniform mat4 uSunProjection;
uniform float uSize;
void main() {
    vec4 position = vec4(aPosition * uSize, 1.0);
#ifdef FIGURE
    ivec2 joint = ivec2(int(aJoint) * 3, int(aRow0.x));
    vec4 row0 = texelFetch(uJoints, joint, 0), row1 = texelFetch(uJoints, joint + ivec2(1, 0), 0), row2 = texelFetch(uJoints, joint + ivec2(2, 0), 0);
#else
    vec4 row0 = aRow0, row1 = aRow1, row2 = aRow2;
#endif
    gl_Position = uSunProjection * vec4(dot(row0, position), dot(row1, position), dot(row2, position), 1.0);
}
)";
// Writes no colour: the depth of each triangle is stored without any help from the shader. As
// nothing is discarded here, a thing drawn with it leaves solid depth whatever its alpha.
const char* const DEPTH_FRAGMENT = R"(
precision mediump float;
void main() {}
)";

// The red of the vertex scales the opacity, so a tint with alpha 0.5 and a red of 0.4 give 0.2.
// Unlike in BODY_VERTEX, the red is taken as it is and not squared.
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
// Passes the colour on without ToScreen, since the tint is already a screen colour; converting it
// here would brighten it.
const char* const SHADE_FRAGMENT = R"(
precision highp float;
in vec4 vColour;
out vec4 oColour;
void main() { oColour = vColour; }
)";

// Needs no corner buffer: vertices 0 to 3 become (-1,-1), (1,-1), (-1,1) and (1,1), the order of a
// triangle strip. The corner is added after the view matrix, which is why a sprite faces the
// viewer however the camera turns. A positive turn goes clockwise on the screen: at a quarter turn
// the right-hand side points down. vAt stays unturned, so the shape turns along with its corners.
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
    if (vShape == 0) cover = Inside(away - 0.94);
    else if (vShape == 1) cover = max(1.0 - away, 0.0) * max(1.0 - away, 0.0);
    else if (vShape == 2) cover = Inside(max(p.x, p.y) + min(p.x, p.y) * 4.5 - 0.955);
    else if (vShape == 3) {
        // A spindle, thickest a little outside its middle.
        float along = clamp((0.94 - vAt.y) / 1.88, 0.0, 1.0);
        float t = (sqrt(0.09 + 0.4 * along) - 0.3) / 0.4;
        cover = Inside(p.x - 0.62 * t * (1.0 - t));
    } else if (vShape == 5) {
        vec2 q = vec2(p.x * 0.62, vAt.y * 0.56 + 0.55);
        float side = q.x + q.y;
        cover = side > 1.0 ? Inside(length(q - vec2(0.25, 0.75)) - 0.3536)
                           : Inside(min(length(q - vec2(0.0, 1.0)), length(q - 0.5 * max(side, 0.0))) * sign(q.x - q.y));
    } else {
        vec2 corner = p - vec2(0.45, 0.72);
        cover = Inside(length(max(corner, 0.0)) + min(max(corner.x, corner.y), 0.0) - 0.08);
    }
    oColour = vec4(vColour.rgb, vColour.a * cover);
}
)";

// Three vertices make one triangle, (-1,-1), (3,-1) and (-1,3), that covers the whole screen
// without a seam. Its depth of 1 is the far plane, so it lies behind whatever is nearer. The y
// axis is flipped because vAt counts from the top.
const char* const BACKDROP_VERTEX = R"(
out vec2 vAt;                               // shares from the top left corner
void main() {
    vec2 corner = vec2((gl_VertexID & 1) * 4 - 1, (gl_VertexID >> 1) * 4 - 1);
    vAt = vec2(corner.x, -corner.y) * 0.5 + 0.5;
    gl_Position = vec4(corner, 1.0, 1.0);
}
)";
// Stops must be in rising order, at most eight of each sort, because each later stop that has been
// passed replaces the colour so far. With stops at 0, 0.5 and 1, a height of 0.75 first yields the
// second stop and then the middle between the second and third. Two stops at one place make a hard
// step, as the divisor never falls below 1e-5. Past its last stop the halo keeps that stop's
// opacity, so it only ends if that is 0. Scaling y by uHeight keeps the halo round.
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

// The same covering triangle as for the backdrop, but y is not flipped, because texture
// coordinates start at the bottom.
const char* const SMOOTH_VERTEX = R"(
out vec2 vAt;
void main() {
    vec2 corner = vec2((gl_VertexID & 1) * 4 - 1, (gl_VertexID >> 1) * 4 - 1);
    vAt = corner * 0.5 + 0.5;
    gl_Position = vec4(corner, 0.0, 1.0);
}
)";
// Pixels whose brightness hardly differs from their four diagonal neighbours are returned
// untouched, which keeps flat areas sharp. Elsewhere the brightness differences give the direction
// of the edge: bright below and dark above yields (2, 0), which is divided by 0.0625 and clamped
// to 8 pixels. The near taps then lie about 1.3 pixels away and the wide ones 4. If the wide blur
// is darker or brighter than the whole neighbourhood, it has picked up something beyond the edge,
// and the near one is used.
const char* const SMOOTH_FRAGMENT = R"(
precision highp float;
uniform sampler2D uPicture;
uniform vec2 uPixel;                        // its size as a share of the picture
in vec2 vAt;
out vec4 oColour;
vec3 At(vec2 step) { return texture(uPicture, vAt + step * uPixel).rgb; }
float Light(vec3 colour) { return dot(colour, vec3(0.299, 0.587, 0.114)); }
float Beside(int x, int y) {
    ivec2 at = ivec2(vAt / uPixel) + ivec2(x, y);
    return Light(texelFetch(uPicture, clamp(at, ivec2(0), textureSize(uPicture, 0) - 1), 0).rgb);
}
void main() {
    vec3 middle = At(vec2(0.0));
    float light = Light(middle);
    float nw = Beside(-1, 1), ne = Beside(1, 1), sw = Beside(-1, -1), se = Beside(1, -1);
    float least = min(light, min(min(nw, ne), min(sw, se))), most = max(light, max(max(nw, ne), max(sw, se)));
    oColour = vec4(middle, 1.0);
    if (most - least < max(0.03, most * 0.1)) return;
    // Blurs along the edge, never across it.
    vec2 along = vec2((sw + se) - (nw + ne), (nw + sw) - (ne + se));
    float soft = max((nw + ne + sw + se) * 0.03125, 0.0078);
    along = clamp(along / (min(abs(along.x), abs(along.y)) + soft), -8.0, 8.0);
    vec3 near = 0.5 * (At(along * -0.1667) + At(along * 0.1667));
    vec3 wide = 0.5 * near + 0.25 * (At(along * -0.5) + At(along * 0.5));
    float result = Light(wide);
    oColour.rgb = result < least || result > most ? near : wide;
}
)";
}  // namespace WorldShaders

}  // namespace render
