/*
 * Draws shapes, rings, text and icons with OpenGL by recording an Instance for each visible piece
 * and sending them together in Flush. Begin has to come first, then a canvas, transforms and
 * clips, which live in _state and are read by the Draw methods; End flushes what is left. Letters,
 * emoji and flat icons are kept in three atlases, and caches remember their places until a layer
 * is thrown out. When an atlas or the clip list is full, Flush runs early and recording goes on.
 * Translucent icons of several parts are first baked into the icon atlas through a second instance
 * list, which Flush draws before the window's.
 */
#include "platform/ui/paint/Painter.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <string>
#include <utility>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/render/Display.h"

namespace {
using enum PainterPrograms::Work;

/// What 16 kB of uniforms hold, the least that every device has.
constexpr std::size_t MOST_CLIPS = 200;
/// Letters stand on quarters of a pixel.
constexpr int PHASES = 4;
/// Emoji come as pictures of 136 pixels; larger ones are left to the graphics card.
constexpr float LARGEST_EMOJI = 440, LARGEST_LETTER = 320, LARGEST_ICON = 700;
/// An icon's shadow may reach so far out of it.
constexpr float ICON_MARGIN = 0.25f;

// The four radii shrink by one factor, so that two corners on a side do not overlap and their
// proportions stay. On a side of 10, radii of 8 and 8 give 10 / 16 = 0.625, so both become 5. The
// result goes round from the top left by way of the top right.
Vec4 Fitted(Corners corners, float width, float height) {
    const auto share = [](float length, float a, float b) { return a + b > length ? length / (a + b) : 1.0f; };
    const float scale = std::min(std::min(share(width, corners.topLeft, corners.topRight),
                                          share(width, corners.bottomLeft, corners.bottomRight)),
                                 std::min(share(height, corners.topLeft, corners.bottomLeft),
                                          share(height, corners.topRight, corners.bottomRight)));
    return Vec4(corners.topLeft, corners.topRight, corners.bottomRight, corners.bottomLeft) * scale;
}
}  // namespace

// Needs a current OpenGL context, as does the destructor.
Painter::Painter() {
    glGenVertexArrays(1, &_vertices);
    glGenBuffers(1, &_instanceBuffer);
    glGenBuffers(1, &_clipBuffer);
    glGenFramebuffers(1, &_bakeTarget);
    glBindVertexArray(_vertices);
    // Nine attributes that step once per instance, not per vertex. The vertex array keeps this
    // setting; DrawInstances sets where they lie in the buffer.
    for (unsigned i = 0; i < 9; ++i) {
        glEnableVertexAttribArray(i);
        glVertexAttribDivisor(i, 1);
    }
    glBindVertexArray(0);
    glBindBuffer(GL_UNIFORM_BUFFER, _clipBuffer);
    glBufferData(GL_UNIFORM_BUFFER, MOST_CLIPS * sizeof(Clip), nullptr, GL_DYNAMIC_DRAW);
    glBindBuffer(GL_UNIFORM_BUFFER, 0);
    glGenTextures(1, &_noDepths);
    glBindTexture(GL_TEXTURE_2D, _noDepths);
    // Of the same kind as the world's, and like most windows no power of two across: for any such difference, a driver
    // without a graphics card builds the programs anew.
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, 3, 3);
    for (const GLenum use : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, use, GL_NEAREST);
    for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    glBindTexture(GL_TEXTURE_2D, 0);
}

Painter::~Painter() {
    glDeleteTextures(1, &_noDepths);
    glDeleteVertexArrays(1, &_vertices);
    glDeleteBuffers(1, &_instanceBuffer);
    glDeleteBuffers(1, &_clipBuffer);
    glDeleteFramebuffers(1, &_bakeTarget);
}

// The frame's framebuffer must be bound already: it is remembered here, and Flush returns to it
// after baking.
void Painter::Begin(int width, int height, unsigned worldDepths) {
    GLint bound = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &bound);
    _framebuffer = static_cast<unsigned>(bound);
    _worldDepths = worldDepths;
    _frame = {};
    _clips.clear();
    _sentClips = 0;
    _openClips.clear();
    _letters.NextFrame();
    _emoji.NextFrame();
    _flatIcons.NextFrame();
    if (_iconsRun != Run::Number()) _iconPlaces.clear();  // another run may have other icons at the same addresses
    _iconsRun = Run::Number();
    _state = {};
    // At least one pixel, as half of the size is divided by later. The size is kept twice because
    // a bake puts its own into _state, while Flush still needs the window's for the viewport.
    _state.width = _viewportWidth = std::max(1, width);
    _state.height = _viewportHeight = std::max(1, height);
    SetCanvas(FlatCanvas({0, 0, static_cast<float>(width), static_cast<float>(height)}));
}

void Painter::End() {
    Flush();
    // After the flush, which still adds to the counts.
    _lastFrame = _frame;
}

// Brings the rectangle's top left corner to (-1, 1) and its bottom right one to (1, -1). With x =
// 50 and a width of 200, the factor is 0.01 and the shift -1.5, so 50 becomes -1 and 250 becomes
// 1.
Mat4 Painter::FlatCanvas(Rect shown) {
    Mat4 matrix(1);
    matrix[0][0] = 2 / shown.width;
    matrix[1][1] = -2 / shown.height;
    matrix[2][2] = 0;
    matrix[3] = {-1 - shown.x * 2 / shown.width, 1 + shown.y * 2 / shown.height, 0, 1};
    return matrix;
}

// Scales first, then turns, then moves. As y points down on a flat canvas, a positive turn goes
// clockwise there.
Mat4 Painter::Place(Vec2 place, float degrees, Vec2 scale) {
    const float angle = glm::radians(degrees), c = std::cos(angle), s = std::sin(angle);
    return {
        {c * scale.x, s * scale.x, 0, 0}, {-s * scale.y, c * scale.y, 0, 0}, {0, 0, 1, 0}, {place.x, place.y, 0, 1}};
}

// Also resets the element's transform, so SetTransform has to come after it.
void Painter::SetCanvas(const Mat4& canvasToClip) {
    _state.canvas = canvasToClip;
    const Vec2 half = Vec2(_state.width, _state.height) / 2.0f;
    const Vec4 right = canvasToClip[0], down = canvasToClip[1];
    // Pixels for one canvas unit, by the longer axis: 400 units across 800 pixels give 2 / 400 *
    // 400 = 2.
    _state.canvasPixels = std::max(glm::length(Vec2(right) * half), glm::length(Vec2(down) * half)) /
                          std::max(std::abs(canvasToClip[3].w), 1e-6f);
    SetTransform(Mat4(1));
}

