/*
 * Keeps a list of placed things, sorts them into instance batches or a merged still world, and
 * draws them with sun shadows, backdrop, ground shades, blended things and particles. Adding,
 * moving and dressing only change instances, batches and flags; Draw gathers those changes first
 * and then decides whether a new picture is needed or the last one can be copied again. A thing
 * and its batches point at each other by index, so both sides must change together. Still shadows,
 * moving shadows and the picture build on one another in that order, and some passes rely on GL
 * state that an earlier one left.
 */
#include "platform/render/WorldRenderer.h"

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <unordered_map>

#include "platform/render/Backdrop.h"
#include "platform/render/DrawCounter.h"
#include "platform/render/DrawTarget.h"
#include "platform/render/FigureMesh.h"
#include "platform/render/GlProgram.h"
#include "platform/render/InstanceBatch.h"
#include "platform/render/JointTexture.h"
#include "platform/render/MergedMesh.h"
#include "platform/render/ParticlePainter.h"
#include "platform/render/StillWorld.h"
#include "platform/render/SunShadow.h"
#include "platform/render/WorldShaders.h"

using namespace render;

namespace {
/// How much farther a figure may reach out than it does at rest.
constexpr float FIGURE_REACH = 1.5f;
/// Of which batches rest.
constexpr std::uint64_t PICTURES_BETWEEN_REVIEWS = 30;
/// In which the band of light runs over things that glimmer.
constexpr Vec4 BAND_DIRECTION{1, 0.7f, 0.3f, 0};

using Kind = InstanceBatch::Kind;
}  // namespace

// A shown thing is held by batches through its places and, if merged, by the still world through
// its zone; a hidden or removed one is held by neither. Enter and Leave lead between these states,
// and what cannot be changed in place goes through both.
class WorldRenderer::Impl {
public:
    explicit Impl(const Quality& quality)
        : _shades{ShadeDisc::MakeMesh(false), ShadeDisc::MakeMesh(true)},
          _roughShades{ShadeDisc::MakeMesh(false, true), ShadeDisc::MakeMesh(true, true)},
          _shadeProgram("shade", WorldShaders::SHADE_VERTEX, WorldShaders::SHADE_FRAGMENT) {
        SetQuality(quality);
    }

    void SetQuality(const Quality& quality) {
        _quality = quality;
        // The number of shadow taps is compiled into these programs, so they must be built anew.
        // The depth programs hold nothing of the quality and stay.
        _bodyPrograms.clear();
        _shadow.SetSize(quality.shadowSize);
        for (DrawTarget& target : _targets) target.SetSamples(quality.samples);
        _hasStillShadowChanged = true;
        // An empty record has width 0, which no drawn picture has, so the next Draw cannot reuse
        // the old picture.
        _last = {};
    }

    // Reuses the slot freed last, or appends one. Only the address of the model is kept, here and
    // in the mesh finders of the batches, so it must stay valid until Clear, even after Remove.
    Id Add(const Model& model, const Mat4& at, const Options& options) {
        std::uint32_t index;
        if (_free.empty()) {
            index = static_cast<std::uint32_t>(_things.size());
            _things.emplace_back();
        } else {
            index = _free.back();
            _free.pop_back();
        }
        Thing& thing = _things[index];
        // A fresh age for each use of a slot outdates older Ids: if slot 3 was given out with age
        // 7 and comes back with 12, {3, 7} finds nothing.
        thing.age = ++_lastAge;
        thing.model = &model;
        thing.at = at;
        thing.options = options;
        thing.isShown = true;
        Enter(index);
        return {index, thing.age};
    }

    void Remove(Id id) {
        Thing* thing = Find(id);
        if (!thing) return;
        // Leave needs the places that the thing still knows. Age 0 then makes a second Remove find
        // nothing, so a slot cannot land in _free twice.
        Leave(id.index);
        thing->age = 0;
        thing->joints.clear();
        _free.push_back(id.index);
    }

    void Move(Id id, const Mat4& at) {
        Thing* thing = Find(id);
        if (!thing || thing->at == at) return;
        thing->at = at;
        // A pose from MoveJoints does not outlast a move of the whole thing.
        thing->joints.clear();
        Replace(id.index);
    }

    // The first matrix also becomes the place of the thing itself, from which its unused joints
    // and its bounding ball are derived. An empty span drops the pose and leaves the thing where
    // it was.
    void MoveJoints(Id id, std::span<const Mat4> joints) {
        Thing* thing = Find(id);
        if (!thing) return;
        thing->joints.assign(joints.begin(), joints.end());
        if (!joints.empty()) thing->at = joints[0];
        Replace(id.index);
    }

