#include "platform/render/WorldRenderer.h"

#include <epoxy/gl.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <map>
#include <numbers>
#include <unordered_map>

#include "platform/base/Log.h"
#include "platform/render/WorldShaders.h"

namespace {
constexpr int SHADE_RINGS = 5, SHADE_SIDES = 32;
constexpr float SHADE_LIFT = 0.012f;
/// Things that never move are merged within squares of this width.
constexpr float ZONE_WIDTH = 12;
/// How far the shadow map reaches along the light.
constexpr float SUN_DISTANCE = 80, SUN_NEAR = 1, SUN_FAR = 160;

Vec3 Linear(Colour colour) { return {ToLinear(colour.r), ToLinear(colour.g), ToLinear(colour.b)}; }

class Program {
public:
    Program(std::string_view vertex, std::string_view fragment, std::string_view defines = {}) : _name(glCreateProgram()) {
        const GLuint shaders[2] = {Compile(GL_VERTEX_SHADER, vertex, defines), Compile(GL_FRAGMENT_SHADER, fragment, defines)};
        for (const GLuint shader : shaders) glAttachShader(_name, shader);
        glLinkProgram(_name);
        for (const GLuint shader : shaders) glDeleteShader(shader);
        GLint isFine = 0;
        glGetProgramiv(_name, GL_LINK_STATUS, &isFine);
        if (isFine) return;
        char text[1024] = "";
        glGetProgramInfoLog(_name, sizeof text, nullptr, text);
        Log::Error(fmt::format("Cannot link a drawing program: {}", text));
    }
    ~Program() { glDeleteProgram(_name); }
    Program(const Program&) = delete;
    Program& operator=(const Program&) = delete;

    void Use() const { glUseProgram(_name); }
    GLint operator[](const char* uniform) const { return glGetUniformLocation(_name, uniform); }
    void Set(const char* name, const Mat4& value) const { glUniformMatrix4fv((*this)[name], 1, GL_FALSE, &value[0][0]); }
    void Set(const char* name, Vec3 value) const { glUniform3f((*this)[name], value.x, value.y, value.z); }
    void Set(const char* name, Vec2 value) const { glUniform2f((*this)[name], value.x, value.y); }
    void Set(const char* name, float value) const { glUniform1f((*this)[name], value); }
    void Set(const char* name, int value) const { glUniform1i((*this)[name], value); }

private:
    static GLuint Compile(GLenum kind, std::string_view source, std::string_view defines) {
        const std::string text = fmt::format("#version 300 es\n{}{}", defines, source);
        const GLuint shader = glCreateShader(kind);
        const char* start = text.c_str();
        glShaderSource(shader, 1, &start, nullptr);
        glCompileShader(shader);
        GLint isFine = 0;
        glGetShaderiv(shader, GL_COMPILE_STATUS, &isFine);
        if (!isFine) {
            char problem[1024] = "";
            glGetShaderInfoLog(shader, sizeof problem, nullptr, problem);
            Log::Error(fmt::format("Cannot compile a drawing program: {}", problem));
        }
        return shader;
    }

    GLuint _name;
};

/// One thing among many of the same mesh.
struct Instance {
    Vec4 rows[3];
    Vec4 tint{1};
    Vec2 effects{0};
    std::uint32_t dyes[2] = {~0u, ~0u};

    void Place(const Mat4& m) {
        for (int i = 0; i < 3; ++i) rows[i] = {m[0][i], m[1][i], m[2][i], m[3][i]};
    }
};

void DescribeVertices() {
    constexpr GLsizei STEP = sizeof(MeshVertex);
    for (GLuint i = 0; i < 3; ++i) glEnableVertexAttribArray(i);
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, STEP, reinterpret_cast<void*>(offsetof(MeshVertex, position)));
    glVertexAttribPointer(1, 4, GL_INT_2_10_10_10_REV, GL_TRUE, STEP, reinterpret_cast<void*>(offsetof(MeshVertex, normal)));
    glVertexAttribPointer(2, 4, GL_UNSIGNED_INT_2_10_10_10_REV, GL_TRUE, STEP, reinterpret_cast<void*>(offsetof(MeshVertex, colour)));
}

void DescribeInstances() {
    constexpr GLsizei STEP = sizeof(Instance);
    for (GLuint i = 3; i < 10; ++i) {
        glEnableVertexAttribArray(i);
        glVertexAttribDivisor(i, 1);
    }
    for (GLuint i = 0; i < 4; ++i) glVertexAttribPointer(3 + i, 4, GL_FLOAT, GL_FALSE, STEP, reinterpret_cast<void*>(i * sizeof(Vec4)));
    glVertexAttribPointer(7, 2, GL_FLOAT, GL_FALSE, STEP, reinterpret_cast<void*>(offsetof(Instance, effects)));
    for (GLuint i = 0; i < 2; ++i) {
        glVertexAttribPointer(8 + i, 4, GL_UNSIGNED_INT_2_10_10_10_REV, GL_TRUE, STEP, reinterpret_cast<void*>(offsetof(Instance, dyes) + i * 4));
    }
}

/// Vertices and triangles on the graphics card.
struct Buffers {
    GLuint vertices = 0, indices = 0;
    GLsizei count = 0;