// Replaces the last transform and does not add to it: the matrix is counted from the canvas. What
// it derives here decides how the rest draws, namely whether there is perspective, how many pixels
// a unit has, and whether things may be set on whole pixels.
void Painter::SetTransform(const Mat4& elementToCanvas) {
    _state.all = _state.canvas * elementToCanvas;
    const Vec4 right = _state.all[0], down = _state.all[1], origin = _state.all[3];
    const Vec2 half = Vec2(_state.width, _state.height) / 2.0f;
    const float w = std::max(std::abs(origin.w), 1e-6f);
    const Vec2 x = Vec2(right) * half / w, y = Vec2(down) * half / w;
    // Without a change of w along either axis there is no perspective, and one division by w holds
    // for the whole plane.
    _state.isFlat = right.w == 0 && down.w == 0;
    _state.pixels = std::max(std::max(glm::length(x), glm::length(y)), 1e-6f);
    const float tolerance = 0.002f * _state.canvasPixels;
    // At rest means neither turned nor scaled against the canvas, within 0.2 percent. The shift is
    // not looked at, so something that merely slides counts as at rest too. The factor up undoes
    // the flipped y of a bake.
    _state.isAtRest = _state.isFlat && std::abs(x.x - _state.canvasPixels) < tolerance && std::abs(x.y) < tolerance &&
                      std::abs(y.x) < tolerance && std::abs(y.y * _state.up + _state.canvasPixels) < tolerance;
}

// Counts y from the top, whichever way the target is flipped. It divides by w, so a place in
// perspective must not lie at w = 0.
Vec2 Painter::ToPixels(Vec2 place) const {
    const Vec4 clip = _state.all[3] + _state.all[0] * place.x + _state.all[1] * place.y;
    return {(clip.x / clip.w + 1) / 2 * static_cast<float>(_state.width),
            (1 - _state.up * clip.y / clip.w) / 2 * static_cast<float>(_state.height)};
}

bool Painter::IsVisible(Rect rect) const {
    return IsVisible({rect.x, rect.y}, {rect.x + rect.width, rect.y + rect.height});
}

bool Painter::IsVisible(Vec2 low, Vec2 high) const {
    // In perspective corners may lie behind the eye, where ToPixels means nothing, so it is drawn
    // to be sure.
    if (!_state.isFlat) return true;
    // Four corners, since a turned rectangle may reach furthest with any of them.
    const Vec2 a = ToPixels(low), b = ToPixels(high), c = ToPixels({low.x, high.y}), d = ToPixels({high.x, low.y});
    const Vec2 least = glm::min(glm::min(a, b), glm::min(c, d)), most = glm::max(glm::max(a, b), glm::max(c, d));
    // Both are asked: a bake works with a fresh state while _openClips still holds the window's
    // clips, whose bounds mean nothing in the bake.
    const bool isClipped = _state.clip >= 0 && !_openClips.empty();
    const Bounds bounds = isClipped ? _openClips.back().bounds
                                    : Bounds{0, 0, static_cast<float>(_state.width), static_cast<float>(_state.height)};
    return most.x >= bounds.left && least.x <= bounds.right && most.y >= bounds.top && least.y <= bounds.bottom;
}

// Appends a clip under the current transform and makes it the current one, inside the one that was
// open. Instances refer to it by index, so a full list can be renumbered only after a flush.
void Painter::PushClip(Rect rect, Corners corners) {
    if (_clips.size() == MOST_CLIPS) {
        // Draw what uses them, and keep only those that are still open.
        Flush();
        std::vector<Clip> kept;
        for (OpenClip& open : _openClips) {
            kept.push_back(_clips[static_cast<std::size_t>(open.index)]);
            // The open clips form a chain, in which the parent is the one before. Open ones at 3
            // and 120 move to 0 and 1, and their parents become -1 and 0.
            kept.back().parent.x = static_cast<float>(kept.size()) - 2;
            open.index = static_cast<std::int32_t>(kept.size()) - 1;
        }
        _clips = std::move(kept);
        _sentClips = 0;
        _state.clip = _openClips.empty() ? -1 : _openClips.back().index;
    }
    // Still full after tidying up, so this many clips are open at once.
    if (_clips.size() == MOST_CLIPS) throw std::length_error("Too many clips inside each other");

    // From the rectangle's middle to pixels as the fragment shader counts them, then the way back.
    const double width = _state.width, height = _state.height;
    const Vec2 middle{rect.x + rect.width / 2, rect.y + rect.height / 2};
    const Vec4 origin = _state.all[3] + _state.all[0] * middle.x + _state.all[1] * middle.y;
    const auto column = [&](Vec4 clip) {
        return glm::dvec3((clip.x + clip.w) / 2 * width, (clip.y + clip.w) / 2 * height, clip.w);
    };
    // Takes an offset from the middle to a pixel that still has to be divided by its third part.
    // The inverse therefore works for perspective as well, and offsets from the middle need just
    // half the size to compare with.
    const glm::dmat3 toPixels(column(_state.all[0]), column(_state.all[1]), column(origin));
    const double determinant = glm::determinant(toPixels);
    Clip clip{};
    if (std::abs(determinant) > 1e-12) {
        const glm::dmat3 back = glm::inverse(toPixels);
        for (int row = 0; row < 3; ++row) clip.rows[row] = Vec4(back[0][row], back[1][row], back[2][row], 0);
        // The fourth parts of the rows are free and carry the rest: half the width, half the
        // height and, in the last row, the pixels for one unit.
        clip.rows[0].w = rect.width / 2;
        clip.rows[1].w = rect.height / 2;
    } else {
        clip.rows[2].z = 1;  // seen from the side: nothing is inside
        clip.rows[0].w = clip.rows[1].w = -1e6f;
    }
    clip.rows[2].w = _state.pixels;
    clip.corners = Fitted(corners, rect.width, rect.height);
    clip.parent.x = static_cast<float>(_state.clip);

    // The bounds are a rough box in pixels that lets IsVisible skip things early. In perspective
    // they stay those of the clip around it, which is too large but loses nothing.
    Bounds bounds = _openClips.empty()
                        ? Bounds{0, 0, static_cast<float>(_state.width), static_cast<float>(_state.height)}
                        : _openClips.back().bounds;
    if (_state.isFlat) {
        Vec2 low{1e9f}, high{-1e9f};
        for (int i = 0; i < 4; ++i) {
            const Vec2 corner = ToPixels({rect.x + (i & 1 ? rect.width : 0), rect.y + (i & 2 ? rect.height : 0)});
            low = glm::min(low, corner);
            high = glm::max(high, corner);
        }
        // Cut with the outer clip's: 0 to 800 outside and 600 to 1000 here leave 600 to 800.
        bounds = {std::max(bounds.left, low.x), std::max(bounds.top, low.y), std::min(bounds.right, high.x),
                  std::min(bounds.bottom, high.y)};
    }
    _state.clip = static_cast<std::int32_t>(_clips.size());
    _clips.push_back(clip);
    _openClips.push_back({_state.clip, bounds});
}

// A clip so wide that its edges do not matter on a usual canvas; it is there to carry the mark in
// parent.y. The mark is set only when Begin was given the world's depths. PopClip closes it like
// the others.
void Painter::PushWorldClip() {
    constexpr Rect EVERYWHERE{-1e5f, -1e5f, 2e5f, 2e5f};
    PushClip(EVERYWHERE);
    _clips.back().parent.y = _worldDepths ? 1 : 0;
}

// The clip itself stays in _clips, because instances already recorded still point to it. Closing
// more than was opened does nothing.
void Painter::PopClip() {
    if (_openClips.empty()) return;
    _openClips.pop_back();
    _state.clip = _openClips.empty() ? -1 : _openClips.back().index;
}

