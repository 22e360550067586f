#include "platform/render/WorldRenderer.h"

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <numbers>
#include <unordered_map>

#include "platform/render/Backdrop.h"
#include "platform/render/DrawTarget.h"
#include "platform/render/GlProgram.h"
#include "platform/render/InstanceBatch.h"
#include "platform/render/JointTexture.h"
#include "platform/render/SpritePainter.h"
#include "platform/render/SunShadow.h"
#include "platform/render/WorldShaders.h"

namespace {
constexpr float SHADE_LIFT = 0.012f;
/// Things that never move are merged within squares of this width.
constexpr float ZONE_WIDTH = 12;
/// How much farther a figure may reach out than it does at rest.
constexpr float FIGURE_REACH = 1.5f;

using Kind = InstanceBatch::Kind;

Vec3 Linear(Colour colour) { return {ToLinear(colour.r), ToLinear(colour.g), ToLinear(colour.b)}; }

/// A round or rounded disc, 2 across, dark in the middle and clear at the rim.
Mesh MakeShade(bool isSquare) {
    constexpr std::uint32_t SIDES = 32, ROW = SIDES + 1;
    constexpr float RINGS[][2] = {{0, 1}, {0.45f, 0.86f}, {0.7f, 0.48f}, {0.88f, 0.14f}, {1, 0}};
    Mesh mesh;
    for (const auto& [radius, dark] : RINGS) {
        for (std::uint32_t k = 0; k <= SIDES; ++k) {
            const float t = static_cast<float>(k) / SIDES * 2 * std::numbers::pi_v<float>;
            Vec3 rim(std::sin(t), 0, std::cos(t));
            if (isSquare) rim *= std::pow(std::pow(std::abs(rim.x), 6.0f) + std::pow(std::abs(rim.z), 6.0f), -1 / 6.0f);
            mesh.vertices.push_back(
                {rim * radius, MeshVertex::PackNormal(UP), MeshVertex::PackColour(Vec3(dark * dark))});
        }
    }
    for (std::uint32_t ring = 0; ring + 1 < std::size(RINGS); ++ring) {
        for (std::uint32_t k = 0; k < SIDES; ++k) {
            const std::uint32_t q = ring * ROW + k;
            mesh.indices.insert(mesh.indices.end(), {q, q + 1, q + ROW, q + 1, q + ROW + 1, q + ROW});
        }
    }
    mesh.Measure();
    return mesh;
}

/// The parts of a person as one mesh, so that a whole crowd of them takes one call.
struct FigureMesh {
    FigureMesh(const Model& model, Mesh Model::Part::*which) {
        for (const Model::Part& part : model.parts) {
            const Mesh& own = part.*which;
            const std::uint32_t base = static_cast<std::uint32_t>(mesh.vertices.size());
            mesh.vertices.insert(mesh.vertices.end(), own.vertices.begin(), own.vertices.end());
            for (const std::uint32_t index : own.indices) mesh.indices.push_back(base + index);
            joints.resize(mesh.vertices.size(), static_cast<std::uint8_t>(part.jointIndex));
        }
        mesh.bounds = model.bounds;
    }
    Mesh mesh;
    std::vector<std::uint8_t> joints;
};
struct FigureMeshes {
    explicit FigureMeshes(const Model& model) : near(model, &Model::Part::mesh), far(model, &Model::Part::farMesh) {}
    FigureMesh near, far;
};

/// Still things of one part of the world, as one mesh.
struct Zone {
    ~Zone() { glDeleteVertexArrays(2, vertexArrays); }

    std::vector<std::uint32_t> things;
    /// As it is, and with fewer triangles for when it is far away.
    MeshBuffers meshes[2];
    GLuint vertexArrays[2] = {0, 0};
    Bounds bounds;
    bool throwsShadow = false;
    /// Ground and the like, which other things hide.
    bool isWide = false;
    bool isSeen = false;
    bool hasChanged = true;
};
}  // namespace

class WorldRenderer::Impl {
public:
    explicit Impl(const Quality& quality)
        : _shades{MakeShade(false), MakeShade(true)},
          _shadeProgram(WorldShaders::SHADE_VERTEX, WorldShaders::SHADE_FRAGMENT) {
        SetQuality(quality);
    }