    void Fill(const Mesh& mesh) {
        if (!vertices) {
            glGenBuffers(1, &vertices);
            glGenBuffers(1, &indices);
        }
        glBindVertexArray(0);
        glBindBuffer(GL_ARRAY_BUFFER, vertices);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.vertices.size() * sizeof(MeshVertex)), mesh.vertices.data(), GL_STATIC_DRAW);
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.indices.size() * 4), mesh.indices.data(), GL_STATIC_DRAW);
        count = static_cast<GLsizei>(mesh.indices.size());
    }
    void Delete() {
        glDeleteBuffers(1, &vertices);
        glDeleteBuffers(1, &indices);
    }
};

/// A round or rounded disc, 2 across, dark in the middle and clear at the rim.
Mesh MakeShade(bool isSquare) {
    constexpr float RINGS[SHADE_RINGS][2] = {{0, 1}, {0.45f, 0.86f}, {0.7f, 0.48f}, {0.88f, 0.14f}, {1, 0}};
    Mesh mesh;
    for (const auto& [radius, dark] : RINGS) {
        for (int k = 0; k <= SHADE_SIDES; ++k) {
            const float t = static_cast<float>(k) / SHADE_SIDES * 2 * std::numbers::pi_v<float>;
            Vec3 rim(std::sin(t), 0, std::cos(t));
            if (isSquare) rim *= std::pow(std::pow(std::abs(rim.x), 6.0f) + std::pow(std::abs(rim.z), 6.0f), -1 / 6.0f);
            mesh.vertices.push_back({rim * radius, MeshVertex::PackNormal(UP), MeshVertex::PackColour(Vec3(dark * dark))});
        }
    }
    constexpr std::uint32_t ROW = SHADE_SIDES + 1;
    for (std::uint32_t ring = 0; ring + 1 < SHADE_RINGS; ++ring) {
        for (std::uint32_t k = 0; k < SHADE_SIDES; ++k) {
            const std::uint32_t q = ring * ROW + k;
            mesh.indices.insert(mesh.indices.end(), {q, q + 1, q + ROW, q + 1, q + ROW + 1, q + ROW});
        }
    }
    mesh.Measure();
    return mesh;
}

enum class Layer { BODY, SHADE };

/// All visible things of one mesh that are drawn in the same way.
struct Batch {
    struct Key {
        const Mesh* mesh;
        Covering covering;
        bool throwsShadow, isMirrored;
        auto operator<=>(const Key&) const = default;
    };
    struct Owner {
        std::uint32_t thing, part;
    };

    Key key;
    Layer layer = Layer::BODY;
    float shadowScale = 1;
    Buffers* buffers = nullptr;
    GLuint vertexArray = 0, instanceBuffer = 0;
    /// Of the mesh.
    Vec3 centre{0};
    float radius = 0;

    std::vector<Instance> instances;
    std::vector<Owner> owners;
    /// Place and radius of the ball round each.
    std::vector<Vec4> balls;
    std::vector<std::uint8_t> isSeen;
    GLsizei seenCount = 0;
    bool hasChanged = false;

    void Place(std::size_t i, const Mat4& m) {
        instances[i].Place(m);
        const float scale = std::max({glm::dot(Vec3(m[0]), Vec3(m[0])), glm::dot(Vec3(m[1]), Vec3(m[1])), glm::dot(Vec3(m[2]), Vec3(m[2]))});
        balls[i] = Vec4(Vec3(m * Vec4(centre, 1)), radius * std::sqrt(scale));
        hasChanged = true;
    }
};

/// Still things of one part of the world, as one mesh.
struct Zone {
    std::vector<std::uint32_t> things;
    Buffers buffers;
    GLuint vertexArray = 0;
    Bounds bounds;
    bool hasChanged = true;
};
}  // namespace

class WorldRenderer::Impl {
public:
    explicit Impl(const Quality& quality) : _shades{MakeShade(false), MakeShade(true)} {
        glGenVertexArrays(1, &_noVertices);
        glGenVertexArrays(1, &_spriteArray);
        glGenBuffers(1, &_spriteBuffer);
        SetQuality(quality);
    }

    ~Impl() {
        for (const auto& batch : _batches) {
            glDeleteVertexArrays(1, &batch->vertexArray);
            glDeleteBuffers(1, &batch->instanceBuffer);
        }
        for (auto& [key, zone] : _zones) {
            glDeleteVertexArrays(1, &zone.vertexArray);
            zone.buffers.Delete();
        }
        for (auto& [mesh, buffers] : _meshes) buffers->Delete();
        glDeleteVertexArrays(1, &_noVertices);
        glDeleteVertexArrays(1, &_spriteArray);
        glDeleteBuffers(1, &_spriteBuffer);
        DeleteShadowMaps();
        DeletePicture();
    }

