/*
 * Keeps lists of model renderers and particle effects, and draws them through one WorldRenderer
 * while a picture is open. Components enter and leave the lists by Add and Remove. Draw first
 * calls Update, which loads new models in one batch, lets the renderers bring the picture up to
 * date and gathers the particles as quads; only then is the picture drawn. All functions share one
 * State for each run. Renderers must forget the picture before it is cleared or destroyed.
 */
#include "platform/world/WorldView.h"

#include <memory>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/object/SceneObject.h"
#include "platform/world/Camera.h"
#include "platform/world/DebugShapes.h"
#include "platform/world/LightSettings.h"
#include "platform/world/ModelRenderer.h"
#include "platform/world/ModelTheme.h"
#include "platform/world/ParticleEffect.h"

struct WorldView::State {
    std::vector<ModelRenderer*> renderers;
    std::vector<ParticleEffect*> effects;
    std::unique_ptr<ModelLibrary> models;
    /// Only while open. Goes before the models that it draws.
    std::unique_ptr<WorldRenderer> picture;
    std::unique_ptr<FlatPainter> debugPainter;
    // Emptied and filled again by each Update, as is the list below. As members they keep their
    // storage from one picture to the next.
    std::vector<ParticleQuad> quads;
    std::vector<std::string> wanted;
    Files::Path cacheFolder;
    WorldRenderer::Quality quality;
    QualityLevel level = QualityLevel::HIGH;
};

WorldView::State& WorldView::Current() {
    static PerRun<State> state;
    return state;
}

ModelLibrary& WorldView::Models() {
    State& state = Current();
    if (!state.models)
        state.models = std::make_unique<ModelLibrary>(
            ModelLibrary::Options{.dataFolder = Files::DataFolder(), .cacheFolder = state.cacheFolder});
    return *state.models;
}

void WorldView::Open(const Options& options) {
    Close();
    State& state = Current();
    // The library may be older than this call, as Check makes it while the world is closed. So the
    // folder is handed to it here and not only when it is made.
    Models().KeepIn(options.cacheFolder);
    state.quality = options.quality;
    state.picture = std::make_unique<WorldRenderer>(options.quality);
}

void WorldView::Open() { Open({.quality = WorldRenderer::Quality::ForThisMachine(Level() == QualityLevel::LOW)}); }

QualityLevel WorldView::Level() { return Current().level; }
// The level is kept while the world is closed, for the Open without options to read. While it is
// open, a new level replaces the whole quality, also one given to SetQuality.
void WorldView::SetLevel(QualityLevel level) {
    if (Level() == level) return;
    Current().level = level;
    if (IsOpen()) SetQuality(WorldRenderer::Quality::ForThisMachine(level == QualityLevel::LOW));
}

void WorldView::Close() {
    State& state = Current();
    if (!state.picture) return;
    // Forget takes the picture itself, so it has to run before the reset.
    for (ModelRenderer* renderer : state.renderers) renderer->Forget(*state.picture);
    state.picture.reset();
    state.debugPainter.reset();
}

bool WorldView::IsOpen() { return Current().picture != nullptr; }

const WorldRenderer::Quality& WorldView::Quality() { return Current().quality; }

void WorldView::SetQuality(const WorldRenderer::Quality& quality) {
    Current().quality = quality;
    if (IsOpen()) Current().picture->SetQuality(quality);
}

void WorldView::UnloadUnusedModels() {
    State& state = Current();
    // The picture holds the meshes of all that it has ever drawn, so it begins anew.
    if (state.picture) {
        for (ModelRenderer* renderer : state.renderers) renderer->Forget(*state.picture);
        state.picture->Clear();
    }
    std::vector<std::string> shown;
    // Resolved through the theme just as in Update, so that these are the names under which the
    // models were loaded.
    for (const ModelRenderer* renderer : state.renderers) shown.push_back(ModelTheme::Resolve(renderer->_model));
    Models().UnloadAllBut(shown);
}

void WorldView::Add(ModelRenderer& renderer) {
    State& state = Current();
    renderer._index = state.renderers.size();
    state.renderers.push_back(&renderer);
    Check(renderer._model);
}