    void SetQuality(const Quality& quality) {
        _quality = quality;
        _bodyPrograms.clear();
        _shadow.SetSize(quality.shadowSize);
        _target.SetSamples(quality.samples);
        _hasStillShadowChanged = true;
    }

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
        Leave(id.index);
        thing->age = 0;
        thing->joints.clear();
        _free.push_back(id.index);
    }

    void Move(Id id, const Mat4& at) {
        Thing* thing = Find(id);
        if (!thing || thing->at == at) return;
        thing->at = at;
        thing->joints.clear();
        Replace(id.index);
    }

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
        const bool isOtherBatch = thing->zone || CoveringOf(thing->options.look) != CoveringOf(look);
        if (isOtherBatch) Leave(id.index);
        thing->options.look = look;
        if (!thing->isShown) return;
        if (isOtherBatch) {
            Enter(id.index);
            return;
        }
        for (const Place place : thing->places) {
            InstanceBatch& batch = *_batches[place.batch];
            if (batch.TheKind() != Kind::SHADE) Paint(*thing, batch.Change(place.instance));
        }
    }

    void Show(Id id, bool isShown) {
        Thing* thing = Find(id);
        if (!thing || thing->isShown == isShown) return;
        thing->isShown = isShown;
        isShown ? Enter(id.index) : Leave(id.index);
    }

    void DrawOnce(const Model& model, const Mat4& at, const Look& look) {
        _once.push_back(Add(model, at, {.look = look, .throwsShadow = false}));
    }
    void DrawOnce(std::span<const Sprite> sprites) { _sprites.insert(_sprites.end(), sprites.begin(), sprites.end()); }

    void Draw(const CameraView& camera, const WorldLight& light, int x, int y, int width, int height,
              GLuint framebuffer) {
        if (width <= 0 || height <= 0) return;
        _statistics = {};
        _light = &light;
        _view = camera.View();
        _projection = camera.Projection(static_cast<float>(width) / static_cast<float>(height));
        _isOrthographic = camera.isOrthographic;
        // At a distance of one metre, and for an orthographic camera everywhere.
        _metresPerPixel = (camera.isOrthographic ? camera.height : 2 * std::tan(glm::radians(camera.fieldOfView) / 2)) /
                          static_cast<float>(height);

        glDisable(GL_SCISSOR_TEST);
        glDisable(GL_STENCIL_TEST);
        glCullFace(GL_BACK);
        glDepthFunc(GL_LEQUAL);

        const auto start = std::chrono::steady_clock::now();
        MergeZones();
        Prepare(Frustum(_projection * _view));
        _statistics.prepareMilliseconds =
            std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();

        DrawShadows();
        const auto scaled = [this](int size) {
            return std::max(1, static_cast<int>(std::lround(static_cast<float>(size) * _quality.resolution)));
        };
        _target.Begin(scaled(width), scaled(height));
        DrawBackdrop(static_cast<float>(height) / static_cast<float>(width));
        DrawBodies();
        DrawShades();
        DrawBlended();
        DrawSprites();
        _target.CopyTo(framebuffer, x, y, width, height);

        glBindVertexArray(0);
        glUseProgram(0);
        glDepthMask(GL_TRUE);
        for (const GLenum state : {GL_DEPTH_TEST, GL_CULL_FACE, GL_BLEND}) glDisable(state);
        for (const Id id : _once) Remove(id);
        _once.clear();
        _sprites.clear();
    }

    const Statistics& LastPicture() const { return _statistics; }