    void SetQuality(const Quality& quality) {
        _quality = quality;
        const int taps = quality.shadowSize <= 0 ? 0 : quality.shadowTaps >= 16 ? 16 : 4;
        const std::string defines = fmt::format("#define SHADOW_TAPS {}\n", taps);
        using namespace WorldShaders;
        _body = std::make_unique<Program>(BODY_VERTEX, BODY_FRAGMENT, defines);
        _maskedBody = std::make_unique<Program>(BODY_VERTEX, BODY_FRAGMENT, defines + "#define MASKED\n");
        if (!_depth) {
            _depth = std::make_unique<Program>(DEPTH_VERTEX, DEPTH_FRAGMENT);
            _shade = std::make_unique<Program>(SHADE_VERTEX, SHADE_FRAGMENT);
            _sprite = std::make_unique<Program>(SPRITE_VERTEX, SPRITE_FRAGMENT);
            _backdrop = std::make_unique<Program>(BACKDROP_VERTEX, BACKDROP_FRAGMENT);
        }
        DeleteShadowMaps();
        DeletePicture();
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
        if (thing->zone || thing->places.empty() || CoveringOf(thing->options.look) != CoveringOf(look)) {
            Leave(id.index);
            thing->options.look = look;
            if (thing->isShown) Enter(id.index);
            return;
        }
        thing->options.look = look;
        for (std::size_t i = 0; i < thing->model->parts.size(); ++i) {
            Batch& batch = *_batches[thing->places[i].batch];
            Paint(*thing, batch.instances[thing->places[i].instance]);
            batch.hasChanged = true;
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

    void Draw(const CameraView& camera, const WorldLight& light, int x, int y, int width, int height, GLuint framebuffer) {
        if (width <= 0 || height <= 0) return;
        _statistics = {};
        _light = &light;
        _widthByHeight = static_cast<float>(width) / static_cast<float>(height);
        _view = camera.View();
        _projection = camera.Projection(_widthByHeight);
        _cameraAt = camera.position;

        glDisable(GL_SCISSOR_TEST);
        glDisable(GL_STENCIL_TEST);
        glFrontFace(GL_CW);
        glCullFace(GL_BACK);
        glDepthFunc(GL_LEQUAL);

        const auto start = std::chrono::steady_clock::now();
        MergeZones();
        Prepare(Frustum(_projection * _view));
        _statistics.prepareMilliseconds = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();

        DrawShadows();
        const int drawnWidth = std::max(1, static_cast<int>(std::lround(static_cast<float>(width) * _quality.resolution)));
        const int drawnHeight = std::max(1, static_cast<int>(std::lround(static_cast<float>(height) * _quality.resolution)));
        MakePicture(drawnWidth, drawnHeight);
        glBindFramebuffer(GL_FRAMEBUFFER, _picture.framebuffer);
        glViewport(0, 0, drawnWidth, drawnHeight);
        DrawBackdrop(static_cast<float>(height) / static_cast<float>(width));
        DrawBodies();
        DrawShades();
        DrawBlended();
        DrawSprites();

        // The samples of a pixel are only joined between pictures of one size and format, so the window comes second.
        glBindFramebuffer(GL_READ_FRAMEBUFFER, _picture.framebuffer);
        if (_picture.samples > 1) {
            glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _picture.joined);
            glBlitFramebuffer(0, 0, drawnWidth, drawnHeight, 0, 0, drawnWidth, drawnHeight, GL_COLOR_BUFFER_BIT, GL_NEAREST);
            glBindFramebuffer(GL_READ_FRAMEBUFFER, _picture.joined);
        }
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
        const bool isScaled = drawnWidth != width || drawnHeight != height;
        glBlitFramebuffer(0, 0, drawnWidth, drawnHeight, x, y, x + width, y + height, GL_COLOR_BUFFER_BIT, isScaled ? GL_LINEAR : GL_NEAREST);

        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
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
        /// One for each part of the model, then one for each of its shades. Empty when hidden or merged.
        std::vector<Place> places;
        std::optional<std::array<int, 3>> zone;
        std::uint32_t age = 0;
        bool isShown = false;
    };

    Thing* Find(Id id) { return id.age && id.index < _things.size() && _things[id.index].age == id.age ? &_things[id.index] : nullptr; }

    static Covering CoveringOf(const Look& look) {
        return look.covering == Covering::SOLID && look.tint.a < 1 ? Covering::BLENDED : look.covering;
    }
    static bool CanBeMerged(const Thing& thing) {
        const Look& look = thing.options.look;
        return thing.options.isStatic && CoveringOf(look) == Covering::SOLID && look.glimmer == 0 && look.whiteness == 0 && thing.model->shadowScale == 1;
    }

    static Mat4 PartMatrix(const Thing& thing, const Model::Part& part) {
        if (part.jointIndex >= 0 && static_cast<std::size_t>(part.jointIndex) < thing.joints.size()) return thing.joints[static_cast<std::size_t>(part.jointIndex)];
        return part.jointIndex >= 0 ? thing.at * Placement3(part.rest) : thing.at;
    }
    static Mat4 Placement3(Vec3 position) {
        Mat4 matrix(1);
        matrix[3] = Vec4(position, 1);
        return matrix;
    }
    static Mat4 ShadeMatrix(const Thing& thing, const ShadeDisc& shade) {
        Mat4 matrix = glm::mat4_cast(FromEuler(shade.turn));
        matrix[0] *= shade.size.x / 2;
        matrix[2] *= shade.size.y / 2;
        matrix[3] = Vec4(shade.at + Vec3(0, SHADE_LIFT, 0), 1);
        return thing.at * matrix;
    }

    static std::uint32_t DyeOf(const Thing& thing, std::size_t i) {
        const auto& dye = thing.options.look.dyes[i];
        return MeshVertex::PackColour(dye ? Linear(*dye) : thing.model->dyes[i]);
    }
    static void Paint(const Thing& thing, Instance& instance) {
        const Look& look = thing.options.look;
        instance.tint = Vec4(Linear(look.tint), look.tint.a);
        instance.effects = {look.glimmer, look.whiteness};
        for (std::size_t i = 0; i < 2; ++i) instance.dyes[i] = DyeOf(thing, i);
    }

    Batch& FindBatch(const Batch::Key& key, Layer layer, float shadowScale, std::uint32_t& index) {
        const auto [found, isNew] = _batchOf.try_emplace(key, static_cast<std::uint32_t>(_batches.size()));
        index = found->second;
        if (isNew) {
            std::unique_ptr<Buffers>& buffers = _meshes[key.mesh];
            if (!buffers) {
                buffers = std::make_unique<Buffers>();
                buffers->Fill(*key.mesh);
            }
            Batch& batch = *_batches.emplace_back(std::make_unique<Batch>());
            batch.key = key;
            batch.layer = layer;
            batch.shadowScale = shadowScale;
            batch.buffers = buffers.get();
            batch.centre = key.mesh->bounds.Centre();
            batch.radius = key.mesh->bounds.Radius();
            glGenVertexArrays(1, &batch.vertexArray);
            glGenBuffers(1, &batch.instanceBuffer);
            glBindVertexArray(batch.vertexArray);
            glBindBuffer(GL_ARRAY_BUFFER, buffers->vertices);
            DescribeVertices();
            glBindBuffer(GL_ARRAY_BUFFER, batch.instanceBuffer);
            DescribeInstances();
            glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers->indices);
            glBindVertexArray(0);
        }
        return *_batches[index];
    }