    void Dress(Id id, const Look& look) {
        Thing* thing = Find(id);
        if (!thing || thing->options.look == look) return;
        // The blend mode is part of a batch's key, and a merged thing has no instance of its own
        // for its body. In both cases repainting in place is not enough.
        const bool isOtherBatch = thing->zone || Thing::BlendModeOf(thing->options.look) != Thing::BlendModeOf(look);
        // Must leave while the old look still stands and enter under the new one, because Enter
        // picks the batch by it. A hidden thing has no places to leave, and takes up its new look
        // when Show enters it.
        if (isOtherBatch) Leave(id.index);
        thing->options.look = look;
        if (!thing->isShown) return;
        if (isOtherBatch) {
            Enter(id.index);
            return;
        }
        for (const Thing::Place place : thing->places) {
            InstanceBatch& batch = *_batches[place.batch];
            if (batch.GetKind() != Kind::SHADE) thing->Paint(batch.Change(place.instance));
        }
    }

    // Hiding gives up the places and the joint row but keeps slot, matrices and look, so changes
    // made meanwhile take effect when the thing enters again.
    void Show(Id id, bool isShown) {
        Thing* thing = Find(id);
        if (!thing || thing->isShown == isShown) return;
        thing->isShown = isShown;
        isShown ? Enter(id.index) : Leave(id.index);
    }

    void Clear() {
        // The joint texture outlives the things, so their rows must be handed back before the list
        // is dropped. _lastAge runs on, which keeps Ids from before the clearing outdated.
        for (const Thing& thing : _things) {
            if (thing.jointRow) _joints.GiveBack(*thing.jointRow);
        }
        _things.clear();
        _free.clear();
        _once.clear();
        // Places and _batchOf hold positions in _batches, and the batches fetch their buffers from
        // _figures and _meshes, so none of them may be cleared alone.
        _batches.clear();
        _batchOf.clear();
        _figures.clear();
        _meshes.clear();
        _still = {};
        _hasStillShadowChanged = true;
        _last = {};
    }

    // An ordinary thing that Draw removes again at its end. Without a shadow it does not set off a
    // new shadow map when it comes and goes.
    void DrawOnce(const Model& model, const Mat4& at, const Look& look) {
        _once.push_back(Add(model, at, {.look = look, .throwsShadow = false}));
    }
    void DrawOnce(std::span<const ParticleQuad> quads) { _quads.insert(_quads.end(), quads.begin(), quads.end()); }