// Applies the state's tint and grey, then packs eight bits for each part with red lowest. The
// weights of light add up to 1, so white stays white when it turns grey.
std::uint32_t Painter::Pack(Colour colour) const {
    const Colour c = colour * _state.tint;
    const float light = 0.299f * c.r + 0.587f * c.g + 0.114f * c.b;
    const auto part = [&](float value) {
        // The half rounds to the nearest step: 0.5 becomes 128.
        return static_cast<std::uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f);
    };
    const float grey = _state.grey;
    return part(c.r + (light - c.r) * grey) | part(c.g + (light - c.g) * grey) << 8 |
           part(c.b + (light - c.b) * grey) << 16 | part(c.a) << 24;
}

// Appends to the window's list or to that of the bake, whichever _target names. The reference
// holds until the next instance or flush, so whatever may make room in an atlas has to be done
// before.
Painter::Instance& Painter::Add(std::uint32_t kind, Vec2 centre, float degrees) {
    Instance& instance = _target->emplace_back();
    const Mat4& all = _state.all;
    instance.origin = all[3] + all[0] * centre.x + all[1] * centre.y;
    if (degrees == 0) {
        instance.right = all[0];
        instance.down = all[1];
    } else {
        const float angle = glm::radians(degrees), c = std::cos(angle), s = std::sin(angle);
        // Turns the two axes within the element's plane, so the turn is right in perspective too.
        instance.right = all[0] * c + all[1] * s;
        instance.down = all[1] * c - all[0] * s;
    }
    instance.clip = _state.clip;
    instance.kind = kind;
    return instance;
}

// Moves a place by at most half a pixel in each direction. At 2 pixels for a unit, a place on
// pixel 10.3 goes back by 0.3 / 2 = 0.15 units. This way back needs unturned axes of the same
// scale, hence only at rest.
Vec2 Painter::OnWholePixel(Vec2 place) const {
    if (!_state.isAtRest) return place;
    const Vec2 pixel = ToPixels(place);
    return place + (glm::floor(pixel + 0.5f) - pixel) / _state.canvasPixels;
}

void Painter::Draw(const Shape& shape) {
    if (!_state.isAtRest || shape.degrees != 0) {
        DrawShape(shape);
        return;
    }
    // Straight edges are crisp on whole pixels. A disc stays round.
    Shape crisp = shape;
    const Rect& rect = shape.rect;
    const Vec2 low = OnWholePixel({rect.x, rect.y}), high = OnWholePixel({rect.x + rect.width, rect.y + rect.height});
    const float pixel = 1 / _state.canvasPixels;
    // A square takes its height from its rounded width. Rounded apart, its sides could differ by a
    // pixel and a disc would become an oval.
    const float height = rect.width == rect.height ? high.x - low.x : high.y - low.y;
    // A thin line keeps at least one pixel and does not vanish in rounding. A size of zero stays
    // zero, and DrawShape leaves it out.
    crisp.rect = {low.x, low.y, rect.width > 0 ? std::max(high.x - low.x, pixel) : 0,
                  rect.height > 0 ? std::max(height, pixel) : 0};
    DrawShape(crisp);
}

void Painter::DrawShape(const Shape& shape) {
    const Rect& rect = shape.rect;
    if (rect.width <= 0 || rect.height <= 0 || _state.tint.a <= 0) return;
    const Vec2 half{rect.width / 2, rect.height / 2}, centre{rect.x + half.x, rect.y + half.y};
    // How far the drawing goes beyond its rectangle: a pixel for the edge, the shadow, and room
    // for a turn. With halves of 3 and 4 a turned corner is 5 from the centre, and 3 + 4 = 7
    // covers it.
    const float reach = 1 / _state.pixels +
                        (shape.shadowColour.a > 0 ? 1.3f * shape.shadowBlur + glm::length(shape.shadowOffset) : 0) +
                        (shape.degrees != 0 ? std::max(half.x, half.y) : 0);
    if (!IsVisible(centre - half - reach, centre + half + reach)) return;

    Instance& instance = Add(SHAPE, centre, shape.degrees);
    instance.corners = Fitted(shape.corners, rect.width, rect.height);
    instance.size = {half, shape.outline, shape.crescent};
    instance.fillFirst = Pack(shape.fill.first);
    // With a single colour both are the same, so the gradient has no effect.
    instance.fillSecond = instance.fillFirst;
    if (!(shape.fill.second == shape.fill.first)) {
        instance.fillSecond = Pack(shape.fill.second);
        // As long as the shape is in that direction, inside its outline.
        const float angle = glm::radians(shape.fill.degrees);
        // At 0 degrees the gradient runs down, at 90 to the left.
        const Vec2 way{-std::sin(angle), std::cos(angle)};
        const float length =
            2 * (std::abs(way.x) * (half.x - shape.outline) + std::abs(way.y) * (half.y - shape.outline));
        // With from and to at the same value this gives a hard edge and no division by zero.
        const float steepness = 1 / std::max(shape.fill.to - shape.fill.from, 1e-4f);
        const Vec2 step = way * (steepness / std::max(length, 1e-6f));
        // The share of the second colour is the offset from the centre along step, plus this
        // start. From 0.25 to 0.75 over a length of 100, the steepness is 2 and the start 0.5; 25
        // units before the centre that gives -0.5 + 0.5 = 0.
        instance.gradient = {step, (0.5f - shape.fill.from) * steepness, 0};
    }
    if (shape.outline > 0) instance.outlineColour = Pack(shape.outlineColour);
    if (shape.crescent != 0) instance.crescentColour = Pack(shape.crescentColour);
    if (shape.shadowColour.a > 0) {
        instance.shadowColour = Pack(shape.shadowColour);
        // Has to follow the gradient above, which sets this fourth part to zero.
        instance.gradient.w = shape.shadowBlur / 2;
        instance.shadow = {shape.shadowOffset, 0, 0};
    }
}

void Painter::Draw(const Ring& ring) {
    if (ring.radius <= 0 || ring.share <= 0 || _state.tint.a <= 0) return;
    const float reach = ring.radius + 1 / _state.pixels;
    if (!IsVisible(ring.centre - reach, ring.centre + reach)) return;
    Instance& instance = Add(RING, ring.centre);
    const float halfAngle = glm::pi<float>() * std::min(ring.share, 1.0f);
    // The ring is described by its middle line: radius 10 and thickness 4 give 8 and 2. A
    // thickness beyond the radius is cut, and the ring is then filled to its centre.
    const float halfWidth = std::min(ring.thickness, ring.radius) / 2;
    // The arc is given by its middle and half its angle. A quarter from 0 degrees has its middle
    // at 45 and reaches 45 to both sides. For a full ring 4 is more than pi, so no direction lies
    // outside.
    instance.corners = {ring.radius - halfWidth, halfWidth, ring.share >= 1 ? 4 : halfAngle,
                        glm::radians(ring.degrees) + halfAngle};
    instance.size = {ring.radius, ring.radius, ring.hasRoundEnds ? 1 : 0, 0};
    instance.fillFirst = Pack(ring.colour);
}

