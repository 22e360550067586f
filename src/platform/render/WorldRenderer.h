#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>

#include "platform/base/Colour.h"
#include "platform/base/Enum.h"
#include "platform/render/CameraView.h"
#include "platform/render/Model.h"
#include "platform/render/WorldLight.h"

/// How a thing covers what lies behind it.
/// MASKED leaves out a share of the pixels, which needs no order and costs no more than OPAQUE.
ENUM(BlendMode, OPAQUE, MASKED, BLENDED, ADDITIVE)

/// A flat picture that always faces the camera: the stuff of steam, sparks and fireworks.
struct ParticleQuad {
    MEMBER_ENUM(Shape, DOT, SOFT, STAR, STREAK, PAPER, HEART)
    Vec3 at{0};
    /// Width and height in metres.
    Vec2 size{0.1f};
    /// Clockwise on the screen, in degrees.
    float turn = 0;
    Colour colour;
    Shape shape = Shape::DOT;
    /// Higher ones lie on lower ones; within one order the farther ones come first.
    int order = 0;
};

/// Draws the world. Whoever shows something adds it once and then only tells what changes.
/// Needs a current OpenGL ES 3 context for its whole life, and models that outlive it.
class WorldRenderer {
public:
    struct Quality {
        /// Samples a pixel, for smooth edges. With one alone they are smoothed afterwards, which is a little blurred.
        int samples = 4;
        /// Across, in texels; 0 for a world without sun shadows.
        int shadowSize = 1024;
        /// 2, 4 or 16. Twice the size with 16 is as soft and hardly finer.
        int shadowTaps = 4;
        /// Of the drawn picture against the shown one.
        float resolution = 1;
        /// How many pixels a surface may lie beside the right one, so that fewer triangles do.
        float tolerance = 0.5f;
        /// A factor on the resolution while the camera moves.
        float movingResolution = 1;
        /// The shadows of what moves are drawn anew with every so many pictures.
        int picturesForShadows = 1;
        /// Whether shadows, and things that are far enough for the tolerance, come from the rough meshes.
        bool allowsRough = false;

        static Quality ForWeakDevices() { return {.samples = 2, .resolution = 0.75f}; }
        /// What the machine can do; needs a current context. Without a graphics card samples cost most.
        static Quality ForThisMachine(bool isWeak = false);
    };

    /// Names one added thing. An empty or outdated one is harmless everywhere.
    struct Id {
        std::uint32_t index = 0, age = 0;
        explicit operator bool() const { return age != 0; }
    };

    /// What may differ between things of one model.
    struct Look {
        /// Multiplies all colours; its alpha is the opacity.
        Colour tint;
        /// Instead of the model's own colours for the shapes that can be dyed.
        std::array<std::optional<Colour>, 2> dyes;
        /// A band of light that runs over the thing, 0 to 1.
        float glimmer = 0;
        /// How far everything turns white, 0 to 1.
        float whiteness = 0;
        /// How often the pattern of the shapes that have one is repeated, across and down, against its own measure.
        Vec2 tiling{1};
        BlendMode blendMode = BlendMode::OPAQUE;

        bool operator==(const Look&) const = default;
    };
    struct Options {
        Look look;
        /// Stands still: it is merged with its neighbours, so moving or dyeing it is slow.
        bool isStatic = false;
        bool throwsShadow = true;
    };

    struct Statistics {
        int drawCalls = 0;
        std::size_t triangles = 0, shadowTriangles = 0;
        /// Sorting out what is seen and sending what has changed.
        double prepareMilliseconds = 0;
    };

    explicit WorldRenderer(const Quality& quality);
    ~WorldRenderer();
    WorldRenderer(const WorldRenderer&) = delete;
    WorldRenderer& operator=(const WorldRenderer&) = delete;

    Id Add(const Model& model, const Mat4& at, const Options& options);
    Id Add(const Model& model, const Mat4& at) { return Add(model, at, Options()); }
    void Remove(Id id);
    void Move(Id id, const Mat4& at);
    /// Places the parts of a figure; the matrices lie in the order of its joints.
    void MoveJoints(Id id, std::span<const Mat4> joints);
    void Dress(Id id, const Look& look);
    void Show(Id id, bool isShown);
    /// Removes all things, and lets go of all models.
    void Clear();

    /// For the next picture only.
    void DrawOnce(const Model& model, const Mat4& at, const Look& look);
    void DrawOnce(std::span<const ParticleQuad> quads);

    /// Draws into the framebuffer, between these pixels (from its bottom left corner).
    void Draw(const CameraView& camera, const WorldLight& light, int x, int y, int width, int height,
              unsigned framebuffer = 0);

    /// Of the last picture.
    const Statistics& LastPicture() const;
    /// How far away everything in it is, from 0 to 1: a texture as large as the picture.
    unsigned DepthTexture() const;
    void SetQuality(const Quality& quality);

private:
    class Impl;
    std::unique_ptr<Impl> _impl;
};