    // Prepares first, draws into one of two own targets only if something differs from the last
    // picture, and copies that target to the framebuffer either way. The position x, y is not
    // compared because it matters to the copy alone.
    void Draw(const CameraView& camera, const WorldLight& light, int x, int y, int width, int height,
              GLuint framebuffer) {
        if (width <= 0 || height <= 0) return;
        // Borrowed until Draw returns; the passes read it from here.
        _light = &light;
        _view = camera.View();
        _projection = camera.Projection(static_cast<float>(width) / static_cast<float>(height));
        // For a perspective camera this holds at a distance of one metre, for an orthographic one
        // at any distance. A field of view of 90 degrees on 1000 pixels gives 2 * tan(45°) / 1000
        // = 0.002 metres; an orthographic height of 10 metres on 500 pixels gives 0.02.
        _choice = {.metresPerPixel =
                       (camera.isOrthographic ? camera.height : 2 * std::tan(glm::radians(camera.fieldOfView) / 2)) /
                       static_cast<float>(height),
                   .isOrthographic = camera.isOrthographic,
                   .tolerance = _quality.tolerance,
                   .allowsRough = _quality.allowsRough};

        glDisable(GL_SCISSOR_TEST);
        glDisable(GL_STENCIL_TEST);
        glCullFace(GL_BACK);
        // LEQUAL rather than LESS: DrawBlended draws the same surfaces twice, and the second pass
        // has exactly the depth that the first one wrote.
        glDepthFunc(GL_LEQUAL);

        const auto start = std::chrono::steady_clock::now();
        const Frustum frustum(_projection * _view);
        const bool hasChanged = Prepare(frustum);
        const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();

        const bool isSameView = _view == _last.view && _projection == _last.projection;
        const bool isSameTarget = framebuffer == _last.framebuffer && width == _last.width && height == _last.height;
        // While the view changes from one picture to the next, the second target is used. Once the
        // camera halts, isMoving differs from _last.isMoving, so one more picture is drawn at the
        // ordinary resolution and can then be reused. After a change of size or framebuffer the
        // camera counts as standing.
        const bool isMoving = isSameTarget && !isSameView && _quality.movingResolution < 1;
        DrawTarget& target = _targets[isMoving];
        if (hasChanged || _isShadowOwed || !isSameView || !isSameTarget || isMoving != _last.isMoving ||
            light != _last.light) {
            _last.view = _view;
            _last.projection = _projection;
            _last.light = light;
            _last.framebuffer = framebuffer;
            _last.width = width;
            _last.height = height;
            _last.isMoving = isMoving;
            _statistics = {.prepareMilliseconds = seconds * 1000};
            // Comes before target.Begin, because the shadow maps have framebuffers of their own.
            DrawShadows();
            _statistics.shadowTriangles = _counter.TakeTriangles();
            const float resolution = _quality.resolution * (isMoving ? _quality.movingResolution : 1);
            const auto scaled = [&](int size) {
                // With a resolution of 0.75 and a factor of 0.7 for movement, 1000 pixels become
                // 525. At least one pixel remains, however small the window.
                return std::max(1, static_cast<int>(std::lround(static_cast<float>(size) * resolution)));
            };
            target.Begin(scaled(width), scaled(height));
            DrawBackdrop(static_cast<float>(height) / static_cast<float>(width));
            DrawBodies(frustum);
            DrawShades();
            DrawBlended();
            DrawSprites();
            _statistics.triangles = _counter.TakeTriangles();
            _statistics.drawCalls = _counter.TakeCalls();
        }
        target.CopyTo(framebuffer, x, y, width, height);

        glBindVertexArray(0);
        glUseProgram(0);
        // The blended passes left depth writes off, which would keep glClear from clearing the
        // depth for whoever draws next.
        glDepthMask(GL_TRUE);
        for (const GLenum state : {GL_DEPTH_TEST, GL_CULL_FACE, GL_BLEND}) glDisable(state);
        // These had to stay until the passes had drawn their instances.
        for (const Id id : _once) Remove(id);
        _once.clear();
        _quads.clear();
    }

    const Statistics& LastPicture() const { return _statistics; }
    GLuint DepthTexture() const { return _targets[_last.isMoving].DepthTexture(); }

private:
    using Thing = WorldThing;

    // The pointer holds only until _things grows. Age 0 is refused first, since free slots have it
    // too and an empty Id would otherwise match one.
    Thing* Find(Id id) {
        return id.age && id.index < _things.size() && _things[id.index].age == id.age ? &_things[id.index] : nullptr;
    }

    // Fills the buffers of a mesh on first use and knows it by its address from then on. Both this
    // map and _figures keep their entries in place while others are added, so the returned
    // references last until Clear.
    const MeshBuffers& BuffersOf(const Mesh& mesh) {
        const auto [found, isNew] = _meshes.try_emplace(&mesh);
        if (isNew) found->second.Fill(mesh);
        return found->second;
    }

    const MeshBuffers& BuffersOfFigure(const Model& model, Detail detail) {
        const auto [found, isNew] = _figures.try_emplace({&model, detail});
        // One mesh serves the whole model, so a figure takes one instance instead of one for each
        // part.
        if (isNew) {
            const FigureMesh figure(model, detail);
            found->second.Fill(figure.mesh, figure.joints);
        }
        return found->second;
    }

    /// The batch is made when the first thing of the kind comes.
    void Insert(std::uint32_t index, const InstanceBatch::Key& key, Kind kind, const Model::Part* own,
                const Instance& look, InstanceBatch::FindBuffers findBuffers) {
        Thing& thing = _things[index];
        // The position is taken before the batch is appended: with three batches, a new key gets
        // 3. Batches are not removed one by one, so the positions in places stay right even when a
        // batch runs empty.
        const auto [found, isNew] = _batchOf.try_emplace(key, static_cast<std::uint32_t>(_batches.size()));
        if (isNew) {
            _batches.push_back(
                std::make_unique<InstanceBatch>(key, kind, own, thing.model->shadowScale, std::move(findBuffers)));
        }
        // The owner names the thing and the position within its places, so that Leave can correct
        // this entry when the instance is moved.
        const std::uint32_t part = static_cast<std::uint32_t>(thing.places.size());
        thing.places.push_back({found->second, _batches[found->second]->Add(look, {index, part})});
    }