/// The size to draw a letter or picture at. At rest that is its size on screen; while it grows, shrinks or turns, one
/// of a few sizes serves for all of the movement.
float Painter::PixelsFor(float size, bool isAtRest) const {
    if (isAtRest) return size * _state.canvasPixels;
    // In perspective the canvas says little about the size on screen, so the steps count from a
    // single pixel. The result is then a power of the root of two: 24 pixels on screen are drawn
    // at 22.6.
    const float unit = _state.isFlat ? _state.canvasPixels : 1.0f / size;
    const float ratio = _state.pixels / unit;
    // Steps of the root of two, with a tenth of stretching allowed before the next one. A ratio of
    // 1 stays at step 1, and 1.2 goes to 1.41. Fewer sizes mean fewer pictures in the atlas.
    const float step = std::exp2(std::ceil(2 * std::log2(ratio / 1.1f)) / 2);
    return size * unit * step;
}

// Puts a picture into an atlas; without pixels it just takes the space, which DrawWhole bakes
// into.
Atlas::Place Painter::MakeRoom(Atlas& atlas, int width, int height, const std::uint8_t* pixels) {
    ++_frame.made;
    auto place = atlas.Add(width, height, pixels);
    if (!place) {
        // The atlas is full. Recorded instances still point into it, so they are drawn before the
        // pictures are thrown out. If there is no room even then, the place is empty, and the
        // drawing methods skip it.
        Flush();
        atlas.ReleaseAll();
        place = atlas.Add(width, height, pixels);
    }
    return place.value_or(Atlas::Place{});
}

Atlas::Place Painter::Glyph(Fonts::Face face, std::uint32_t id, float pixels, float outline, int phase) {
    const auto sixteenths = [](float length) { return static_cast<std::uint64_t>(std::lround(length * 16)); };
    // Four bits of face, twenty of id, sixteen each for size and outline in sixteenths of a pixel,
    // and the phase on top. A size of 24 pixels is stored as 384; the largest letter, 320, is 5120
    // and fits.
    const std::uint64_t key = static_cast<std::uint64_t>(face) | static_cast<std::uint64_t>(id) << 4 |
                              sixteenths(pixels) << 24 | sixteenths(outline) << 40 |
                              static_cast<std::uint64_t>(phase) << 56;
    if (const auto found = _glyphPlaces.find(key); found != _glyphPlaces.end()) {
        if (!_letters.IsGone(found->second.place.layer, found->second.version)) return found->second.place;
    }
    const Fonts::Mask mask = Fonts::Draw(face, id, pixels, outline, static_cast<float>(phase) / PHASES);
    Atlas::Place place;
    if (mask.width > 0 && _letters.CanHold(mask.width, mask.height)) {
        place = MakeRoom(_letters, mask.width, mask.height, mask.pixels.data());
        // A place has a border of one pixel around the picture, so its corner moves out by one to
        // the left and one up.
        place.left = static_cast<std::int16_t>(mask.left - 1);
        place.top = static_cast<std::int16_t>(mask.top + 1);
    }
    // Letters without a picture, such as spaces, are remembered too, as an empty place. The
    // version is read after MakeRoom, which may have emptied the atlas.
    _glyphPlaces[key] = {place, _letters.Version()};
    return place;
}

Atlas::Place Painter::Emoji(std::uint32_t id, float pixels) {
    const std::uint64_t key = static_cast<std::uint64_t>(id) | static_cast<std::uint64_t>(std::lround(pixels * 4))
                                                                   << 32;
    if (const auto found = _emojiPlaces.find(key); found != _emojiPlaces.end()) {
        if (!_emoji.IsGone(found->second.place.layer, found->second.version)) {
            // DrawEmoji comes here without FindLetters, so the layer has to be marked as used
            // here.
            _emoji.Use(1u << found->second.place.layer);
            return found->second.place;
        }
    }
    const Picture picture = Fonts::DrawEmoji(id, pixels);
    Atlas::Place place;
    if (picture.width > 0) place = MakeRoom(_emoji, picture.width, picture.height, picture.pixels.data());
    _emojiPlaces[key] = {place, _emoji.Version()};
    return place;
}

// Gives one place for each letter in the same order, since DrawLetters and FindLetters match the
// two lists by index.
void Painter::Find(std::vector<Atlas::Place>& places, const TextLayout& text, const Lettering& lettering,
                   float outline) {
    places.clear();
    // Fat letters are ordinary ones with an edge of their own: one pixel at a size of 40. A real
    // outline comes on top of it.
    const float fat = text.Style().isFat ? 0.025f * lettering.pixels : 0;
    for (const TextLayout::Letter& letter : text.Letters()) {
        if (letter.face == Fonts::EMOJI) {
            // Emoji have no outline, but an empty place keeps the lists in step.
            places.push_back(outline > 0 ? Atlas::Place{} : Emoji(letter.id, lettering.pixels));
            continue;
        }
        int phase = 0;
        if (lettering.isAtRest) {
            // The same sum as in DrawLetters, which takes its whole part while this takes the
            // quarter. An origin of 10.25 and a pen at 3.6 give 13.85: pixel 13 and phase 3.
            const float x = lettering.origin.x + letter.pen.x * lettering.toPixels;
            phase = static_cast<int>(std::floor((x - std::floor(x)) * PHASES));
        }
        const float edge = (Fonts::CanBeFat(letter.face) ? fat : 0) + outline;
        places.push_back(Glyph(letter.face, letter.id, lettering.pixels, edge, phase));
    }
}

void Painter::Draw(const TextLayout& text, Vec2 place) { DrawText(text, place, 1); }

void Painter::DrawText(const TextLayout& text, Vec2 place, float scale) {
    if (_state.tint.a <= 0) return;
    const TextStyle& style = text.Style();
    const Rect& bounds = text.Bounds();
    // Letters and outlines may stand out of the measured bounds, so half a letter's size is added
    // before the text is left out.
    const float reach = (0.5f * text.FontSize() + style.outline) * scale;
    if (!IsVisible(place + Vec2(bounds.x, bounds.y) * scale - reach,
                   place + Vec2(bounds.x + bounds.width, bounds.y + bounds.height) * scale + reach))
        return;

    for (const TextLayout::Sprite& sprite : text.Sprites()) {
        const Rect& rect = sprite.rect;
        Draw(Icons::Find(sprite.icon),
             {place.x + rect.x * scale, place.y + rect.y * scale, rect.width * scale, rect.height * scale});
    }
    if (text.Letters().empty()) return;

    const Lettering lettering = LetteringFor(text, place, scale);
    if (lettering.pixels < 0.5f) return;
    // Nothing between here and the last letter makes room in an atlas, so the places found stay
    // good.
    FindLetters(text, lettering);
    // All outlines come before all letters, so that a letter's outline does not cover its
    // neighbour.
    if (lettering.outline > 0) DrawLetters(text, text._drawn.outlines, lettering, style.outlineColour, false);
    DrawLetters(text, text._drawn.letters, lettering, style.colour, true);
}

