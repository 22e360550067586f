#pragma once

#include <string_view>

#include "platform/base/Enum.h"
#include "platform/io/Files.h"
#include "platform/render/ModelLibrary.h"
#include "platform/render/WorldRenderer.h"

class Camera;
class ModelRenderer;
class ParticleEffect;

/// How much work a picture may be.
ENUM(QualityLevel, LOW, HIGH)

/// Draws what the renderers and particle effects of all scenes show. Until it is opened nothing is drawn or built, and
/// those components cost next to nothing.
class WorldView {
public:
    struct Options {
        WorldRenderer::Quality quality;
        /// Where built models are kept from one start to the next.
        Files::Path cacheFolder = Files::CacheFolder();
    };

    /// Needs a current OpenGL ES 3 context until Close or the end of the run.
    static void Open(const Options& options);
    /// As good as the machine can, at the present level.
    static void Open();
    static void Close();
    static bool IsOpen();
    static const WorldRenderer::Quality& Quality();
    static void SetQuality(const WorldRenderer::Quality& quality);
    /// HIGH until somebody says otherwise. Can be asked and set before the world is opened.
    static QualityLevel Level();
    static void SetLevel(QualityLevel level);

    /// What the camera in use sees, in its part of the window. False when there is no camera, and nothing was drawn.
    static bool Draw();
    /// The same for another camera, or into another picture.
    static void Draw(const Camera& camera, unsigned framebuffer = 0);
    /// Another copy of a model, for the next picture only.
    static void DrawOnce(std::string_view model, const Mat4& at, const WorldRenderer::Look& look = {});
    static const WorldRenderer::Statistics& LastPicture();
    /// How far away everything in the last picture is; 0 when there is none.
    static unsigned DepthTexture();

    /// Builds a model when it is first asked for one.
    static ModelLibrary& Models();
    /// Frees the models that nothing shows now. They are read again when they are needed.
    static void UnloadUnusedModels();

private:
    friend class ModelRenderer;
    friend class ModelTheme;
    friend class ParticleEffect;
    struct State;

    static State& Current();
    static void Add(ModelRenderer& renderer);
    static void Remove(ModelRenderer& renderer);
    /// A model without a recipe is one error line, also when nothing is drawn.
    static void Check(std::string_view model);
    static void OnThemeChanged();
    static void Add(ParticleEffect& effect);
    static void Remove(ParticleEffect& effect);
    static void Update(const Camera& camera);
};