    // Gives a thing its places in a fixed order that PlaceAll walks again: one for a figure,
    // otherwise one for each part, none for a merged body, and then one for each shade.
    void Enter(std::uint32_t index) {
        Thing& thing = _things[index];
        const Model& model = *thing.model;
        if (thing.CanBeMerged()) {
            _still.Add(index, thing);
        } else {
            Instance look;
            thing.Paint(look);
            const BlendMode blendMode = Thing::BlendModeOf(thing.options.look);
            const bool throwsShadow =
                thing.options.throwsShadow && blendMode != BlendMode::ADDITIVE && blendMode != BlendMode::BLENDED;
            // Mirroring turns the winding of the triangles round, which matters to culling, so
            // such things get batches of their own. A scale of (-1, 1, 1) has the determinant -1.
            const bool isMirrored = glm::determinant(Mat3(thing.at)) < 0;
            const Kind kind = thing.Kind();
            if (kind == Kind::FIGURE) {
                thing.jointRow = _joints.TakeRow();
                // A figure's matrices lie in the joint texture, and its instance carries the row
                // to read there. The mesh of the first part stands for the whole model in the key.
                look.rows[0].x = static_cast<float>(*thing.jointRow);
                Insert(
                    index, {&model.parts[0].mesh, blendMode, throwsShadow, isMirrored}, kind, nullptr, look,
                    [ this, &model ](Detail detail) -> auto& { return BuffersOfFigure(model, detail); });
            } else {
                for (const Model::Part& part : model.parts)
                    Insert(
                        index, {&part.mesh, blendMode, throwsShadow, isMirrored}, kind, &part, look,
                        [ this, &part ](Detail detail) -> auto& { return BuffersOf(part.At(detail)); });
            }
        }
        // The discs keep to batches even when the body is merged. They are keyed by the fine mesh,
        // and the finder picks the rough one by the detail asked for.
        for (const ShadeDisc& shade : model.shades) {
            Instance disc;
            // As dark on the screen as it was drawn in the pictures that the strengths were chosen by.
            disc.tint = Vec4(glm::pow(shade.colour, Vec3(1 / 2.2f)), shade.strength * thing.options.look.tint.a);
            const bool isSquare = shade.isSquare;
            Insert(
                index, {&_shades[isSquare], BlendMode::BLENDED, false, false}, Kind::SHADE, nullptr, disc,
                [ this, isSquare ](Detail detail) -> auto& {
                    return BuffersOf((IsRough(detail) ? _roughShades : _shades)[isSquare]);
                });
        }
        // The instances were added without their matrices, so this must follow once the places are
        // complete.
        PlaceAll(thing);
    }

    // Undoes Enter. On a hidden thing there are no places and no joint row, so nothing is given
    // back twice.
    void Leave(std::uint32_t index) {
        Thing& thing = _things[index];
        _still.Remove(index, thing);
        for (const Thing::Place place : thing.places) {
            const InstanceBatch::Owner* moved = _batches[place.batch]->Remove(place.instance);
            // Another instance may have filled the gap, and its owner's place must then name the
            // new position. If instance 9 moves to 2, the entry of its owner changes from 9 to 2.
            // The owner can be this very thing with a later part, which the loop then reads
            // corrected.
            if (moved) _things[moved->thing].places[moved->part].instance = place.instance;
        }
        thing.places.clear();
        if (thing.jointRow) _joints.GiveBack(*thing.jointRow);
        thing.jointRow.reset();
    }

    /// After the matrices of a thing have changed.
    void Replace(std::uint32_t index) {
        Thing& thing = _things[index];
        if (!thing.isShown) return;
        // A merged body cannot be moved alone, so the thing is taken out and sorted in anew. In
        // batches it is enough to overwrite the matrices.
        if (thing.zone) {
            Leave(index);
            Enter(index);
        } else {
            PlaceAll(thing);
        }
    }

    void PlaceAll(const Thing& thing) {
        const Model& model = *thing.model;
        auto place = thing.places.begin();
        if (thing.jointRow) {
            std::array<Mat4, Figure::MAX_JOINTS> joints;
            // Joints without a part follow the thing as a whole instead of staying undefined.
            joints.fill(thing.at);
            for (const Model::Part& part : model.parts)
                joints[static_cast<std::size_t>(part.jointIndex)] = thing.PartMatrix(part);
            _joints.Write(*thing.jointRow, joints);
            // The length of the second column is the scale, taken to be the same along all axes. A
            // radius of 0.8 at scale 2 gives a ball of 0.8 * 2 * 1.5 = 2.4, which leaves room for
            // outstretched limbs.
            const float scale = glm::length(Vec3(thing.at[1]));
            _batches[place->batch]->PlaceBall(place->instance, Vec3(thing.at * Vec4(model.bounds.Centre(), 1)),
                                              model.bounds.Radius() * scale * FIGURE_REACH);
            ++place;
        } else if (!thing.zone) {
            for (const Model::Part& part : model.parts) {
                _batches[place->batch]->Place(place->instance, thing.PartMatrix(part));
                ++place;
            }
        }
        for (const ShadeDisc& shade : model.shades) {
            _batches[place->batch]->Place(place->instance, thing.ShadeMatrix(shade));
            ++place;
        }
    }