Painter::Lettering Painter::LetteringFor(const TextLayout& text, Vec2 place, float scale) const {
    Lettering lettering{.place = place, .scale = scale, .size = text.FontSize() * scale};
    const float wished = PixelsFor(lettering.size, _state.isAtRest);
    // Rounded to the same sixteenths that the cache keys hold, so two texts with one key have
    // exactly one size.
    lettering.pixels = std::min(std::round(wished * 16) / 16, LARGEST_LETTER);
    // Letters at the upper limit are stretched and cannot go pixel on pixel.
    lettering.isAtRest = _state.isAtRest && lettering.pixels < LARGEST_LETTER;
    // From the text's units to pixels of the letter's picture: an outline of 1 at size 20, drawn
    // at 40 pixels, becomes 2.
    lettering.outline = text.Style().outline * scale * lettering.pixels / lettering.size;
    // On a quarter of a pixel, so that the same letters serve again.
    lettering.origin = ToPixels(place);
    lettering.origin.x = std::round(lettering.origin.x * PHASES) / PHASES;
    lettering.toPixels = scale * _state.canvasPixels;
    return lettering;
}

// Keeps the places in the text itself, so a text that has not changed needs one comparison of keys
// and no search for each letter.
void Painter::FindLetters(const TextLayout& text, const Lettering& lettering) {
    TextLayout::Drawn& drawn = text._drawn;
    const float x = lettering.origin.x;
    // At rest the phase is 0 to 3; the value 4 stands for moving text, whose letters have no
    // phase.
    const int phase = lettering.isAtRest ? static_cast<int>((x - std::floor(x)) * PHASES) : PHASES;
    const auto makeKey = [&] {
        // With the versions in the key, emptying either atlas makes the places stale. The lowest
        // bit keeps the key from being zero.
        const std::uint64_t version = _letters.Version() * 31 + _emoji.Version();
        return version << 40 | static_cast<std::uint64_t>(std::lround(lettering.pixels * 16)) << 24 |
               static_cast<std::uint64_t>(std::lround(lettering.outline * 16)) << 8 |
               static_cast<std::uint64_t>(phase) << 1 | 1;
    };
    // Making room for one letter may have thrown out another one.
    for (int attempt = 0; drawn.key != makeKey() && attempt < 3; ++attempt) {
        // Taken before the search: if an atlas is emptied on the way, the key no longer fits and
        // the search runs again. It ends after three attempts, as a text too large for the atlas
        // would otherwise go on forever.
        drawn.key = makeKey();
        Find(drawn.letters, text, lettering, 0);
        drawn.outlines.clear();
        if (lettering.outline > 0) Find(drawn.outlines, text, lettering, lettering.outline);
        drawn.letterLayers = drawn.pictureLayers = 0;
        for (const auto* places : {&drawn.letters, &drawn.outlines}) {
            for (std::size_t i = 0; i < places->size(); ++i) {
                (text.Letters()[i].face == Fonts::EMOJI ? drawn.pictureLayers : drawn.letterLayers) |=
                    1u << (*places)[i].layer;
            }
        }
    }
    // Also when the places came from the text's own cache, since the atlases do not hear of those
    // otherwise.
    _letters.Use(drawn.letterLayers);
    _emoji.Use(drawn.pictureLayers);
}

void Painter::DrawLetters(const TextLayout& text, const std::vector<Atlas::Place>& places, const Lettering& lettering,
                          Colour colour, bool hasOwnColours) {
    const auto& [place, scale, size, pixels, outline, origin, toPixels, isAtRest] = lettering;
    const float pixelSize = size / pixels;  // in the element's units
    const float texel = 1 / static_cast<float>(_letters.Size());
    const Vec2 half = Vec2(_state.width, _state.height) / 2.0f;
    // One pixel to the right and one down, in clip space. At rest the letters use these and not
    // the element's axes, so a texel falls exactly on a pixel.
    const Vec4 right{1 / half.x, 0, 0, 0}, down{0, -_state.up / half.y, 0, 0};
    const Vec4 base = _state.all[3];
    const std::uint32_t packed = Pack(colour);
    for (std::size_t i = 0; i < places.size(); ++i) {
        const Atlas::Place& picture = places[i];
        if (picture.width == 0) continue;
        const TextLayout::Letter& letter = text.Letters()[i];
        if (letter.face == Fonts::EMOJI) {
            // The pen stands on the base line at the picture's left edge.
            const Vec2 middle = place + letter.pen * scale +
                                Vec2(Fonts::EMOJI_WIDTH / 2, Fonts::EMOJI_HEIGHT / 2 - Fonts::EMOJI_TOP) * size;
            const Vec2 extent = Vec2(picture.width, picture.height) * (pixelSize / 2);
            IconLook look;
            // Emoji keep their own colours and take just the text's opacity.
            look.tint = {1, 1, 1, colour.a};
            DrawPicture(_emoji, picture, {middle, extent, 0}, isAtRest, look);
            continue;
        }
        const Vec2 extent = Vec2(picture.width, picture.height) / 2.0f;
        Instance& instance = _target->emplace_back();
        if (isAtRest) {
            const Vec2 pen{std::floor(origin.x + letter.pen.x * toPixels),
                           std::floor(origin.y + letter.pen.y * toPixels + 0.05f)};
            const Vec2 middle = pen + Vec2(picture.left, -picture.top) + extent;
            // Multiplied by w because the graphics card divides by it.
            instance.origin = {(middle.x / half.x - 1) * base.w, (1 - middle.y / half.y) * _state.up * base.w, base.z,
                               base.w};
            instance.right = right * base.w;
            instance.down = down * base.w;
            instance.size = {extent, 0, 0};
        } else {
            // While moving, the picture is placed in the element's units and stretched by
            // pixelSize, without rounding, so the letters glide smoothly.
            const Vec2 middle = place + letter.pen * scale + (Vec2(picture.left, -picture.top) + extent) * pixelSize;
            instance.origin = base + _state.all[0] * middle.x + _state.all[1] * middle.y;
            instance.right = _state.all[0];
            instance.down = _state.all[1];
            instance.size = {extent * pixelSize, 0, 0};
        }
        instance.corners = Vec4(picture.x, picture.y, picture.x + picture.width, picture.y + picture.height) * texel;
        instance.fillFirst = hasOwnColours && letter.colour >= 0
                                 ? Pack(text.Colours()[static_cast<std::size_t>(letter.colour)])
                                 : packed;
        instance.clip = _state.clip;
        instance.kind = LETTER;
        instance.layer = picture.layer;
    }
}