    void Insert(std::uint32_t thingIndex, const Batch::Key& key, Layer layer, const Mat4& at, const Instance& look) {
        Thing& thing = _things[thingIndex];
        Place place{};
        Batch& batch = FindBatch(key, layer, thing.model->shadowScale, place.batch);
        place.instance = static_cast<std::uint32_t>(batch.instances.size());
        batch.instances.push_back(look);
        batch.owners.push_back({thingIndex, static_cast<std::uint32_t>(thing.places.size())});
        batch.balls.emplace_back();
        batch.isSeen.push_back(0);
        batch.Place(place.instance, at);
        thing.places.push_back(place);
    }

    void Enter(std::uint32_t index) {
        Thing& thing = _things[index];
        if (CanBeMerged(thing)) {
            thing.zone = ZoneOf(thing);
            Zone& zone = _zones[*thing.zone];
            zone.things.push_back(index);
            zone.hasChanged = true;
        } else {
            Instance look;
            Paint(thing, look);
            const bool isMirrored = glm::determinant(Mat3(thing.at)) < 0;
            const Covering covering = CoveringOf(thing.options.look);
            const bool throwsShadow = thing.options.throwsShadow && covering != Covering::ADDED && covering != Covering::BLENDED;
            for (const Model::Part& part : thing.model->parts) {
                Insert(index, {&part.mesh, covering, throwsShadow, isMirrored}, Layer::BODY, PartMatrix(thing, part), look);
            }
        }
        for (const ShadeDisc& shade : thing.model->shades) {
            Instance look;
            // As dark on the screen as it was drawn in the pictures that the strengths were chosen by.
            look.tint = Vec4(glm::pow(shade.colour, Vec3(1 / 2.2f)), shade.strength * thing.options.look.tint.a);
            Insert(index, {&_shades[shade.isSquare], Covering::BLENDED, false, false}, Layer::SHADE, ShadeMatrix(thing, shade), look);
        }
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
            Batch& batch = *_batches[place.batch];
            const std::size_t last = batch.instances.size() - 1;
            if (place.instance != last) {
                batch.instances[place.instance] = batch.instances[last];
                batch.balls[place.instance] = batch.balls[last];
                batch.owners[place.instance] = batch.owners[last];
                const Batch::Owner moved = batch.owners[last];
                _things[moved.thing].places[moved.part].instance = place.instance;
            }
            batch.instances.pop_back();
            batch.balls.pop_back();
            batch.owners.pop_back();
            batch.isSeen.pop_back();
            batch.hasChanged = true;
        }
        thing.places.clear();
    }

    /// After the matrices of a thing have changed.
    void Replace(std::uint32_t index) {
        Thing& thing = _things[index];
        if (!thing.isShown) return;
        if (thing.zone) {
            Leave(index);
            Enter(index);
            return;
        }
        std::size_t i = 0;
        for (const Model::Part& part : thing.model->parts) {
            const Place place = thing.places[i++];
            _batches[place.batch]->Place(place.instance, PartMatrix(thing, part));
        }
        for (const ShadeDisc& shade : thing.model->shades) {
            const Place place = thing.places[i++];
            _batches[place.batch]->Place(place.instance, ShadeMatrix(thing, shade));
        }
    }

    /// Square of the world, and whether it throws shadows. Whatever is larger shares one zone.
    static std::array<int, 3> ZoneOf(const Thing& thing) {
        const Bounds bounds = thing.model->bounds.Moved(thing.at);
        const Vec3 centre = bounds.Centre(), size = bounds.Size();
        if (std::max(size.x, size.z) > ZONE_WIDTH) return {1 << 20, 1 << 20, thing.options.throwsShadow};
        return {static_cast<int>(std::floor(centre.x / ZONE_WIDTH)), static_cast<int>(std::floor(centre.z / ZONE_WIDTH)), thing.options.throwsShadow};
    }

    void MergeZones() {
        for (auto& [key, zone] : _zones) {
            if (!zone.hasChanged) continue;
            zone.hasChanged = false;
            _hasStillShadowChanged = true;
            Mesh merged;
            for (const std::uint32_t index : zone.things) Merge(_things[index], merged);
            merged.Measure();
            zone.bounds = merged.bounds;
            zone.buffers.Fill(merged);
            if (zone.vertexArray) continue;
            glGenVertexArrays(1, &zone.vertexArray);
            glBindVertexArray(zone.vertexArray);
            glBindBuffer(GL_ARRAY_BUFFER, zone.buffers.vertices);
            DescribeVertices();
            glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, zone.buffers.indices);
            glBindVertexArray(0);
        }
    }

    static void Merge(const Thing& thing, Mesh& merged) {
        const Vec3 tint = Linear(thing.options.look.tint);
        Vec3 dyes[3] = {Vec3(1)};
        for (std::size_t i = 0; i < 2; ++i) dyes[i + 1] = MeshVertex::UnpackColour(DyeOf(thing, i));
        const bool isPlain = tint == Vec3(1);
        for (const Model::Part& part : thing.model->parts) {
            const Mat4 at = PartMatrix(thing, part);
            const Mat3 turn(at);
            const bool isMirrored = glm::determinant(turn) < 0;
            const std::uint32_t base = static_cast<std::uint32_t>(merged.vertices.size());
            for (MeshVertex vertex : part.mesh.vertices) {
                vertex.position = Vec3(at * Vec4(vertex.position, 1));
                vertex.normal = MeshVertex::PackNormal(glm::normalize(turn * MeshVertex::UnpackNormal(vertex.normal)));
                const std::uint32_t dye = vertex.colour >> 30;
                if (dye || !isPlain) vertex.colour = MeshVertex::PackColour(MeshVertex::UnpackColour(vertex.colour) * tint * dyes[std::min(dye, 2u)]);
                merged.vertices.push_back(vertex);
            }
            for (std::size_t i = 0; i < part.mesh.indices.size(); i += 3) {
                const std::uint32_t* corner = &part.mesh.indices[i];
                merged.indices.insert(merged.indices.end(), {base + corner[0], base + corner[isMirrored ? 2 : 1], base + corner[isMirrored ? 1 : 2]});
            }
        }
    }

    /// Finds out what is seen, and sends the batches in which something has changed, seen things first.
    void Prepare(const Frustum& frustum) {
        for (const auto& pointer : _batches) {
            Batch& batch = *pointer;
            const std::size_t count = batch.instances.size();
            if (batch.hasChanged && batch.key.throwsShadow) _hasMovingShadowChanged = true;
            bool isDifferent = batch.hasChanged;
            GLsizei seenCount = 0;
            for (std::size_t i = 0; i < count; ++i) {
                const Vec4 ball = batch.balls[i];
                const std::uint8_t isSeen = frustum.SeesBall(Vec3(ball), ball.w);
                isDifferent |= isSeen != batch.isSeen[i];
                batch.isSeen[i] = isSeen;
                seenCount += isSeen;
            }
            batch.seenCount = seenCount;
            const bool hasOrder = batch.key.covering == Covering::BLENDED && batch.layer == Layer::BODY && seenCount > 1;
            if ((!isDifferent && !hasOrder) || count == 0) {
                batch.hasChanged = false;
                continue;
            }
            batch.hasChanged = false;
            _staged.resize(count);
            std::size_t seen = 0, unseen = static_cast<std::size_t>(seenCount);
            for (std::size_t i = 0; i < count; ++i) _staged[batch.isSeen[i] ? seen++ : unseen++] = batch.instances[i];
            if (hasOrder) {
                std::sort(_staged.begin(), _staged.begin() + seenCount, [&](const Instance& a, const Instance& b) { return DepthOf(a) > DepthOf(b); });
            }
            glBindBuffer(GL_ARRAY_BUFFER, batch.instanceBuffer);
            glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(count * sizeof(Instance)), _staged.data(), GL_STREAM_DRAW);
        }
        for (auto& [key, zone] : _zones) _isZoneSeen[&zone] = zone.buffers.count && frustum.SeesBox(zone.bounds.low, zone.bounds.high);
    }
    float DepthOf(const Instance& instance) const { return DepthOf(Vec3(instance.rows[0].w, instance.rows[1].w, instance.rows[2].w)); }
    float DepthOf(Vec3 at) const { return (_view * Vec4(at, 1)).z; }

    void DrawBatch(const Batch& batch, GLsizei count, std::size_t& triangles) {
        if (count == 0) return;
        glFrontFace(batch.key.isMirrored ? GL_CCW : GL_CW);
        glBindVertexArray(batch.vertexArray);
        glDrawElementsInstanced(GL_TRIANGLES, batch.buffers->count, GL_UNSIGNED_INT, nullptr, count);
        ++_statistics.drawCalls;
        triangles += static_cast<std::size_t>(batch.buffers->count / 3) * static_cast<std::size_t>(count);
    }
    void DrawZone(const Zone& zone, std::size_t& triangles) {
        glFrontFace(GL_CW);
        glBindVertexArray(zone.vertexArray);
        glDrawElements(GL_TRIANGLES, zone.buffers.count, GL_UNSIGNED_INT, nullptr);
        ++_statistics.drawCalls;
        triangles += static_cast<std::size_t>(zone.buffers.count / 3);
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

    // ---- shadows

    void DeleteShadowMaps() {
        for (ShadowMap& map : _shadowMaps) {
            glDeleteFramebuffers(1, &map.framebuffer);
            glDeleteTextures(1, &map.texture);
            map = {};
        }
        _hasStillShadowChanged = _hasMovingShadowChanged = true;
    }

    void MakeShadowMaps() {
        if (_shadowMaps[0].texture) return;
        for (ShadowMap& map : _shadowMaps) {
            glGenTextures(1, &map.texture);
            glBindTexture(GL_TEXTURE_2D, map.texture);
            glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, _quality.shadowSize, _quality.shadowSize);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
            for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
            for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
            glGenFramebuffers(1, &map.framebuffer);
            glBindFramebuffer(GL_FRAMEBUFFER, map.framebuffer);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, map.texture, 0);
            const GLenum none = GL_NONE;
            glDrawBuffers(1, &none);
            glReadBuffer(GL_NONE);
        }
    }

    void DrawShadows() {
        const Vec3 sun = glm::normalize(_light->sunFrom), centre = _light->shadowCentre;
        const float reach = _light->shadowReach;
        const Vec3 up = std::abs(sun.z) > 0.99f ? UP : FORWARD;
        const Mat4 toSun = glm::orthoLH_NO(-reach, reach, -reach, reach, SUN_NEAR, SUN_FAR) * glm::lookAtLH(centre + sun * SUN_DISTANCE, centre, up);
        Mat4 half(0.5f);
        half[3] = Vec4(0.5f, 0.5f, 0.5f, 1);
        _sunDirection = sun;
        _sunMatrix = half * toSun;
        if (_quality.shadowSize <= 0) return;
        MakeShadowMaps();
        if (toSun != _lastToSun) {
            _lastToSun = toSun;
            _hasStillShadowChanged = true;
        }
        if (!_hasStillShadowChanged && !_hasMovingShadowChanged) return;

        glViewport(0, 0, _quality.shadowSize, _quality.shadowSize);
        glEnable(GL_DEPTH_TEST);
        glDepthMask(GL_TRUE);
        glDisable(GL_CULL_FACE);
        glDisable(GL_BLEND);
        _depth->Use();
        _depth->Set("uSunProjection", toSun);
        if (_hasStillShadowChanged) {
            // Still things are drawn once, and copied below the moving ones from then on.
            glBindFramebuffer(GL_FRAMEBUFFER, _shadowMaps[STILL].framebuffer);
            glClear(GL_DEPTH_BUFFER_BIT);
            _depth->Set("uSize", 1.0f);
            SetPlainInstance();
            const Frustum frustum(toSun);
            for (const auto& [key, zone] : _zones) {
                if (key[2] && zone.buffers.count && frustum.SeesBox(zone.bounds.low, zone.bounds.high)) DrawZone(zone, _statistics.shadowTriangles);
            }
        }
        _hasStillShadowChanged = _hasMovingShadowChanged = false;
        glBindFramebuffer(GL_READ_FRAMEBUFFER, _shadowMaps[STILL].framebuffer);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _shadowMaps[ALL].framebuffer);
        const GLint size = _quality.shadowSize;
        glBlitFramebuffer(0, 0, size, size, 0, 0, size, size, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
        glBindFramebuffer(GL_FRAMEBUFFER, _shadowMaps[ALL].framebuffer);
        for (const auto& batch : _batches) {
            if (!batch->key.throwsShadow || batch->instances.empty()) continue;
            _depth->Set("uSize", batch->shadowScale);
            DrawBatch(*batch, static_cast<GLsizei>(batch->instances.size()), _statistics.shadowTriangles);
        }
    }

    // ---- the picture

    void DeletePicture() {
        glDeleteFramebuffers(1, &_picture.framebuffer);
        glDeleteFramebuffers(1, &_picture.joined);
        glDeleteRenderbuffers(3, _picture.buffers);
        _picture = {};
    }

    void MakePicture(int width, int height) {
        if (_picture.width == width && _picture.height == height) return;
        DeletePicture();
        _picture.width = width;
        _picture.height = height;
        GLint most = 1;
        glGetIntegerv(GL_MAX_SAMPLES, &most);
        _picture.samples = std::clamp(_quality.samples, 1, std::max(1, most));
        const GLsizei samples = _picture.samples > 1 ? _picture.samples : 0;
        glGenRenderbuffers(3, _picture.buffers);
        glGenFramebuffers(1, &_picture.framebuffer);
        glGenFramebuffers(1, &_picture.joined);
        glBindRenderbuffer(GL_RENDERBUFFER, _picture.buffers[0]);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
        glBindRenderbuffer(GL_RENDERBUFFER, _picture.buffers[1]);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, width, height);
        glBindFramebuffer(GL_FRAMEBUFFER, _picture.framebuffer);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _picture.buffers[0]);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, _picture.buffers[1]);
        if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) Log::Error("Cannot make a picture to draw into");
        if (!samples) return;
        glBindRenderbuffer(GL_RENDERBUFFER, _picture.buffers[2]);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
        glBindFramebuffer(GL_FRAMEBUFFER, _picture.joined);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, _picture.buffers[2]);
    }

    void DrawBackdrop(float heightByWidth) {
        const WorldLight& light = *_light;
        glDepthMask(GL_TRUE);
        glClearColor(light.fog.r, light.fog.g, light.fog.b, 1);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
        if (light.backdrop.empty()) return;
        constexpr std::size_t MOST = 8;
        Vec4 stops[MOST], halo[MOST];
        float haloAt[MOST];
        const std::size_t stopCount = std::min(light.backdrop.size(), MOST), haloCount = light.halo.radius > 0 ? std::min(light.halo.stops.size(), MOST) : 0;
        for (std::size_t i = 0; i < stopCount; ++i) {
            const WorldLight::Stop& stop = light.backdrop[i];
            stops[i] = {stop.colour.r, stop.colour.g, stop.colour.b, stop.at};
        }
        for (std::size_t i = 0; i < haloCount; ++i) {
            const WorldLight::Stop& stop = light.halo.stops[i];
            halo[i] = {stop.colour.r, stop.colour.g, stop.colour.b, stop.colour.a};
            haloAt[i] = stop.at;
        }
        glDisable(GL_DEPTH_TEST);
        glDisable(GL_CULL_FACE);
        glDisable(GL_BLEND);
        const Program& program = *_backdrop;
        program.Use();
        glUniform4fv(program["uStops"], static_cast<GLsizei>(stopCount), &stops[0].x);
        if (haloCount) {
            glUniform4fv(program["uHalo"], static_cast<GLsizei>(haloCount), &halo[0].x);
            glUniform1fv(program["uHaloAt"], static_cast<GLsizei>(haloCount), haloAt);
        }
        program.Set("uStopCount", static_cast<int>(stopCount));
        program.Set("uHaloCount", static_cast<int>(haloCount));
        program.Set("uHaloPlace", Vec3(light.halo.centre, std::max(light.halo.radius, 1e-5f)));
        program.Set("uHeight", heightByWidth);
        glBindVertexArray(_noVertices);
        glDrawArrays(GL_TRIANGLES, 0, 3);
        ++_statistics.drawCalls;
    }

    void UseBody(const Program& program) {
        program.Use();
        program.Set("uView", _view);
        program.Set("uProjection", _projection);
        program.Set("uSunMatrix", _sunMatrix);
        program.Set("uSunDirection", _sunDirection);
        program.Set("uSun", _light->sun.Linear());
        program.Set("uSky", _light->sky.Linear());
        program.Set("uGround", _light->ground.Linear());
        program.Set("uFog", Linear(_light->fog));
        program.Set("uFogRange", _light->fogRange);
        program.Set("uSoftness", 2.0f / static_cast<float>(std::max(_quality.shadowSize, 1)));
        program.Set("uTime", std::fmod(std::chrono::duration<float>(std::chrono::steady_clock::now() - _start).count(), 100.0f));
        program.Set("uSunMap", 0);
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, _shadowMaps[ALL].texture);
    }

    void DrawBodies() {
        glEnable(GL_DEPTH_TEST);
        glEnable(GL_CULL_FACE);
        glDisable(GL_BLEND);
        UseBody(*_body);
        // Small things first, then the ground below them: what is hidden costs little.
        for (const auto& batch : _batches) {
            if (batch->layer == Layer::BODY && batch->key.covering == Covering::SOLID) DrawBatch(*batch, batch->seenCount, _statistics.triangles);
        }
        SetPlainInstance();
        std::vector<std::pair<float, const Zone*>> zones;
        for (const auto& [key, zone] : _zones) {
            if (_isZoneSeen[&zone]) zones.emplace_back(key[0] == 1 << 20 ? 1e9f : glm::length(zone.bounds.Centre() - _cameraAt), &zone);
        }
        std::ranges::sort(zones, {}, &std::pair<float, const Zone*>::first);
        for (const auto& [distance, zone] : zones) DrawZone(*zone, _statistics.triangles);

        bool isUsed = false;
        for (const auto& batch : _batches) {
            if (batch->key.covering != Covering::MASKED || !batch->seenCount) continue;
            if (!isUsed) UseBody(*_maskedBody);
            isUsed = true;
            DrawBatch(*batch, batch->seenCount, _statistics.triangles);
        }
    }

    void DrawShades() {
        _shade->Use();
        _shade->Set("uView", _view);
        _shade->Set("uProjection", _projection);
        glDisable(GL_CULL_FACE);
        glEnable(GL_BLEND);
        glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
        glDepthMask(GL_FALSE);
        for (const auto& batch : _batches) {
            if (batch->layer == Layer::SHADE) DrawBatch(*batch, batch->seenCount, _statistics.triangles);
        }
    }

    void DrawBlended() {
        std::vector<std::pair<float, const Batch*>> order;
        for (const auto& batch : _batches) {
            const Covering covering = batch->key.covering;
            if (batch->layer != Layer::BODY || !batch->seenCount || (covering != Covering::BLENDED && covering != Covering::ADDED)) continue;
            float farthest = 0;
            for (std::size_t i = 0; i < batch->balls.size(); ++i) {
                if (batch->isSeen[i]) farthest = std::max(farthest, DepthOf(Vec3(batch->balls[i])));
            }
            order.emplace_back(-farthest, batch.get());
        }
        if (order.empty()) return;
        std::ranges::sort(order, {}, &std::pair<float, const Batch*>::first);
        glEnable(GL_CULL_FACE);
        UseBody(*_body);
        for (const auto& [depth, batch] : order) {
            const bool isAdded = batch->key.covering == Covering::ADDED;
            if (!isAdded) {
                // First only the depth, so that a thing never shows through itself.
                std::size_t uncounted = 0;
                glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
                glDepthMask(GL_TRUE);
                DrawBatch(*batch, batch->seenCount, uncounted);
                glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
                glDepthMask(GL_FALSE);
            }
            glBlendFunc(GL_SRC_ALPHA, isAdded ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
            DrawBatch(*batch, batch->seenCount, _statistics.triangles);
        }
    }

    void DrawSprites() {
        if (_sprites.empty()) return;
        for (Sprite& sprite : _sprites) sprite.turn = glm::radians(sprite.turn);
        std::vector<std::pair<float, std::uint32_t>> order;
        for (std::uint32_t i = 0; i < _sprites.size(); ++i) order.emplace_back(static_cast<float>(_sprites[i].order) * 1e6f - DepthOf(_sprites[i].at), i);
        std::ranges::stable_sort(order, {}, &std::pair<float, std::uint32_t>::first);
        std::vector<Vec4> data;
        data.reserve(_sprites.size() * 3);
        for (const auto& [depth, i] : order) {
            const Sprite& sprite = _sprites[i];
            data.insert(data.end(), {Vec4(sprite.at, sprite.turn), Vec4(sprite.size / 2.0f, static_cast<float>(sprite.shape), 0),
                                     Vec4(sprite.colour.r, sprite.colour.g, sprite.colour.b, sprite.colour.a)});
        }
        glBindVertexArray(_spriteArray);
        glBindBuffer(GL_ARRAY_BUFFER, _spriteBuffer);
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(data.size() * sizeof(Vec4)), data.data(), GL_STREAM_DRAW);
        for (GLuint i = 0; i < 3; ++i) {
            glEnableVertexAttribArray(i);
            glVertexAttribPointer(i, 4, GL_FLOAT, GL_FALSE, sizeof(Vec4) * 3, reinterpret_cast<void*>(i * sizeof(Vec4)));
            glVertexAttribDivisor(i, 1);
        }
        _sprite->Use();
        _sprite->Set("uView", _view);
        _sprite->Set("uProjection", _projection);
        glDisable(GL_CULL_FACE);
        glEnable(GL_BLEND);
        glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
        glDepthMask(GL_FALSE);
        glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(_sprites.size()));
        ++_statistics.drawCalls;
        _statistics.triangles += _sprites.size() * 2;
    }

    Quality _quality;
    Mesh _shades[2];
    std::unique_ptr<Program> _body, _maskedBody, _depth, _shade, _sprite, _backdrop;

    std::vector<Thing> _things;
    std::vector<std::uint32_t> _free;
    std::uint32_t _lastAge = 0;
    std::vector<std::unique_ptr<Batch>> _batches;
    std::map<Batch::Key, std::uint32_t> _batchOf;
    std::map<std::array<int, 3>, Zone> _zones;
    std::unordered_map<const Zone*, bool> _isZoneSeen;
    std::unordered_map<const Mesh*, std::unique_ptr<Buffers>> _meshes;
    std::vector<Instance> _staged;
    std::vector<Id> _once;
    std::vector<Sprite> _sprites;

    struct ShadowMap {
        GLuint framebuffer = 0, texture = 0;
    };
    enum { STILL, ALL };
    ShadowMap _shadowMaps[2];
    bool _hasStillShadowChanged = true, _hasMovingShadowChanged = true;
    Mat4 _lastToSun{0}, _sunMatrix{1};
    Vec3 _sunDirection{UP};

    struct {
        int width = 0, height = 0, samples = 1;
        GLuint framebuffer = 0, joined = 0, buffers[3] = {0, 0, 0};
    } _picture;
    GLuint _noVertices = 0, _spriteArray = 0, _spriteBuffer = 0;

    const WorldLight* _light = nullptr;
    Mat4 _view{1}, _projection{1};
    Vec3 _cameraAt{0};
    float _widthByHeight = 1;
    Statistics _statistics;
    std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};