private:
    struct Place {
        std::uint32_t batch, instance;
    };
    struct Thing {
        const Model* model = nullptr;
        Mat4 at{1};
        std::vector<Mat4> joints;
        Options options;
        /// One for each part of the model, or one for a whole figure; then one for each shade. Merged things have only
        /// those, hidden ones nothing.
        std::vector<Place> places;
        std::optional<std::array<int, 3>> zone;
        std::optional<std::uint32_t> jointRow;
        std::uint32_t age = 0;
        bool isShown = false;
    };

    Thing* Find(Id id) {
        return id.age && id.index < _things.size() && _things[id.index].age == id.age ? &_things[id.index] : nullptr;
    }

    static Covering CoveringOf(const Look& look) {
        return look.covering == Covering::SOLID && look.tint.a < 1 ? Covering::BLENDED : look.covering;
    }
    static Kind KindOf(const Model& model) {
        if (model.pattern != Vec2(0)) return Kind::PATTERN;
        return model.parts.size() > 1 && model.parts[0].jointIndex >= 0 ? Kind::FIGURE : Kind::BODY;
    }
    static bool CanBeMerged(const Thing& thing) {
        const Look& look = thing.options.look;
        return thing.options.isStatic && CoveringOf(look) == Covering::SOLID && look.glimmer == 0 &&
               look.whiteness == 0 && thing.model->shadowScale == 1 && KindOf(*thing.model) != Kind::PATTERN;
    }

    static Mat4 PartMatrix(const Thing& thing, const Model::Part& part) {
        if (part.jointIndex < 0) return thing.at;
        const auto joint = static_cast<std::size_t>(part.jointIndex);
        return joint < thing.joints.size() ? thing.joints[joint] : glm::translate(thing.at, part.rest);
    }
    static Mat4 ShadeMatrix(const Thing& thing, const ShadeDisc& shade) {
        return thing.at *
               Placement(shade.at + Vec3(0, SHADE_LIFT, 0), shade.turn, Vec3(shade.size.x / 2, 1, shade.size.y / 2));
    }

    static std::uint32_t DyeOf(const Thing& thing, std::size_t i) {
        const auto& dye = thing.options.look.dyes[i];
        return MeshVertex::PackColour(dye ? Linear(*dye) : thing.model->dyes[i]);
    }
    static void Paint(const Thing& thing, Instance& instance) {
        const Look& look = thing.options.look;
        const Vec2 field = thing.model->pattern;
        instance.tint = Vec4(Linear(look.tint), look.tint.a);
        instance.effects = {look.glimmer, look.whiteness, field.x > 0 ? look.tiling.x / field.x : 0,
                            field.y > 0 ? look.tiling.y / field.y : 0};
        for (std::size_t i = 0; i < 2; ++i) instance.dyes[i] = DyeOf(thing, i);
    }

    const MeshBuffers& BuffersOf(const Mesh& mesh, const std::vector<std::uint8_t>& joints) {
        std::unique_ptr<MeshBuffers>& buffers = _meshes[&mesh];
        if (!buffers) {
            buffers = std::make_unique<MeshBuffers>();
            buffers->Fill(mesh, joints);
        }
        return *buffers;
    }

    void Insert(std::uint32_t index, const InstanceBatch::Key& key, const Mesh& farMesh, Kind kind,
                const Instance& look, const FigureMeshes* figure = nullptr) {
        Thing& thing = _things[index];
        const auto [found, isNew] = _batchOf.try_emplace(key, static_cast<std::uint32_t>(_batches.size()));
        if (isNew) {
            static const std::vector<std::uint8_t> none;
            const MeshBuffers& near = BuffersOf(*key.mesh, figure ? figure->near.joints : none);
            const MeshBuffers& far =
                farMesh.indices.empty() ? near : BuffersOf(farMesh, figure ? figure->far.joints : none);
            _batches.push_back(std::make_unique<InstanceBatch>(key, kind, thing.model->shadowScale, near, far));
        }
        const std::uint32_t part = static_cast<std::uint32_t>(thing.places.size());
        thing.places.push_back({found->second, _batches[found->second]->Add(look, {index, part})});
    }

    void Enter(std::uint32_t index) {
        Thing& thing = _things[index];
        const Model& model = *thing.model;
        Instance look;
        if (CanBeMerged(thing)) {
            EnterZone(index);
        } else {
            Paint(thing, look);
            const Covering covering = CoveringOf(thing.options.look);
            const bool throwsShadow =
                thing.options.throwsShadow && covering != Covering::ADDED && covering != Covering::BLENDED;
            const bool isMirrored = glm::determinant(Mat3(thing.at)) < 0;
            const Kind kind = KindOf(model);
            if (kind == Kind::FIGURE) {
                const FigureMeshes& figure = _figures.try_emplace(&model, model).first->second;
                thing.jointRow = _joints.TakeRow();
                look.rows[0].x = static_cast<float>(*thing.jointRow);
                Insert(index, {&figure.near.mesh, covering, throwsShadow, isMirrored}, figure.far.mesh, kind, look,
                       &figure);
            } else {
                for (const Model::Part& part : model.parts)
                    Insert(index, {&part.mesh, covering, throwsShadow, isMirrored}, part.farMesh, kind, look);
            }
        }
        for (const ShadeDisc& shade : model.shades) {
            Instance disc;
            // As dark on the screen as it was drawn in the pictures that the strengths were chosen by.
            disc.tint = Vec4(glm::pow(shade.colour, Vec3(1 / 2.2f)), shade.strength * thing.options.look.tint.a);
            const Mesh& round = _shades[shade.isSquare];
            Insert(index, {&round, Covering::BLENDED, false, false}, round, Kind::SHADE, disc);
        }
        PlaceAll(thing);
    }

    void Leave(std::uint32_t index) {
        Thing& thing = _things[index];
        if (thing.zone) {
            Zone& zone = _zones[*thing.zone];
            std::erase(zone.things, index);
            zone.hasChanged = true;
            thing.zone.reset();
        }
        for (const Place place : thing.places) {
            const InstanceBatch::Owner* moved = _batches[place.batch]->Remove(place.instance);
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
            joints.fill(thing.at);
            for (const Model::Part& part : model.parts)
                joints[static_cast<std::size_t>(part.jointIndex)] = PartMatrix(thing, part);
            _joints.Write(*thing.jointRow, joints);
            const float scale = glm::length(Vec3(thing.at[1]));
            _batches[place->batch]->PlaceBall(place->instance, Vec3(thing.at * Vec4(model.bounds.Centre(), 1)),
                                              model.bounds.Radius() * scale * FIGURE_REACH);
            ++place;
        } else if (!thing.zone) {
            for (const Model::Part& part : model.parts) {
                _batches[place->batch]->Place(place->instance, PartMatrix(thing, part));
                ++place;
            }
        }
        for (const ShadeDisc& shade : model.shades) {
            _batches[place->batch]->Place(place->instance, ShadeMatrix(thing, shade));
            ++place;
        }
    }

    // ---- still things

    void EnterZone(std::uint32_t index) {
        Thing& thing = _things[index];
        const Bounds bounds = thing.model->bounds.Moved(thing.at);
        const Vec3 centre = bounds.Centre(), size = bounds.Size();
        const bool isWide = std::max(size.x, size.z) > ZONE_WIDTH;
        const auto square = [&](float at) {
            return isWide ? std::numeric_limits<int>::max() : static_cast<int>(std::floor(at / ZONE_WIDTH));
        };
        thing.zone = {square(centre.x), square(centre.z), thing.options.throwsShadow};
        Zone& zone = _zones[*thing.zone];
        zone.isWide = isWide;
        zone.throwsShadow = thing.options.throwsShadow;
        zone.things.push_back(index);
        zone.hasChanged = true;
    }

    void MergeZones() {
        for (auto& [key, zone] : _zones) {
            if (!zone.hasChanged) continue;
            zone.hasChanged = false;
            _hasStillShadowChanged = true;
            if (!zone.vertexArrays[0]) glGenVertexArrays(2, zone.vertexArrays);
            for (const bool isFar : {true, false}) {
                Mesh merged;
                for (const std::uint32_t index : zone.things) Merge(_things[index], isFar, merged);
                merged.Measure();
                zone.bounds = merged.bounds;
                zone.meshes[isFar].Fill(merged);
                glBindVertexArray(zone.vertexArrays[isFar]);
                zone.meshes[isFar].Describe();
                glBindVertexArray(0);
            }
        }
    }

    static void Merge(const Thing& thing, bool isFar, Mesh& merged) {
        const Vec3 tint = Linear(thing.options.look.tint);
        Vec3 dyes[3] = {Vec3(1)};
        for (std::size_t i = 0; i < 2; ++i) dyes[i + 1] = MeshVertex::UnpackColour(DyeOf(thing, i));
        const bool isPlain = tint == Vec3(1);
        for (const Model::Part& part : thing.model->parts) {
            const Mesh& mesh = isFar && !part.farMesh.indices.empty() ? part.farMesh : part.mesh;
            const Mat4 at = PartMatrix(thing, part);
            const Mat3 turn(at);
            const bool isMirrored = glm::determinant(turn) < 0;
            const std::uint32_t base = static_cast<std::uint32_t>(merged.vertices.size());
            for (MeshVertex vertex : mesh.vertices) {
                vertex.position = Vec3(at * Vec4(vertex.position, 1));
                vertex.normal = MeshVertex::PackNormal(glm::normalize(turn * MeshVertex::UnpackNormal(vertex.normal)));
                const std::uint32_t dye = vertex.colour >> 30;
                if (dye || !isPlain)
                    vertex.colour = MeshVertex::PackColour(MeshVertex::UnpackColour(vertex.colour) * tint *
                                                           dyes[std::min(dye, 2u)]);
                merged.vertices.push_back(vertex);
            }
            for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
                const std::uint32_t* corner = &mesh.indices[i];
                merged.indices.insert(merged.indices.end(), {base + corner[0], base + corner[isMirrored ? 2 : 1],
                                                             base + corner[isMirrored ? 1 : 2]});
            }
        }
    }

    // ---- drawing

    void Prepare(const Frustum& frustum) {
        for (const auto& batch : _batches) {
            _hasMovingShadowChanged |= batch->HasChanged() && batch->TheKey().throwsShadow;
            batch->Prepare(frustum, _view);
        }
        for (auto& [key, zone] : _zones)
            zone.isSeen = zone.meshes[0].IndexCount() && frustum.SeesBox(zone.bounds.low, zone.bounds.high);
        _joints.Use();
    }

    /// Whether nobody can tell the far mesh from the other at this distance.
    bool IsFar(float distance) const {
        return (_isOrthographic ? 1 : distance) * _metresPerPixel > Model::FAR_TOLERANCE * 2;
    }

    void DrawBatch(const InstanceBatch& batch, GLsizei count, bool isFar, std::size_t& triangles) {
        if (count == 0) return;
        batch.Draw(count, isFar);
        ++_statistics.drawCalls;
        triangles += batch.Triangles(isFar) * static_cast<std::size_t>(count);
    }
    void DrawSeen(const InstanceBatch& batch) {
        DrawBatch(batch, batch.SeenCount(), IsFar(batch.NearestAndFarthest(_view).x), _statistics.triangles);
    }
    void DrawZone(const Zone& zone, bool isFar, std::size_t& triangles) {
        const GLsizei count = zone.meshes[isFar].IndexCount();
        glFrontFace(GL_CW);
        glBindVertexArray(zone.vertexArrays[isFar]);
        glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT, nullptr);
        ++_statistics.drawCalls;
        triangles += static_cast<std::size_t>(count / 3);
    }
    /// Merged things have no matrix and no tint of their own.
    static void SetPlainInstance() {
        glVertexAttrib4f(3, 1, 0, 0, 0);
        glVertexAttrib4f(4, 0, 1, 0, 0);
        glVertexAttrib4f(5, 0, 0, 1, 0);
        glVertexAttrib4f(6, 1, 1, 1, 1);
        glVertexAttrib4f(7, 0, 0, 0, 0);
        glVertexAttrib4f(8, 1, 1, 1, 1);
        glVertexAttrib4f(9, 1, 1, 1, 1);
    }

    void UseDepth(bool isFigure) {
        std::unique_ptr<GlProgram>& program = _depthPrograms[isFigure];
        if (!program)
            program = std::make_unique<GlProgram>(WorldShaders::DEPTH_VERTEX, WorldShaders::DEPTH_FRAGMENT,
                                                  isFigure ? "#define FIGURE\n" : "");
        program->Use();
        program->Set("uSunProjection", _shadow.ToSun());
        program->Set("uJoints", 1);
        program->Set("uSize", 1.0f);
    }

    void DrawShadows() {
        _hasStillShadowChanged |= _shadow.Look(*_light);
        if (!_shadow.IsOn() || (!_hasStillShadowChanged && !_hasMovingShadowChanged)) return;
        glEnable(GL_DEPTH_TEST);
        glDepthMask(GL_TRUE);
        glDisable(GL_CULL_FACE);
        glDisable(GL_BLEND);
        UseDepth(false);
        if (_hasStillShadowChanged) {
            _shadow.BeginStill();
            SetPlainInstance();
            const Frustum frustum(_shadow.ToSun());
            for (const auto& [key, zone] : _zones) {
                if (zone.throwsShadow && zone.meshes[0].IndexCount() &&
                    frustum.SeesBox(zone.bounds.low, zone.bounds.high))
                    DrawZone(zone, true, _statistics.shadowTriangles);
            }
        }
        _hasStillShadowChanged = _hasMovingShadowChanged = false;
        _shadow.BeginMoving();
        for (const bool isFigure : {false, true}) {
            if (isFigure) UseDepth(true);
            for (const auto& batch : _batches) {
                if (!batch->TheKey().throwsShadow || (batch->TheKind() == Kind::FIGURE) != isFigure) continue;
                if (!isFigure) _depthPrograms[0]->Set("uSize", batch->ShadowScale());
                DrawBatch(*batch, batch->Count(), true, _statistics.shadowTriangles);
            }
        }
    }

    void DrawBackdrop(float heightByWidth) {
        glDepthMask(GL_TRUE);
        glClearColor(_light->fog.r, _light->fog.g, _light->fog.b, 1);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        if (_light->backdrop.empty()) return;
        _backdrop.Draw(*_light, heightByWidth);
        ++_statistics.drawCalls;
    }

    void UseBody(Kind kind, bool isMasked) {
        std::unique_ptr<GlProgram>& known = _bodyPrograms[{kind, isMasked}];
        if (!known) {
            const int taps = _quality.shadowSize <= 0 ? 0 : _quality.shadowTaps >= 16 ? 16 : 4;
            const char* own = kind == Kind::FIGURE    ? "#define FIGURE\n"
                              : kind == Kind::PATTERN ? "#define PATTERN\n"
                                                      : "";
            known = std::make_unique<GlProgram>(
                WorldShaders::BODY_VERTEX, WorldShaders::BODY_FRAGMENT,
                fmt::format("#define SHADOW_TAPS {}\n{}{}", taps, own, isMasked ? "#define MASKED\n" : ""));
        }
        const GlProgram& program = *known;
        program.Use();
        program.Set("uView", _view);
        program.Set("uProjection", _projection);
        program.Set("uSunMatrix", _shadow.ToMap());
        program.Set("uSunDirection", _shadow.Direction());
        program.Set("uSun", _light->sun.Linear());
        program.Set("uSky", _light->sky.Linear());
        program.Set("uGround", _light->ground.Linear());
        program.Set("uFog", Linear(_light->fog));
        program.Set("uFogRange", _light->fogRange);
        program.Set("uSoftness", 2.0f / static_cast<float>(std::max(_shadow.Size(), 1)));
        program.Set("uSunShare", _shadow.Share());
        program.Set("uTime",
                    std::fmod(std::chrono::duration<float>(std::chrono::steady_clock::now() - _start).count(), 100.0f));
        program.Set("uSunMap", 0);
        program.Set("uJoints", 1);
    }

    void DrawSolid(Kind kind, Covering covering) {
        bool isUsed = false;
        for (const auto& batch : _batches) {
            if (batch->TheKind() != kind || batch->TheKey().covering != covering || !batch->SeenCount()) continue;
            if (!isUsed) UseBody(kind, covering == Covering::MASKED);
            isUsed = true;
            DrawSeen(*batch);
        }
    }

    void DrawBodies() {
        _shadow.Use();
        glEnable(GL_DEPTH_TEST);
        glEnable(GL_CULL_FACE);
        glDisable(GL_BLEND);
        // What hides other things comes first, the ground last: what is hidden costs little.
        for (const Covering covering : {Covering::SOLID, Covering::MASKED}) {
            for (const Kind kind : {Kind::FIGURE, Kind::BODY}) DrawSolid(kind, covering);
        }
        UseBody(Kind::BODY, false);
        SetPlainInstance();
        std::vector<std::pair<float, const Zone*>> zones;
        for (const auto& [key, zone] : _zones) {
            if (zone.isSeen) zones.emplace_back((_view * Vec4(zone.bounds.Centre(), 1)).z, &zone);
        }
        std::ranges::sort(zones, {}, [](const auto& one) { return std::pair(one.second->isWide, one.first); });
        for (const auto& [distance, zone] : zones)
            DrawZone(*zone, IsFar(distance - zone->bounds.Radius()), _statistics.triangles);
        for (const Covering covering : {Covering::SOLID, Covering::MASKED}) DrawSolid(Kind::PATTERN, covering);
    }

    void DrawShades() {
        _shadeProgram.Use();
        _shadeProgram.Set("uView", _view);
        _shadeProgram.Set("uProjection", _projection);
        glDisable(GL_CULL_FACE);
        glEnable(GL_BLEND);
        glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
        glDepthMask(GL_FALSE);
        for (const auto& batch : _batches) {
            if (batch->TheKind() == Kind::SHADE) DrawSeen(*batch);
        }
    }

    void DrawBlended() {
        std::vector<std::pair<float, const InstanceBatch*>> order;
        for (const auto& batch : _batches) {
            const Covering covering = batch->TheKey().covering;
            if (batch->TheKind() == Kind::SHADE || !batch->SeenCount() ||
                (covering != Covering::BLENDED && covering != Covering::ADDED))
                continue;
            order.emplace_back(-batch->NearestAndFarthest(_view).y, batch.get());
        }
        std::ranges::sort(order, {}, &std::pair<float, const InstanceBatch*>::first);
        glEnable(GL_CULL_FACE);
        for (const auto& [depth, batch] : order) {
            const bool isAdded = batch->TheKey().covering == Covering::ADDED;
            UseBody(batch->TheKind(), false);
            if (!isAdded) {
                // First only the depth, so that a thing never shows through itself.
                glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
                glDepthMask(GL_TRUE);
                DrawSeen(*batch);
                glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
                glDepthMask(GL_FALSE);
            }
            glBlendFunc(GL_SRC_ALPHA, isAdded ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
            DrawSeen(*batch);
        }
    }

    void DrawSprites() {
        if (_sprites.empty()) return;
        _spritePainter.Draw(_sprites, _view, _projection);
        ++_statistics.drawCalls;
        _statistics.triangles += _sprites.size() * 2;
    }

    Quality _quality;
    Mesh _shades[2];
    std::map<std::pair<Kind, bool>, std::unique_ptr<GlProgram>> _bodyPrograms;
    std::unique_ptr<GlProgram> _depthPrograms[2];
    GlProgram _shadeProgram;
    Backdrop _backdrop;
    SpritePainter _spritePainter;
    SunShadow _shadow;
    DrawTarget _target;

    std::vector<Thing> _things;
    std::vector<std::uint32_t> _free;
    std::uint32_t _lastAge = 0;
    std::unordered_map<const Model*, FigureMeshes> _figures;
    std::unordered_map<const Mesh*, std::unique_ptr<MeshBuffers>> _meshes;
    std::vector<std::unique_ptr<InstanceBatch>> _batches;
    std::map<InstanceBatch::Key, std::uint32_t> _batchOf;
    std::map<std::array<int, 3>, Zone> _zones;
    JointTexture _joints;
    std::vector<Id> _once;
    std::vector<Sprite> _sprites;
    bool _hasStillShadowChanged = true, _hasMovingShadowChanged = true;

    const WorldLight* _light = nullptr;
    Mat4 _view{1}, _projection{1};
    bool _isOrthographic = false;
    float _metresPerPixel = 0;
    Statistics _statistics;
    std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};