// With isAtRest the caller promises that the picture has exactly its size on screen; spot.half is
// then replaced by the picture's own size. Otherwise the picture is stretched to the spot.
void Painter::DrawPicture(const Atlas& atlas, const Atlas::Place& place, Spot spot, bool isAtRest,
                          const IconLook& look) {
    if (place.width == 0) return;
    const std::uint32_t kind = &atlas == &_emoji ? EMOJI : FLAT_ICON;
    Instance& instance = Add(kind, spot.centre, spot.degrees);
    instance.size = {spot.half, 0, 0};
    if (isAtRest) {
        // Pixel on pixel.
        const Vec2 half = Vec2(_state.width, _state.height) / 2.0f, extent = Vec2(place.width, place.height) / 2.0f;
        // Rounds the corner, not the middle: a picture 21 pixels wide around 100.2 starts at 89.7,
        // goes to 90, and has its middle at 100.5.
        const Vec2 middle = glm::round(ToPixels(spot.centre) - extent) + extent;
        const float w = instance.origin.w;
        instance.origin.x = (middle.x / half.x - 1) * w;
        instance.origin.y = (1 - middle.y / half.y) * _state.up * w;
        instance.right = {w / half.x, 0, 0, 0};
        instance.down = {0, -_state.up * w / half.y, 0, 0};
        instance.size = {extent, 0, 0};
    }
    const float texel = 1 / static_cast<float>(atlas.Size());
    instance.corners = Vec4(place.x, place.y, place.x + place.width, place.y + place.height) * texel;
    instance.shadow = {std::max(look.grey, _state.grey), look.mask, 0, 0};
    // The grey travels in the shadow field for the picture's own colours, so the tint is packed
    // without it.
    const float grey = std::exchange(_state.grey, 0.0f);
    instance.fillFirst = Pack(look.tint);
    _state.grey = grey;
    const auto part = [](float value) {
        return static_cast<std::uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f);
    };
    const Colour& mask = look.maskColour;
    // Packed by hand, as Pack would apply the state's tint and grey to the mask's colour.
    instance.fillSecond = part(mask.r) | part(mask.g) << 8 | part(mask.b) << 16 | part(mask.a) << 24;
    instance.layer = place.layer;
}

void Painter::DrawEmoji(const Icon::Emoji& emoji, const IconLook& look) {
    const bool isUpright = _state.isAtRest && emoji.degrees == 0;
    const float wished = PixelsFor(emoji.size, isUpright);
    // Beyond the limit the picture is stretched, which is why the last line compares pixels with
    // wished.
    const float pixels = std::min(wished, LARGEST_EMOJI);
    if (pixels < 0.5f) return;
    const Atlas::Place place = Emoji(emoji.glyph, pixels);
    if (place.width == 0) return;
    const Vec2 picture = Vec2(Fonts::EMOJI_WIDTH, Fonts::EMOJI_HEIGHT) * (emoji.size / 2);
    // The place includes its border, so the quad grows with it: 138 pixels for a picture of 136
    // give 138 / 136, and the picture itself keeps its size.
    const Vec2 border{place.width / (place.width - 2.0f), place.height / (place.height - 2.0f)};
    DrawPicture(_emoji, place, {emoji.centre, picture * border, emoji.degrees}, isUpright && pixels == wished, look);
}

// None both for an icon that was not drawn yet and for one whose layer was thrown out; the caller
// makes it anew in either case.
std::optional<Atlas::Place> Painter::FlatIcon(const FlatIconKey& key) {
    const auto found = _iconPlaces.find(key);
    if (found == _iconPlaces.end() || _flatIcons.IsGone(found->second.place.layer, found->second.version)) return {};
    _flatIcons.Use(1u << found->second.place.layer);
    return found->second.place;
}

void Painter::DrawPhoto(const Icon::Photo& photo, const IconLook& look) {
    const Rect& rect = photo.rect;
    const float largest = std::max(rect.width, rect.height);
    // The longer side is held to the limit and the other follows: 1400 by 700 pixels become 700 by
    // 350.
    const float wished = PixelsFor(largest, _state.isAtRest), unit = std::min(wished, LARGEST_ICON) / largest;
    const FlatIconKey key{photo.picture.get(), std::max(1, static_cast<int>(std::lround(rect.width * unit))),
                          std::max(1, static_cast<int>(std::lround(rect.height * unit)))};
    std::optional<Atlas::Place> place = FlatIcon(key);
    if (!place) {
        Picture picture = *photo.picture;
        for (std::size_t i = 0; i < picture.pixels.size(); ++i) {
            // i | 3 is the index of the alpha byte of the same pixel, 7 for 5. Colours are
            // multiplied by alpha because Flush blends that way, and before scaling, so that the
            // colour of clear pixels does not bleed into the edges.
            const unsigned alpha = picture.pixels[i | 3];
            if (i % 4 < 3) picture.pixels[i] = static_cast<std::uint8_t>((picture.pixels[i] * alpha + 127) / 255);
        }
        place = MakeRoom(_flatIcons, key.width, key.height, picture.Scaled(key.width, key.height).pixels.data());
        _iconPlaces[key] = {*place, _flatIcons.Version()};
    }
    const Vec2 half = Vec2(rect.width, rect.height) / 2.0f;
    const Vec2 border = Vec2(place->width, place->height) / Vec2(key.width, key.height);
    DrawPicture(_flatIcons, *place, {Vec2(rect.x, rect.y) + half, half * border, 0},
                _state.isAtRest && wished <= LARGEST_ICON, look);
}

// For a picture whose pixels change: they are copied into its place at each call. The cache goes
// by address and size, so the picture should stay where it is in memory. The pixels go in as they
// are, without the multiplying that DrawPhoto does.
void Painter::DrawLive(const Picture& picture, Rect rect) {
    if (picture.pixels.empty() || !_flatIcons.CanHold(picture.width, picture.height) || !IsVisible(rect)) return;
    // The last mark keeps this place apart from that of a still photo of the same picture.
    const FlatIconKey key{&picture, picture.width, picture.height, true};
    std::optional<Atlas::Place> place = FlatIcon(key);
    if (place) {
        _flatIcons.Replace(*place, picture.pixels.data());
    } else {
        place = MakeRoom(_flatIcons, key.width, key.height, picture.pixels.data());
        _iconPlaces[key] = {*place, _flatIcons.Version()};
    }
    const Vec2 half = Vec2(rect.width, rect.height) / 2.0f;
    const Vec2 border = Vec2(place->width, place->height) / Vec2(key.width, key.height);
    DrawPicture(_flatIcons, *place, {Vec2(rect.x, rect.y) + half, half * border, 0}, false, {});
}