    // ---- drawing

    /// The still shadows are drawn anew whenever a batch wakes, which is only worth it for furniture and scenery.
    bool MayRest(const InstanceBatch& batch) const {
        // Small shadows are left out because DrawSmallShadows joins them in one call anyway.
        return batch.GetKey().throwsShadow && batch.GetKind() != Kind::FIGURE &&
               !batch.HasSmallShadow(_choice.ForMovingShadows());
    }

    /// Answers whether anything looks otherwise than in the last picture.
    bool Prepare(const Frustum& frustum) {
        bool hasChanged = _still.Refresh(_things);
        _hasStillShadowChanged |= hasChanged;
        // True on every 30th call, counting also those after which nothing is drawn.
        const bool isReview = ++_pictures % PICTURES_BETWEEN_REVIEWS == 0;
        for (const auto& batch : _batches) {
            // A batch that comes to rest must be drawn into the still map, and one that wakes must
            // vanish from it, so a change either way outdates that map. The old state is noted
            // before anything below can alter it.
            const bool wasResting = batch->IsResting();
            hasChanged |= batch->HasChanged();
            _hasMovingShadowChanged |= batch->HasChanged() && batch->GetKey().throwsShadow;
            batch->Prepare(frustum, _view);
            if (isReview && MayRest(*batch)) batch->ReviewRest();
            _hasStillShadowChanged |= batch->IsResting() != wasResting;
        }
        _joints.Use();
        // A picture is also due when the last one had particles and this one has none, to make
        // them vanish.
        const bool hadSprites = std::exchange(_hadSprites, !_quads.empty());
        hasChanged |= hadSprites || _hadSprites;
        // Glimmer runs with the clock, so a single shown thing that has it keeps the last picture
        // from being reused.
        return hasChanged || std::ranges::any_of(_things, [](const Thing& thing) {
                   return thing.age && thing.isShown && thing.options.look.glimmer > 0;
               });
    }

    void DrawBatch(InstanceBatch& batch, GLsizei count, Detail detail) {
        if (count > 0) _counter.Count(batch.Draw(count, detail));
    }
    // The nearest instance decides the detail for the whole batch, so none is coarser than its
    // distance allows.
    void DrawSeen(InstanceBatch& batch) {
        DrawBatch(batch, batch.SeenCount(), _choice.At(batch.NearestAndFarthest(_view).x));
    }

    // Builds each of the two programs on first use. uSize goes back to 1 for merged meshes, since
    // an earlier batch may have set its own scale.
    void UseDepth(bool isFigure) {
        std::unique_ptr<GlProgram>& program = _depthPrograms[isFigure];
        if (!program)
            program = std::make_unique<GlProgram>("depth", WorldShaders::DEPTH_VERTEX, WorldShaders::DEPTH_FRAGMENT,
                                                  isFigure ? "#define FIGURE\n" : "");
        program->Use();
        program->Set("uSunProjection", _shadow.ToSun());
        // Unit 0 belongs to the shadow map, so the joints are read from unit 1.
        program->Set("uJoints", 1);
        program->Set("uSize", 1.0f);
    }

    /// A room has dozens of models of which there are only a few. One call does for the shadows of them all.
    void DrawSmallShadows(Detail detail) {
        _smallShadows.vertices.clear();
        _smallShadows.indices.clear();
        for (const auto& batch : _batches) {
            if (batch->GetKey().throwsShadow && !batch->IsResting() && batch->HasSmallShadow(detail))
                batch->AppendShadows(detail, _smallShadows);
        }
        if (_smallShadows.indices.empty()) return;
        UseDepth(false);
        _smallShadowBuffers.Fill(_smallShadows);
        _smallShadowBuffers.Draw();
        _counter.Count(_smallShadows.Triangles());
    }