WorldRenderer::WorldRenderer(const Quality& quality) : _impl(std::make_unique<Impl>(quality)) {}
WorldRenderer::~WorldRenderer() = default;
WorldRenderer::Id WorldRenderer::Add(const Model& model, const Mat4& at, const Options& options) { return _impl->Add(model, at, options); }
void WorldRenderer::Remove(Id id) { _impl->Remove(id); }
void WorldRenderer::Move(Id id, const Mat4& at) { _impl->Move(id, at); }
void WorldRenderer::MoveJoints(Id id, std::span<const Mat4> joints) { _impl->MoveJoints(id, joints); }
void WorldRenderer::Dress(Id id, const Look& look) { _impl->Dress(id, look); }
void WorldRenderer::Show(Id id, bool isShown) { _impl->Show(id, isShown); }
void WorldRenderer::DrawOnce(const Model& model, const Mat4& at, const Look& look) { _impl->DrawOnce(model, at, look); }
void WorldRenderer::DrawOnce(std::span<const Sprite> sprites) { _impl->DrawOnce(sprites); }
void WorldRenderer::Draw(const CameraView& camera, const WorldLight& light, int x, int y, int width, int height, unsigned framebuffer) {
    _impl->Draw(camera, light, x, y, width, height, framebuffer);
}
const WorldRenderer::Statistics& WorldRenderer::LastPicture() const { return _impl->LastPicture(); }
void WorldRenderer::SetQuality(const Quality& quality) { _impl->SetQuality(quality); }