// Turns the icon's units into the element's by place and scale. It serves both DrawIcon, straight
// to the window, and DrawWhole, into the atlas.
void Painter::DrawParts(const Icon& icon, Vec2 place, float scale) {
    for (const Icon::Part& part : icon.parts) {
        if (const auto* shape = std::get_if<Shape>(&part)) {
            Shape scaled = *shape;
            scaled.rect = {place.x + shape->rect.x * scale, place.y + shape->rect.y * scale, shape->rect.width * scale,
                           shape->rect.height * scale};
            // Every length has to grow along with the rectangle. Angles, and the shares where a
            // fill begins and ends, do not depend on the scale.
            for (float* length : {&scaled.corners.topLeft, &scaled.corners.topRight, &scaled.corners.bottomRight,
                                  &scaled.corners.bottomLeft, &scaled.outline, &scaled.crescent, &scaled.shadowOffset.x,
                                  &scaled.shadowOffset.y, &scaled.shadowBlur}) {
                *length *= scale;
            }
            // Not through Draw, which would round each shape by itself and shift the parts against
            // each other. DrawIcon has already put the whole icon on a whole pixel.
            DrawShape(scaled);
        } else if (const auto* ring = std::get_if<Ring>(&part)) {
            Ring scaled = *ring;
            scaled.centre = place + ring->centre * scale;
            scaled.radius *= scale;
            scaled.thickness *= scale;
            Draw(scaled);
        } else if (const auto* emoji = std::get_if<Icon::Emoji>(&part)) {
            DrawEmoji({emoji->glyph, place + emoji->centre * scale, emoji->size * scale, emoji->degrees}, {});
        } else if (const auto* photo = std::get_if<Icon::Photo>(&part)) {
            const Rect& rect = photo->rect;
            DrawPhoto({photo->picture,
                       {place.x + rect.x * scale, place.y + rect.y * scale, rect.width * scale, rect.height * scale}},
                      {});
        } else if (const auto* letters = std::get_if<Icon::Letters>(&part)) {
            const Rect bounds = letters->layout->Bounds();
            // Letters are centred by the middle of their bounds, as a layout's own origin may lie
            // elsewhere.
            const Vec2 middle = Vec2(bounds.x + bounds.width / 2, bounds.y + bounds.height / 2) * letters->scale;
            DrawText(*letters->layout, place + (letters->centre - middle) * scale, letters->scale * scale);
        }
    }
}

void Painter::Draw(const Icon& icon, Rect rect, const IconLook& look) {
    if (rect.width <= 0 || rect.height <= 0 || _state.tint.a * look.tint.a <= 0 || icon.parts.empty()) return;
    // Shadows of parts may reach out of the icon, and so does the look's own shadow, by its
    // offset.
    const Vec2 margin = Vec2(rect.width, rect.height) * ICON_MARGIN + Vec2(0, std::abs(look.shadow));
    if (!IsVisible(Vec2(rect.x, rect.y) - margin, Vec2(rect.x + rect.width, rect.y + rect.height) + margin)) return;
    const Vec2 ratio{rect.width / icon.size.x, rect.height / icon.size.y};
    // The icon is to be stretched. The transform takes the uneven part and the scale the rest: 10
    // by 10 in 40 by 20 doubles x in the transform and is drawn at scale 2.
    if (!look.keepsAspect && std::abs(ratio.x - ratio.y) > 1e-3f * ratio.x) {
        const State before = _state;
        _state.all = _state.all * Place({rect.x, rect.y}, 0, {ratio.x / ratio.y, 1});
        // Units are no longer square in pixels, so nothing may be set on whole ones.
        _state.isAtRest = false;
        DrawIcon(icon, Vec2(0), ratio.y, look);
        _state = before;
        return;
    }
    // Keeps the proportions and centres the icon: 10 by 10 in 40 by 20 is drawn at 20 by 20, moved
    // 10 to the right.
    const float scale = std::min(ratio.x, ratio.y);
    DrawIcon(icon, Vec2(rect.x, rect.y) + (Vec2(rect.width, rect.height) - icon.size * scale) / 2.0f, scale, look);
}

// Chooses between three ways. A single emoji or photo is one picture already and takes the look
// directly, a masked or translucent icon is baked by DrawWhole, and an opaque one is drawn part by
// part.
void Painter::DrawIcon(const Icon& icon, Vec2 place, float scale, const IconLook& look) {
    if (look.shadow != 0) {
        // The same icon as a flat dark mask, drawn first so that it lies underneath. It fades
        // along with the icon's own opacity.
        IconLook shadow;
        shadow.mask = 1;
        shadow.maskColour = {0, 0, 0, 0.22f};
        shadow.tint.a = look.tint.a;
        DrawIcon(icon, place + Vec2(0, look.shadow), scale, shadow);
    }
    if (icon.parts.size() == 1) {
        if (const auto* emoji = std::get_if<Icon::Emoji>(&icon.parts.front())) {
            DrawEmoji({emoji->glyph, place + emoji->centre * scale, emoji->size * scale, emoji->degrees}, look);
            return;
        }
    }
    if (icon.parts.size() == 1 && std::holds_alternative<Icon::Photo>(icon.parts.front())) {
        const auto& photo = std::get<Icon::Photo>(icon.parts.front());
        // A photo on its own fills the whole icon; its own rectangle is not used here.
        DrawPhoto({photo.picture, {place.x, place.y, icon.size.x * scale, icon.size.y * scale}}, look);
        return;
    }
    // Parts lie over each other, which would show through.
    if (look.mask > 0 || _state.tint.a * look.tint.a < 1) {
        DrawWhole(icon, place, scale, look);
        return;
    }
    // The parts read tint and grey from the state, so the look is put there for them and taken out
    // again afterwards.
    const Colour tint = std::exchange(_state.tint, _state.tint * look.tint);
    const float grey = std::exchange(_state.grey, std::max(_state.grey, look.grey));
    DrawParts(icon, OnWholePixel(place), scale);
    _state.tint = tint;
    _state.grey = grey;
}

// Bakes the icon into the atlas once and then draws it as a single picture, so opacity and mask
// apply to the whole. The key is the icon's address and its size in pixels, so other looks of that
// size share the bake.
void Painter::DrawWhole(const Icon& icon, Vec2 place, float scale, const IconLook& look) {
    const float margin = ICON_MARGIN * std::max(icon.size.x, icon.size.y);
    const Vec2 size = icon.size + 2 * margin;
    const float largest = std::max(size.x, size.y) * scale;
    const float wished = PixelsFor(largest, _state.isAtRest);
    const float unit = std::min(wished, LARGEST_ICON) / largest * scale;  // pixels for one unit of the icon
    const FlatIconKey key{&icon, std::max(1, static_cast<int>(std::ceil(size.x * unit))),
                          std::max(1, static_cast<int>(std::ceil(size.y * unit)))};
    // Half of the place with its border of one pixel on each side, turned back from pixels into
    // the element's units.
    const Vec2 extent = Vec2(key.width + 2, key.height + 2) / (2 * unit) * scale;
    // The corner lies on a whole pixel, the icon where it is drawn without this detour.
    const bool isAtRest = _state.isAtRest && wished <= LARGEST_ICON;

    Atlas::Place kept;
    if (const auto found = FlatIcon(key)) {
        kept = *found;
    } else {
        // Before the bake is recorded, as making room may flush and empty the atlas.
        kept = MakeRoom(_flatIcons, key.width, key.height, nullptr);
        _iconPlaces[key] = {kept, _flatIcons.Version()};
        const State before = _state;
        // A fresh state, so that the caller's tint, grey and clip do not get into the kept
        // picture. DrawPicture applies them each time it is shown.
        _state = {};
        _state.width = kept.width;
        _state.height = kept.height;
        _state.up = -1;
        // Flipped, so that the first row in the texture is the top one, as in pictures that are
        // uploaded. The state's up of -1 tells ToPixels and SetTransform about it.
        Mat4 canvas = FlatCanvas({0, 0, static_cast<float>(kept.width), static_cast<float>(kept.height)});
        canvas[1][1] *= -1;
        canvas[3][1] *= -1;
        SetCanvas(canvas);
        _target = &_bakeInstances;
        // Recorded before the parts, since a letter among them may need room and flush in the
        // middle. Flush looks for the unfinished bake at the end of this list.
        _bakes.push_back({kept, _bakeInstances.size(), 0});
        // One pixel in for the border, and the margin for shadows.
        DrawParts(icon, Vec2(margin * unit + 1), unit);
        _bakes.back().end = _bakeInstances.size();
        _target = &_instances;
        _state = before;
    }
    // The picture is a little larger than the icon, as it has whole pixels.
    const Vec2 corner = place - Vec2(margin + 1 / unit) * scale;
    DrawPicture(_flatIcons, kept, {corner + extent, extent, 0}, isAtRest, look);
}