// Takes the same time however long the list is: the last renderer moves into the gap. When A
// leaves A, B, C, then C goes to place 0 and its _index becomes 0. If the renderer is itself the
// last, it is written onto itself and then popped. It must be in the list, and _index must be
// right.
void WorldView::Remove(ModelRenderer& renderer) {
    State& state = Current();
    ModelRenderer* last = state.renderers.back();
    state.renderers[renderer._index] = last;
    last->_index = renderer._index;
    state.renderers.pop_back();
    if (state.picture) renderer.Forget(*state.picture);
}

void WorldView::Check(std::string_view model) {
    // While the world is open, Update loads the models through the library, so a check of its own
    // is made only while it is closed.
    if (!model.empty() && !IsOpen()) Models().Check(model);
}

void WorldView::OnThemeChanged() {
    // Only marks them. The next Update resolves the names by the new theme and loads what is
    // wanted in one go.
    for (ModelRenderer* renderer : Current().renderers) renderer->_hasNewModel = true;
}

void WorldView::Add(ParticleEffect& effect) { Current().effects.push_back(&effect); }
void WorldView::Remove(ParticleEffect& effect) { std::erase(Current().effects, &effect); }

// Needs an open picture, which Draw has tested before it calls this.
void WorldView::Update(const Camera& camera) {
    State& state = Current();
    // All new models at once: they are built on all cores.
    state.wanted.clear();
    for (const ModelRenderer* renderer : state.renderers) {
        if (renderer->_hasNewModel && !renderer->_model.empty())
            state.wanted.push_back(ModelTheme::Resolve(renderer->_model));
    }
    if (!state.wanted.empty()) Models().Load(state.wanted);
    // After the load, so that the renderers find their new models in the library.
    for (ModelRenderer* renderer : state.renderers) renderer->Update(*state.picture, Models());

    state.quads.clear();
    // The conjugate of a unit quaternion is its inverse: it turns directions of the world into
    // those of the camera.
    const Quat view = glm::conjugate(camera.Object().Rotation());
    for (const ParticleEffect* effect : state.effects) {
        if (!effect->_isOnCanvas) effect->Collect(effect->Object().WorldMatrix(), view, state.quads);
    }
    state.picture->DrawOnce(state.quads);
}

void WorldView::Draw(const Camera& camera, unsigned framebuffer) {
    if (!IsOpen()) return;
    Update(camera);
    const Rect viewport = camera.Viewport();
    // Rounds to the nearest whole pixel, halves away from zero: 100.4 gives 100 and 100.5 gives
    // 101.
    const auto pixel = [](float at) { return static_cast<int>(std::lround(at)); };
    Current().picture->Draw(camera.View(), LightSettings::InUse(), pixel(viewport.x), pixel(viewport.y),
                            pixel(viewport.width), pixel(viewport.height), framebuffer);
    if (DebugShapes::IsEmpty() || !DebugShapes::FindShader()) return;
    std::unique_ptr<FlatPainter>& painter = Current().debugPainter;
    // Made when there is first something to show, and kept until Close.
    if (!painter) painter = std::make_unique<FlatPainter>(DebugShapes::SHADER_NAME, DebugShapes::ShaderSource());
    painter->Draw(camera.View(), viewport, DebugShapes::Triangles(), DebugShapes::Lines());
}

bool WorldView::Draw() {
    const Ref<Camera> camera = Camera::Main();
    if (!camera || !IsOpen()) return false;
    Draw(*camera);
    return true;
}

void WorldView::DrawOnce(std::string_view model, const Mat4& at, const WorldRenderer::Look& look) {
    if (IsOpen()) Current().picture->DrawOnce(Models().Get(model), at, look);
}

unsigned WorldView::DepthTexture() { return IsOpen() ? Current().picture->DepthTexture() : 0; }

const WorldRenderer::Statistics& WorldView::LastPicture() {
    // The result is a reference, so the empty statistics must outlive the call.
    static const WorldRenderer::Statistics none;
    return IsOpen() ? Current().picture->LastPicture() : none;
}
