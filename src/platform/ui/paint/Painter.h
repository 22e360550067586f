#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "platform/ui/paint/Atlas.h"
#include "platform/ui/paint/Icons.h"
#include "platform/ui/paint/PainterPrograms.h"
#include "platform/ui/paint/Shape.h"
#include "platform/ui/paint/TextLayout.h"

/// Draws shapes, texts and icons in the order of the calls, as few draw calls as can be. See README.md beside this
/// file.
class Painter {
public:
    /// Needs a current OpenGL ES 3 context for its whole life.
    Painter();
    ~Painter();
    Painter(const Painter&) = delete;
    Painter& operator=(const Painter&) = delete;

    /// All drawing until End goes into the framebuffer that is bound now, of this size in pixels. Nothing is cleared.
    /// A full canvas as large as the framebuffer, no transform, no tint and no clip are set.
    /// Where the world was drawn below, the texture tells how far away everything is there; 0: there is none.
    void Begin(int width, int height, unsigned worldDepths = 0);
    void End();

    /// How canvas units become clip space: FlatCanvas, or the view-projection of a camera times the canvas's own place
    /// in the world. Text is crisp where one canvas unit of a flat canvas is drawn unscaled.
    void SetCanvas(const Mat4& canvasToClip);
    /// Shows this part of a canvas in the whole framebuffer, y down.
    static Mat4 FlatCanvas(Rect shown);

    /// Where the next elements stand on the canvas. Their own x runs right, their y down.
    void SetTransform(const Mat4& elementToCanvas);
    /// An element's origin at a place, turned clockwise and scaled about it.
    static Mat4 Place(Vec2 place, float degrees = 0, Vec2 scale = Vec2(1));

    /// Multiplies the colours of all that follows; its alpha fades it.
    void SetTint(Colour tint) { _state.tint = tint; }
    /// 1 takes the colour out of all that follows.
    void SetGrey(float grey) { _state.grey = grey; }

    /// Only what lies in this rectangle of the present element, and in the clips around it, is seen from now on.
    void PushClip(Rect rect, Corners corners = {});
    /// For a canvas that stands in the world: only what no thing of the world stands before is seen from now on.
    void PushWorldClip();
    void PopClip();

    void Draw(const Shape& shape);
    void Draw(const Ring& ring);
    void Draw(const TextLayout& text, Vec2 place = Vec2(0));
    /// In the middle of the rectangle, as large as fits.
    void Draw(const Icon& icon, Rect rect, const IconLook& look = {});
    /// A picture whose pixels change all the time, such as a video's, stretched over the rectangle. Its colours are
    /// multiplied by their alpha, and no side is longer than LARGEST_LIVE_PICTURE.
    void DrawLive(const Picture& picture, Rect rect);
    static constexpr int LARGEST_LIVE_PICTURE = 1022;

    /// Whether anything drawn in this rectangle of the present element could be seen. Drawing checks that itself; ask
    /// before walking through many elements.
    bool IsVisible(Rect rect) const;

    /// Of the last frame.
    struct Figures {
        /// How often elements were sent to be drawn, and how many.
        int drawCalls = 0, elements = 0;
        /// Glyphs, emoji and icons that were not at hand.
        int made = 0;
    };
    const Figures& LastFrame() const { return _lastFrame; }

private:
    // As the vertex shader reads it.
    struct Instance {
        Vec4 origin, right, down;
        Vec4 corners;   // pictures and glyphs: where in the texture
        Vec4 size;      // half width and height, outline, crescent
        Vec4 gradient;  // way, start, shadow's softness
        Vec4 shadow;    // offset; pictures: grey, mask
        std::uint32_t fillFirst, fillSecond, outlineColour, crescentColour;
        std::uint32_t shadowColour;
        std::int32_t clip;
        std::uint32_t kind, layer;
    };
    struct Clip {
        Vec4 rows[3];
        Vec4 corners;
        /// The clip around it; above 0: not the rectangle counts, but what stands before it in the world.
        Vec4 parent;
    };
    /// In pixels, y down.
    struct Bounds {
        float left, top, right, bottom;
    };
    struct OpenClip {
        std::int32_t index;
        Bounds bounds;
    };
    struct State {
        int width = 0, height = 0;
        Mat4 canvas{1}, all{1};
        /// No perspective: lengths are the same everywhere on the element.
        bool isFlat = true;
        /// Neither turned nor scaled against its canvas: letters may stand on whole pixels.
        bool isAtRest = true;
        float canvasPixels = 1, pixels = 1;  // for one unit
        /// -1 where the first line of the target is the top one.
        float up = 1;
        Colour tint{};
        float grey = 0;
        std::int32_t clip = -1;
    };
    /// An icon that is drawn into the atlas as a whole, because it is seen through or masked.
    struct Bake {
        Atlas::Place place;
        std::size_t begin, end;
        bool isCleared = false;
    };
    struct Kept {
        Atlas::Place place;
        std::uint32_t version;
    };
    struct FlatIconKey {
        /// An icon, or a picture.
        const void* icon;
        int width, height;
        bool isLive = false;
        bool operator==(const FlatIconKey&) const = default;
    };
    struct FlatIconHash {
        std::size_t operator()(const FlatIconKey& key) const {
            const auto width = static_cast<std::size_t>(key.width), height = static_cast<std::size_t>(key.height);
            return std::hash<const void*>()(key.icon) ^ width * 73856093 ^ height * 19349663;
        }
    };

