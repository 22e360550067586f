/*
 * Builds the GLSL programs that paint the interface's instances and picks one of them for each
 * draw. One pair of shader texts serves every variant, and short definitions put before them fix
 * the kind of element while the program is built. The vertex shader spans a quad for each
 * instance; the fragment shader works out colour and soft edge from distances or a texture, then
 * multiplies in the chain of clips. Use makes a program the first time its work is asked for and
 * keeps it for later calls.
 */
#include "platform/ui/paint/PainterPrograms.h"

#include <epoxy/gl.h>
#include <fmt/format.h>

#include "platform/render/GlProgram.h"

using namespace render;

namespace {
// gl_VertexID must run from 0 to 3: its low bit picks left or right, the next one low or high.
// Shapes and rings (kinds 0 and 1) grow by one pixel, so that the soft edge is not cut off: on a
// flat canvas 800 pixels wide, right.x is 2 / 800, times 800 gives 2, and 2 / 2 is one unit per
// pixel. A shadow with any alpha adds 2.6 times its softness, where the bell curve has fallen
// below half a percent. Other kinds keep their size and pass on texture coordinates.
const char* const VERTEX_SHADER = R"(layout(location = 0) in vec4 origin;
layout(location = 1) in vec4 right;
layout(location = 2) in vec4 down;
layout(location = 3) in vec4 cornersIn;
layout(location = 4) in vec4 sizeIn;
layout(location = 5) in vec4 gradientIn;
layout(location = 6) in vec4 shadowIn;
layout(location = 7) in uvec4 coloursIn;
layout(location = 8) in uvec4 moreIn;
uniform vec2 viewport;
out vec2 place;
flat out vec4 corners;
flat out vec4 size;
flat out vec4 gradient;
flat out vec4 shadow;
flat out uvec4 colours;
flat out uvec4 more;

void main() {
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    vec2 low = -sizeIn.xy;
    vec2 high = sizeIn.xy;
    if (moreIn.z <= 1u) {
        // Room for the soft edge, and for the shadow.
        vec2 pixel = 2.0 * abs(origin.w) / max(vec2(length(right.xy * viewport), length(down.xy * viewport)), 1e-6);
        if ((moreIn.x >> 24) != 0u) {
            float reach = 2.6 * gradientIn.w;
            low = min(low, low + shadowIn.xy - reach);
            high = max(high, high + shadowIn.xy + reach);
        }
        low -= pixel;
        high += pixel;
    }
    vec2 at = mix(low, high, corner);
    gl_Position = origin + right * at.x + down * at.y;
    place = moreIn.z <= 1u ? at : mix(cornersIn.xy, cornersIn.zw, corner);
    corners = cornersIn;
    size = sizeIn;
    gradient = gradientIn;
    shadow = shadowIn;
    colours = coloursIn;
    more = moreIn;
}
)";

// Colours are multiplied by alpha throughout, so covering and clipping scale all four channels. An
// edge covers 0.5 - d / pixel: half at distance 0, all from half a pixel inside. The derivatives
// are taken before the branches, since they are undefined where neighbouring pixels take different
// ways. The clip loop follows parent.x until it is negative, so a chain must never lead back to
// itself. Clip has to match the C++ struct of five Vec4: 80 bytes, thus 16000 for 200, within the
// 16384 that OpenGL ES 3 guarantees for a block.
const char* const FRAGMENT_SHADER = R"(precision highp float;
precision highp int;
precision highp sampler2D;
precision highp sampler2DArray;
#ifndef KIND
#define KIND more.z
#endif
in vec2 place;
flat in vec4 corners;
flat in vec4 size;
flat in vec4 gradient;
flat in vec4 shadow;
flat in uvec4 colours;
flat in uvec4 more;
uniform sampler2DArray letters;
uniform sampler2DArray emoji;
uniform sampler2DArray flatIcons;
uniform sampler2D worldDepths;
uniform vec2 viewport;
struct Clip {
    vec4 row0, row1, row2, corners, parent;
};
layout(std140) uniform Clips {
    Clip clips[200];
};
out vec4 result;

// With colours multiplied by alpha.
vec4 unpack(uint colour) {
    vec4 c = vec4(colour & 255u, (colour >> 8) & 255u, (colour >> 16) & 255u, colour >> 24) / 255.0;
    return vec4(c.rgb * c.a, c.a);
}
vec4 over(vec4 above, vec4 below) { return above + below * (1.0 - above.a); }