    // Draws Count() instances and not SeenCount(), because a thing outside the camera's view can
    // still throw its shadow into it.
    template <class F>
    void DrawShadowsOfBatches(bool areFigures, F isWanted) {
        UseDepth(areFigures);
        for (const auto& batch : _batches) {
            if (!batch->GetKey().throwsShadow || !isWanted(*batch)) continue;
            _depthPrograms[areFigures]->Set("uSize", batch->ShadowScale());
            DrawBatch(*batch, batch->Count(), _choice.ForMovingShadows());
        }
    }

    // Renews the maps only as far as needed: both when still shadows have changed, otherwise only
    // the moving ones over the still map that is already there.
    void DrawShadows() {
        // Comes first even without a shadow map, because UseBody takes the sun's matrices and
        // direction from _shadow.
        _hasStillShadowChanged |= _shadow.Look(*_light);
        _isShadowOwed = false;
        if (!_shadow.IsOn() || (!_hasStillShadowChanged && !_hasMovingShadowChanged)) return;
        // Only moving shadows can wait. With picturesForShadows at 2 the count goes to 1, which
        // leaves them owed, and then to 2, which draws them; at 1 nothing waits. The owed flag
        // makes Draw take another picture, and the changed flags stay set until then.
        _isShadowOwed = !_hasStillShadowChanged && ++_picturesSinceShadows < _quality.picturesForShadows;
        if (_isShadowOwed) return;
        _picturesSinceShadows = 0;
        glEnable(GL_DEPTH_TEST);
        glDepthMask(GL_TRUE);
        glEnable(GL_CULL_FACE);
        glDisable(GL_BLEND);
        const Detail detail = _choice.ForMovingShadows();
        if (_hasStillShadowChanged) {
            _shadow.BeginStill();
            UseDepth(false);
            _still.DrawShadows(_things, Frustum(_shadow.ToSun()), _choice.ForStillShadows(), _counter);
            DrawShadowsOfBatches(false, [](const InstanceBatch& batch) { return batch.IsResting(); });
        }
        _hasStillShadowChanged = _hasMovingShadowChanged = false;
        // Starts from a copy of the still map, so that one must be complete by now.
        _shadow.BeginMoving();
        DrawShadowsOfBatches(false, [&](const InstanceBatch& batch) {
            return batch.GetKind() != Kind::FIGURE && !batch.IsResting() && !batch.HasSmallShadow(detail);
        });
        DrawSmallShadows(detail);
        DrawShadowsOfBatches(true, [](const InstanceBatch& batch) { return batch.GetKind() == Kind::FIGURE; });
    }

    void DrawBackdrop(float heightByWidth) {
        // glClear leaves the depth alone while depth writes are off.
        glDepthMask(GL_TRUE);
        glClearColor(_light->fog.r, _light->fog.g, _light->fog.b, 1);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        if (_light->backdrop.empty()) return;
        _backdrop.Draw(*_light, heightByWidth);
        _counter.Count(1);
    }

    void UseBody(Kind kind, bool isMasked) {
        std::unique_ptr<GlProgram>& known = _bodyPrograms[{kind, isMasked}];
        if (!known) {
            // Rounded down to 16, 4 or 2: a setting of 8 becomes 4, and 3 becomes 2. Without a
            // shadow map there are none.
            const int taps = _quality.shadowSize <= 0    ? 0
                             : _quality.shadowTaps >= 16 ? 16
                             : _quality.shadowTaps >= 4  ? 4
                                                         : 2;
            const char* own = kind == Kind::FIGURE    ? "#define FIGURE\n"
                              : kind == Kind::PATTERN ? "#define PATTERN\n"
                                                      : "";
            known = std::make_unique<GlProgram>(
                "world", WorldShaders::BODY_VERTEX, WorldShaders::BODY_FRAGMENT,
                fmt::format("#define SHADOW_TAPS {}\n{}{}", taps, own, isMasked ? "#define MASKED\n" : ""));
        }
        const GlProgram& program = *known;
        program.Use();
        program.Set("uView", _view);
        program.Set("uProjection", _projection);
        program.Set("uSunMatrix", _shadow.ToMap());
        const Mat4 sunToWorld = glm::inverse(_shadow.ToMap());
        program.Set("uSunToView", _view * sunToWorld);
        // A row vector times the inverse: its product with a place in the map equals that of the
        // band's direction with the same place in the world, so the band can be reckoned from map
        // places.
        program.Set("uBand", BAND_DIRECTION * sunToWorld);
        program.Set("uSunDirection", _shadow.Direction());
        program.Set("uSun", _light->sun.Linear());
        program.Set("uSky", _light->sky.Linear());
        program.Set("uGround", _light->ground.Linear());
        program.Set("uFog", ToLinear(_light->fog));
        program.Set("uFogRange", _light->fogRange);
        // Two texels as a share of the map, 2 / 1024 by default. The lower limit of 1 avoids
        // dividing by zero without a map.
        program.Set("uSoftness", 2.0f / static_cast<float>(std::max(_shadow.Size(), 1)));
        program.Set("uSunShare", _shadow.Share());
        // Wraps after 100 seconds, so 250.5 becomes 50.5; small numbers keep their fractions in
        // the shader.
        program.Set("uTime",
                    std::fmod(std::chrono::duration<float>(std::chrono::steady_clock::now() - _start).count(), 100.0f));
        program.Set("uSunMap", 0);
        program.Set("uJoints", 1);
    }