    Instance& Add(std::uint32_t kind, Vec2 centre, float degrees = 0);
    std::uint32_t Pack(Colour colour) const;
    bool IsVisible(Vec2 low, Vec2 high) const;
    Vec2 ToPixels(Vec2 place) const;
    float PixelsFor(float size, bool isAtRest) const;
    /// The nearest one, while the element is neither turned nor scaled.
    Vec2 OnWholePixel(Vec2 place) const;

    void DrawShape(const Shape& shape);
    void DrawText(const TextLayout& text, Vec2 place, float scale);
    /// How the letters of a text are drawn at its present place.
    struct Lettering {
        Vec2 place;
        float scale;
        float size;  // in the element's units
        float pixels = 0, outline = 0;
        /// Where the pen starts, in pixels.
        Vec2 origin{0};
        float toPixels = 1;
        bool isAtRest = false;
    };
    Lettering LetteringFor(const TextLayout& text, Vec2 place, float scale) const;
    /// Sees to it that the atlases hold all of them. The text remembers where.
    void FindLetters(const TextLayout& text, const Lettering& lettering);
    void Find(std::vector<Atlas::Place>& places, const TextLayout& text, const Lettering& lettering, float outline);
    void DrawLetters(const TextLayout& text, const std::vector<Atlas::Place>& places, const Lettering& lettering,
                     Colour colour, bool hasOwnColours);
    void DrawEmoji(const Icon::Emoji& emoji, const IconLook& look);
    void DrawPhoto(const Icon::Photo& photo, const IconLook& look);
    void DrawParts(const Icon& icon, Vec2 place, float scale);
    void DrawIcon(const Icon& icon, Vec2 place, float scale, const IconLook& look);
    void DrawWhole(const Icon& icon, Vec2 place, float scale, const IconLook& look);
    struct Spot {
        Vec2 centre, half;  // in the element's units, with the picture's empty border
        float degrees;
    };
    void DrawPicture(const Atlas& atlas, const Atlas::Place& place, Spot spot, bool isAtRest, const IconLook& look);

    Atlas::Place Glyph(Fonts::Face face, std::uint32_t id, float pixels, float outline, int phase);
    Atlas::Place Emoji(std::uint32_t id, float pixels);
    std::optional<Atlas::Place> FlatIcon(const FlatIconKey& key);
    Atlas::Place MakeRoom(Atlas& atlas, int width, int height, const std::uint8_t* pixels);

    void Flush();
    PainterPrograms::Work WorkFor(const Instance& instance, Vec2 viewport) const;
    void DrawInstances(const Instance* first, std::size_t count, Vec2 viewport);
    void SendClips();

    State _state;
    std::vector<Instance> _instances, _bakeInstances;
    std::vector<Instance>* _target = &_instances;
    std::vector<Clip> _clips;
    std::size_t _sentClips = 0;
    std::vector<OpenClip> _openClips;
    std::vector<Bake> _bakes;

    Atlas _letters{Atlas::Format::COVERAGE, 1024, 16};
    Atlas _emoji{Atlas::Format::COLOUR, 1024, 16};
    Atlas _flatIcons{Atlas::Format::COLOUR, 1024, 8};
    std::unordered_map<std::uint64_t, Kept> _glyphPlaces, _emojiPlaces;
    std::unordered_map<FlatIconKey, Kept, FlatIconHash> _iconPlaces;
    unsigned _iconsRun = 0;

    PainterPrograms _programs;
    unsigned _vertices = 0, _instanceBuffer = 0, _clipBuffer = 0, _bakeTarget = 0;
    unsigned _framebuffer = 0, _worldDepths = 0;
    /// Stands in where there is no world: without any texture there, the start would build the programs twice.
    unsigned _noDepths = 0;
    int _viewportWidth = 1, _viewportHeight = 1;
    Figures _frame, _lastFrame;
};