// The distance to the edge of a rectangle with round corners, and the way out.
float distanceTo(vec2 p, vec2 halfSize, vec4 radii, out vec2 outwards) {
    // The corner that the point lies in, if any; one may be higher than half the rectangle.
    vec2 fromLow = p + halfSize;
    vec2 fromHigh = halfSize - p;
    vec2 side = mix(vec2(1.0), vec2(-1.0), lessThan(p, vec2(0.0)));
    float above = fromLow.x < radii.x ? radii.x : fromHigh.x < radii.y ? radii.y : 0.0;
    float below = fromLow.x < radii.w ? radii.w : fromHigh.x < radii.z ? radii.z : 0.0;
    float radius = fromLow.y < above ? above : fromHigh.y < below ? below : 0.0;
    if (radius > 0.0) side.y = fromLow.y < above ? -1.0 : 1.0;
    if (radius > 0.0) side.x = fromLow.x < radius && radius == (side.y < 0.0 ? radii.x : radii.w) ? -1.0 : 1.0;
    vec2 q = p * side - halfSize + radius;
    float inCorner = length(max(q, 0.0));
    outwards = min(q.x, q.y) > 0.0 ? q / inCorner : q.x > q.y ? vec2(1.0, 0.0) : vec2(0.0, 1.0);
    outwards *= side;
    return min(max(q.x, q.y), 0.0) + inCorner - radius;
}

// How much of a pixel lies inside.
float cover(float d, vec2 outwards, vec2 dx, vec2 dy) {
    float pixel = length(vec2(dot(dx, outwards), dot(dy, outwards)));
    return clamp(0.5 - d / max(pixel, 1e-6), 0.0, 1.0);
}

// The share of a bell curve left of x.
float bell(float x) { return 1.0 / (1.0 + exp(-x * (1.5976 + 0.07056 * x * x))); }

vec4 shape(vec2 dx, vec2 dy) {
    vec2 outwards;
    float edge = distanceTo(place, size.xy, corners, outwards);
    float inside = cover(edge, outwards, dx, dy);
    vec4 colour = mix(unpack(colours.x), unpack(colours.y), clamp(dot(place, gradient.xy) + gradient.z, 0.0, 1.0));
#ifdef PLAIN
    return colour * inside;
#else
    if (size.w != 0.0) {
        vec2 inner = size.xy - size.z;
        vec4 radii = max(corners - size.z, 0.0);
        float hole = distanceTo(place - vec2(0.0, size.w), inner, radii, outwards);
        colour = over(unpack(colours.w) * (1.0 - cover(hole, outwards, dx, dy)), colour);
    }
    if (size.z > 0.0) {
        float hole = distanceTo(place, size.xy - size.z, max(corners - size.z, 0.0), outwards);
        colour = over(unpack(colours.z) * (1.0 - cover(hole, outwards, dx, dy)), colour);
    }
    colour *= inside;
    if ((more.x >> 24) != 0u && inside < 1.0) {
        float soft = max(gradient.w, 1e-3);
        float least = min(size.x, size.y);
        float d = distanceTo(place - shadow.xy, size.xy, min(max(corners, vec4(soft)), vec4(least)), outwards);
        float dark = bell(-d / soft) + bell((2.0 * least + d) / soft) - 1.0;
        colour += unpack(more.x) * (clamp(dark, 0.0, 1.0) * (1.0 - inside));
    }
    return colour;
#endif
}

vec4 ring(vec2 dx, vec2 dy) {
    float radius = corners.x;
    float halfWidth = corners.y;
    float halfAngle = corners.z;
    float pixel = sqrt(abs(dx.x * dy.y - dx.y * dy.x));
    float d = abs(length(place) - radius) - halfWidth;
    if (halfAngle < 3.14159) {
        float c = cos(corners.w), s = sin(corners.w);
        // The middle of the arc is up.
        vec2 p = vec2(abs(c * place.x + s * place.y), s * place.x - c * place.y);
        vec2 end = vec2(sin(halfAngle), cos(halfAngle));
        bool isBeyond = end.y * p.x > end.x * p.y;
        if (size.z > 0.0) {
            if (isBeyond) d = length(p - end * radius) - halfWidth;
        } else {
            p = vec2(end.y * p.x - end.x * p.y, end.x * p.x + end.y * p.y);
            d = max(d, length(vec2(p.x, max(0.0, abs(radius - p.y) - halfWidth))) * sign(p.x));
        }
    }
    return unpack(colours.x) * clamp(0.5 - d / max(pixel, 1e-6), 0.0, 1.0);
}