    // Sets up the program only when the first seen batch turns up, so a kind with nothing in view
    // costs no switch.
    void DrawSolid(Kind kind, BlendMode blendMode) {
        bool isUsed = false;
        for (const auto& batch : _batches) {
            if (batch->GetKind() != kind || batch->GetKey().blendMode != blendMode || !batch->SeenCount()) continue;
            if (!isUsed) UseBody(kind, blendMode == BlendMode::MASKED);
            isUsed = true;
            DrawSeen(*batch);
        }
    }

    void DrawBodies(const Frustum& frustum) {
        _shadow.Use();
        glEnable(GL_DEPTH_TEST);
        glEnable(GL_CULL_FACE);
        glDisable(GL_BLEND);
        // What hides other things comes first, the ground last: what is hidden costs little.
        for (const BlendMode blendMode : {BlendMode::OPAQUE, BlendMode::MASKED}) {
            for (const Kind kind : {Kind::FIGURE, Kind::BODY}) DrawSolid(kind, blendMode);
        }
        // The last DrawSolid may have left another program in use, and the merged meshes need the
        // plain one.
        UseBody(Kind::BODY, false);
        _still.Draw(_things, frustum, _view, _choice, _counter);
        for (const BlendMode blendMode : {BlendMode::OPAQUE, BlendMode::MASKED}) DrawSolid(Kind::PATTERN, blendMode);
    }

    // Depth is tested but not written, so the discs are hidden by what stands before them without
    // hiding anything themselves. Blending stays on and depth writes stay off for DrawBlended,
    // which counts on both.
    void DrawShades() {
        _shadeProgram.Use();
        _shadeProgram.Set("uView", _view);
        _shadeProgram.Set("uProjection", _projection);
        glDisable(GL_CULL_FACE);
        glEnable(GL_BLEND);
        glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
        glDepthMask(GL_FALSE);
        for (const auto& batch : _batches) {
            if (batch->GetKind() == Kind::SHADE) DrawSeen(*batch);
        }
    }