// Between two flushes clips are just added, so an equal number means that nothing is new. Whoever
// clears or renumbers the list has to set _sentClips to zero.
void Painter::SendClips() {
    if (_sentClips == _clips.size()) return;
    glBindBuffer(GL_UNIFORM_BUFFER, _clipBuffer);
    // In new memory: the last picture may not be ready yet, and would be waited for.
    glBufferData(GL_UNIFORM_BUFFER, MOST_CLIPS * sizeof(Clip), nullptr, GL_DYNAMIC_DRAW);
    glBufferSubData(GL_UNIFORM_BUFFER, 0, static_cast<GLsizeiptr>(_clips.size() * sizeof(Clip)), _clips.data());
    _sentClips = _clips.size();
}

// Picks the shader program for an instance: large ones get one made for their kind, small ones the
// common one, so that they do not break up a run.
PainterPrograms::Work Painter::WorkFor(const Instance& instance, Vec2 viewport) const {
    // Another call costs about as much as what so many pixels save.
    constexpr float LEAST_PIXELS = 6000;
    const Vec4 &right = instance.right, &down = instance.down;
    const float w = std::max(std::abs(instance.origin.w), 1e-6f);
    // The area in pixels. Half sizes leave out a factor of 4, and clip space, two units wide and
    // high, brings it back: a rectangle of 100 by 60 gives 6000.
    const float pixels = std::abs(right.x * down.y - right.y * down.x) / (w * w) * instance.size.x * instance.size.y *
                         viewport.x * viewport.y;
    if (!_programs.IsSplit() || pixels < LEAST_PIXELS) return ALL;
    // No outline, no crescent and no visible shadow; the top byte of a packed colour is its
    // opacity.
    const bool isPlain = instance.size.z == 0 && instance.size.w == 0 && instance.shadowColour >> 24 == 0;
    return instance.kind == SHAPE && isPlain ? PLAIN : static_cast<PainterPrograms::Work>(instance.kind);
}

// Flush must have bound the vertex array. Instances are drawn in their order, because later ones
// lie over earlier ones; only neighbours with the same program share a call.
void Painter::DrawInstances(const Instance* first, std::size_t count, Vec2 viewport) {
    glBindBuffer(GL_ARRAY_BUFFER, _instanceBuffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(count * sizeof(Instance)), first, GL_STREAM_DRAW);
    for (std::size_t begin = 0, end; begin < count; begin = end) {
        const PainterPrograms::Work work = WorkFor(first[begin], viewport);
        for (end = begin + 1; end < count && WorkFor(first[end], viewport) == work;) ++end;
        _programs.Use(work, viewport);
        const auto place = [&](unsigned attribute) {
            // The run's start goes into the pointers, so they are set again for each run. An
            // Instance has to be nine blocks as large as a Vec4, seven of floats and then two of
            // integers.
            return reinterpret_cast<const void*>(begin * sizeof(Instance) + attribute * sizeof(Vec4));
        };
        for (unsigned i = 0; i < 7; ++i) glVertexAttribPointer(i, 4, GL_FLOAT, GL_FALSE, sizeof(Instance), place(i));
        for (unsigned i = 7; i < 9; ++i) glVertexAttribIPointer(i, 4, GL_UNSIGNED_INT, sizeof(Instance), place(i));
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(end - begin));
    }
    ++_frame.drawCalls;
    _frame.elements += static_cast<int>(count);
}

// Draws and empties both lists, the bakes first, as the window's instances show the pictures they
// make. It may be called in the middle of a bake, which then goes on with an empty list.
void Painter::Flush() {
    const bool isBaking = _target == &_bakeInstances;
    if (isBaking) _bakes.back().end = _bakeInstances.size();
    if (_instances.empty() && _bakes.empty()) return;

    glBindVertexArray(_vertices);
    glEnable(GL_BLEND);
    glBlendEquation(GL_FUNC_ADD);
    // For colours already multiplied by their alpha.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    const auto bind = [](unsigned unit, unsigned texture) {
        glActiveTexture(GL_TEXTURE0 + unit);
        glBindTexture(GL_TEXTURE_2D_ARRAY, texture);
    };
    bind(1, _emoji.Texture());
    glActiveTexture(GL_TEXTURE3);
    glBindTexture(GL_TEXTURE_2D, _worldDepths ? _worldDepths : _noDepths);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, _clipBuffer);

    if (!_bakes.empty()) {
        // A texture must not be read while it is drawn into, so the icon atlas is unbound until
        // the bakes are done.
        bind(2, 0);  // it is drawn into
        bind(0, _letters.Texture());
        glBindFramebuffer(GL_FRAMEBUFFER, _bakeTarget);
        glEnable(GL_SCISSOR_TEST);
        glClearColor(0, 0, 0, 0);
        for (Bake& bake : _bakes) {
            const Atlas::Place& place = bake.place;
            glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, _flatIcons.Texture(), 0, place.layer);
            glViewport(place.x, place.y, place.width, place.height);
            glScissor(place.x, place.y, place.width, place.height);
            // Once for each bake: after a flush in the middle, a second clearing would wipe the
            // parts already drawn. The scissor keeps it off the neighbours in the same layer.
            if (!bake.isCleared) glClear(GL_COLOR_BUFFER_BIT);
            bake.isCleared = true;
            if (bake.end > bake.begin)
                DrawInstances(&_bakeInstances[bake.begin], bake.end - bake.begin, {place.width, place.height});
        }
        glDisable(GL_SCISSOR_TEST);
        glBindFramebuffer(GL_FRAMEBUFFER, _framebuffer);
        // One that is still being recorded goes on afterwards.
        _bakes.erase(_bakes.begin(), _bakes.end() - (isBaking ? 1 : 0));
        // The instance list starts again from empty, so the rest of this bake begins at 0.
        if (isBaking) _bakes.front().begin = 0;
        _bakeInstances.clear();
    }
    if (!_instances.empty()) {
        // Before drawing, as these instances point to clips by index.
        SendClips();
        bind(2, _flatIcons.Texture());
        bind(0, _letters.Texture());
        // The bakes have changed the viewport to their own places.
        glViewport(0, 0, _viewportWidth, _viewportHeight);
        DrawInstances(_instances.data(), _instances.size(), {_viewportWidth, _viewportHeight});
        _instances.clear();
    }
    glActiveTexture(GL_TEXTURE0);
    glDisable(GL_BLEND);
    glBindVertexArray(0);
    glUseProgram(0);
}