WorldRenderer::Quality WorldRenderer::Quality::ForThisMachine() {
    const auto* name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const std::string_view card = name ? name : "";
    const bool isSoftware = card.find("llvmpipe") != card.npos || card.find("softpipe") != card.npos ||
                            card.find("SwiftShader") != card.npos;
    return isSoftware ? Quality{.samples = 1} : Quality();
}

WorldRenderer::WorldRenderer(const Quality& quality) : _impl(std::make_unique<Impl>(quality)) {}
WorldRenderer::~WorldRenderer() = default;
WorldRenderer::Id WorldRenderer::Add(const Model& model, const Mat4& at, const Options& options) {
    return _impl->Add(model, at, options);
}
void WorldRenderer::Remove(Id id) { _impl->Remove(id); }
void WorldRenderer::Move(Id id, const Mat4& at) { _impl->Move(id, at); }
void WorldRenderer::MoveJoints(Id id, std::span<const Mat4> joints) { _impl->MoveJoints(id, joints); }
void WorldRenderer::Dress(Id id, const Look& look) { _impl->Dress(id, look); }
void WorldRenderer::Show(Id id, bool isShown) { _impl->Show(id, isShown); }
void WorldRenderer::DrawOnce(const Model& model, const Mat4& at, const Look& look) { _impl->DrawOnce(model, at, look); }
void WorldRenderer::DrawOnce(std::span<const Sprite> sprites) { _impl->DrawOnce(sprites); }
void WorldRenderer::Draw(const CameraView& camera, const WorldLight& light, int x, int y, int width, int height,
                         unsigned framebuffer) {
    _impl->Draw(camera, light, x, y, width, height, framebuffer);
}
const WorldRenderer::Statistics& WorldRenderer::LastPicture() const { return _impl->LastPicture(); }
void WorldRenderer::SetQuality(const Quality& quality) { _impl->SetQuality(quality); }