vec4 picture() {
    vec3 at = vec3(place, float(more.w));
    vec4 colour = KIND == 3u ? texture(emoji, at) : texture(flatIcons, at);
    vec4 tint = unpack(colours.x);
    colour.rgb *= tint.a > 0.0 ? tint.rgb / tint.a : vec3(0.0);
    colour.rgb = mix(colour.rgb, vec3(dot(colour.rgb, vec3(0.299, 0.587, 0.114))), shadow.x);
    vec4 mask = unpack(colours.y);
    return mix(colour, mask * colour.a, shadow.y) * tint.a;
}

void main() {
    vec2 dx = dFdx(place);
    vec2 dy = dFdy(place);
    if (KIND == 2u) {
        result = unpack(colours.x) * texture(letters, vec3(place, float(more.w))).r;
    } else if (KIND == 0u) {
        result = shape(dx, dy);
    } else if (KIND == 1u) {
        result = ring(dx, dy);
    } else {
        result = picture();
    }
    int clip = int(more.y);
    while (clip >= 0) {
        if (clips[clip].parent.y > 0.0) {
            result *= step(gl_FragCoord.z, textureLod(worldDepths, gl_FragCoord.xy / viewport, 0.0).r);
        } else {
            vec3 pixel = vec3(gl_FragCoord.xy, 1.0);
            float w = dot(clips[clip].row2.xyz, pixel);
            vec2 p = vec2(dot(clips[clip].row0.xyz, pixel), dot(clips[clip].row1.xyz, pixel)) / w;
            vec2 outwards;
            float d = distanceTo(p, vec2(clips[clip].row0.w, clips[clip].row1.w), clips[clip].corners, outwards);
            result *= clamp(0.5 - d * clips[clip].row2.w, 0.0, 1.0);
        }
        clip = int(clips[clip].parent.x);
    }
}
)";
}  // namespace

// No program is built here; the slots stay empty until Use needs them.
PainterPrograms::PainterPrograms() : _isSplit(GlProgram::RunOnProcessor()) {}
// Defined here because the header only declares GlProgram, and unique_ptr needs the whole type to
// delete it.
PainterPrograms::~PainterPrograms() = default;

// Leaves the chosen program in use for the draw that follows. The textures and the clip buffer
// must be bound by the caller.
void PainterPrograms::Use(Work work, Vec2 viewport) {
    // A reference, so that a new program lands in its slot and is found there next time.
    std::unique_ptr<GlProgram>& program = _programs[work];
    const bool isNew = !program;
    if (isNew) {
        // The values of SHAPE to FLAT_ICON are the very kinds that the shader compares with, 0 to
        // 4, so reordering the enum would paint the wrong thing: EMOJI becomes "#define KIND 3u".
        // PLAIN is 5, which is no kind of its own, and therefore names kind 0 and leaves out the
        // crescent, outline and shadow. ALL defines nothing, and KIND falls back to the kind in
        // each instance.
        const std::string definitions = work == ALL     ? std::string()
                                        : work == PLAIN ? "#define KIND 0u\n#define PLAIN\n"
                                                        : fmt::format("#define KIND {}u\n", static_cast<int>(work));
        program = std::make_unique<GlProgram>("interface", VERTEX_SHADER, FRAGMENT_SHADER, definitions);
    }
    program->Use();
    // Each program has its own uniforms, so the size is given on every call: it may have changed
    // while another program was in use.
    program->Set("viewport", viewport);
    if (!isNew) return;
    // Texture units stay with the program, so once is enough. They must differ between the array
    // textures and worldDepths: left at the default 0, samplers of two types would share a unit,
    // and OpenGL refuses to draw.
    program->Set("letters", 0);
    program->Set("emoji", 1);
    program->Set("flatIcons", 2);
    program->Set("worldDepths", 3);
    // The clips are read from the buffer at uniform binding point 0, the same for all variants, so
    // changing programs needs no new binding.
    program->BindBlock("Clips", 0);
}