    // Sorts whole batches by their farthest seen instance, not the single things within them.
    void DrawBlended() {
        _order.clear();
        for (const auto& batch : _batches) {
            const BlendMode blendMode = batch->GetKey().blendMode;
            if (batch->GetKind() == Kind::SHADE || !batch->SeenCount() ||
                (blendMode != BlendMode::BLENDED && blendMode != BlendMode::ADDITIVE))
                continue;
            // Negated so that the ascending sort puts the farthest first: distances 12 and 5
            // become -12 and -5.
            _order.emplace_back(-batch->NearestAndFarthest(_view).y, batch.get());
        }
        std::ranges::sort(_order, {}, &std::pair<float, InstanceBatch*>::first);
        glEnable(GL_CULL_FACE);
        for (const auto& [depth, batch] : _order) {
            const bool isAdded = batch->GetKey().blendMode == BlendMode::ADDITIVE;
            UseBody(batch->GetKind(), false);
            if (!isAdded) {
                // First only the depth, so that a thing never shows through itself.
                glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
                glDepthMask(GL_TRUE);
                DrawSeen(*batch);
                glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
                glDepthMask(GL_FALSE);
            }
            // Added light leaves what lies behind at full strength, while the others cover it by
            // their alpha.
            glBlendFunc(GL_SRC_ALPHA, isAdded ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
            DrawSeen(*batch);
        }
    }

    void DrawSprites() {
        if (_quads.empty()) return;
        _spritePainter.Draw(_quads, _view, _projection);
        _counter.Count(_quads.size() * 2);
    }

    Quality _quality;
    DrawCounter _counter;
    /// Round and square.
    Mesh _shades[2], _roughShades[2];
    // By kind and whether masked; the taps are not part of the key.
    std::map<std::pair<Kind, bool>, std::unique_ptr<GlProgram>> _bodyPrograms;
    std::unique_ptr<GlProgram> _depthPrograms[2];
    GlProgram _shadeProgram;
    Backdrop _backdrop;
    ParticlePainter _spritePainter;
    SunShadow _shadow;
    /// For ordinary pictures, and for those of a camera that moves.
    DrawTarget _targets[2];

    // Slots that Ids point into. A removed thing stays as a gap with age 0 until Add reuses it.
    std::vector<Thing> _things;
    std::vector<std::uint32_t> _free;
    // Counted up before use, so the first thing has age 1 and 0 is left for empty Ids.
    std::uint32_t _lastAge = 0;
    std::map<std::pair<const Model*, Detail>, MeshBuffers> _figures;
    std::unordered_map<const Mesh*, MeshBuffers> _meshes;
    // Places point in here by position, so the order must not change before Clear.
    std::vector<std::unique_ptr<InstanceBatch>> _batches;
    std::map<InstanceBatch::Key, std::uint32_t> _batchOf;
    StillWorld _still;
    Mesh _smallShadows;
    MergedMesh _smallShadowBuffers;
    JointTexture _joints;
    std::vector<Id> _once;
    std::vector<ParticleQuad> _quads;
    bool _hadSprites = false;
    std::uint64_t _pictures = 0;
    /// Used in every picture; here only to keep the memory.
    std::vector<std::pair<float, InstanceBatch*>> _order;
    // Cleared only once the maps have really been drawn, so a postponed change is not lost.
    bool _hasStillShadowChanged = true, _hasMovingShadowChanged = true;
    int _picturesSinceShadows = 0;
    /// Another picture must follow, even when nothing moves any more.
    bool _isShadowOwed = false;

    const WorldLight* _light = nullptr;
    Mat4 _view{1}, _projection{1};
    DetailChoice _choice;
    /// How the last picture was taken. The same again need not be drawn.
    struct {
        Mat4 view{0}, projection{0};
        WorldLight light;
        GLuint framebuffer = 0;
        int width = 0, height = 0;
        bool isMoving = false;
    } _last;
    Statistics _statistics;
    std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};

// With software rendering, settings that are not overwritten stay as they were: a weak device
// keeps its resolution of 0.75 but goes from 2 samples to 1, and draws moving pictures at 0.75 *
// 0.7 = 0.525.
WorldRenderer::Quality WorldRenderer::Quality::ForThisMachine(bool isWeak) {
    Quality quality = isWeak ? ForWeakDevices() : Quality();
    if (!GlProgram::RunOnProcessor()) return quality;
    quality.samples = 1;
    quality.shadowTaps = 2;
    quality.tolerance = 1.5f;
    quality.movingResolution = 0.7f;
    quality.picturesForShadows = 2;
    quality.allowsRough = true;
    return quality;
}

WorldRenderer::WorldRenderer(const Quality& quality) : _impl(std::make_unique<Impl>(quality)) {}
// Defined here because unique_ptr needs the complete Impl to destroy it.
WorldRenderer::~WorldRenderer() = default;
WorldRenderer::Id WorldRenderer::Add(const Model& model, const Mat4& at, const Options& options) {
    return _impl->Add(model, at, options);
}
void WorldRenderer::Remove(Id id) { _impl->Remove(id); }
void WorldRenderer::Move(Id id, const Mat4& at) { _impl->Move(id, at); }
void WorldRenderer::MoveJoints(Id id, std::span<const Mat4> joints) { _impl->MoveJoints(id, joints); }
void WorldRenderer::Dress(Id id, const Look& look) { _impl->Dress(id, look); }
void WorldRenderer::Show(Id id, bool isShown) { _impl->Show(id, isShown); }
void WorldRenderer::Clear() { _impl->Clear(); }
void WorldRenderer::DrawOnce(const Model& model, const Mat4& at, const Look& look) { _impl->DrawOnce(model, at, look); }
void WorldRenderer::DrawOnce(std::span<const ParticleQuad> quads) { _impl->DrawOnce(quads); }
void WorldRenderer::Draw(const CameraView& camera, const WorldLight& light, int x, int y, int width, int height,
                         unsigned framebuffer) {
    _impl->Draw(camera, light, x, y, width, height, framebuffer);
}
const WorldRenderer::Statistics& WorldRenderer::LastPicture() const { return _impl->LastPicture(); }
unsigned WorldRenderer::DepthTexture() const { return _impl->DepthTexture(); }
void WorldRenderer::SetQuality(const Quality& quality) { _impl->SetQuality(quality); }
