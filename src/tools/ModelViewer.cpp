// Renders models and scenes to pictures, and lays pictures beside each other. For people who make the world.
#include <epoxy/gl.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <ctime>
#include <map>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/input/Screen.h"
#include "platform/io/Json.h"
#include "platform/render/Display.h"
#include "platform/render/ModelLibrary.h"
#include "platform/render/PlanetBuilder.h"
#include "platform/render/PoseClip.h"
#include "platform/render/WorldRenderer.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "platform/world/WorldView.h"

namespace {
using Stopwatch = std::chrono::steady_clock;
double Since(Stopwatch::time_point start) {
    return std::chrono::duration<double, std::milli>(Stopwatch::now() - start).count();
}

constexpr const char* HELP = R"(model-viewer: pictures of the world

  --model NAME            one model, seen from above at an angle
  --scene FILE            a composed picture (data/look/scenes)
  --game FILE             a scene of the game (data/scenes, tests/scenes/.../scenes), after half a second
  --out FILE.png          where the picture goes (model.png)
  --size 1080x1920
  --frames N              draw N pictures in which all people move, and print how long they take
  --cache FOLDER          keep built meshes there
  --weak                  as on a weak device
  --quality 4,2048,16,1   samples a pixel, width of the shadow map, its taps, resolution, and perhaps the tolerance
  --camera x,y,z,turnx,turny,fov

  --compare A.png B.png OUT.png    both and their difference, and the mean difference
  --crop IN.png x,y,w,h TIMES OUT.png
)";

Vec3 ReadVector(const Json& list, Vec3 otherwise = Vec3(0)) {
    if (list.IsNumber()) return Vec3(list.AsFloat());
    return list.Size() == 3 ? Vec3(list[0].AsFloat(), list[1].AsFloat(), list[2].AsFloat()) : otherwise;
}

std::optional<Json> ReadFile(const Files::Path& file) {
    const std::optional<std::string> text = Files::Read(file);
    if (!text) {
        Log::Error("No such file", file.string());
        return {};
    }
    try {
        return Json::Parse(*text, JsonComments::ALLOWED);
    } catch (const JsonError& error) {
        Log::Error(error.what(), file.string());
        return {};
    }
}

/// Of the sea, where boats float.
constexpr float GLOBE_RADIUS = 13;

/// Where something stands on the globe: upright, but leaning towards the pole.
Mat4 OnGlobe(const Json& node) {
    const Json on = node["on"];
    if (!on) return Mat4(1);
    const float longitude = glm::radians(on[1].AsFloat());
    const Vec3 outward(Planet::Direction({on[0].AsDouble(), on[1].AsDouble()}));
    const Vec3 up = glm::normalize(outward + Vec3(0, node["lean"].AsFloat(0.45f), 0));
    const Vec3 right(std::cos(longitude), 0, std::sin(longitude));
    const Mat4 frame(Vec4(right, 0), Vec4(up, 0), Vec4(glm::cross(right, up), 0),
                     Vec4(outward * node["r"].AsFloat(GLOBE_RADIUS), 1));
    return frame * Placement(Vec3(0), Vec3(0, on[2].AsFloat(), 0));
}

Mat4 PlaceOf(const Json& node) {
    return OnGlobe(node) *
           Placement(ReadVector(node["at"]), ReadVector(node["turn"]), ReadVector(node["scale"], Vec3(1)));
}

struct Person {
    WorldRenderer::Id id;
    Mat4 at{1};
    const PoseClip* clip = nullptr;
    float time = 0;
    Vec3 shift{0};
};

class Scene {
public:
    Scene(ModelLibrary& models, WorldRenderer& renderer) : _models(models), _renderer(renderer) {
        if (const auto clips = ReadFile(Files::DataFolder() / "look/clips.json"))
            _clips = PoseClip::ReadAll(*clips, models.People());
        if (const auto day = ReadFile(Files::DataFolder() / "look/light.json")) light.Read((*day)["day"]);
    }

    WorldLight light;
    CameraView camera;
    std::vector<Person> people;
    std::vector<ParticleQuad> sprites;

    void Read(const Json& file) {
        if (const Json other = file["include"]) {
            if (const auto included = ReadFile(Files::DataFolder() / "look/scenes" / (other.AsText() + ".json")))
                Read(*included);
        }
        Preload(file);
        light.Read(file["light"]);
        if (const Json node = file["camera"]) ReadCamera(node);
        if (const Json globe = file["globe"]) _renderer.Add(_models.Get(globe["recipe"].AsText()), Mat4(1));
        for (const char* list : {"objects", "things"}) {
            for (const Json& thing : file[list].Elements()) Add(thing["recipe"].AsText(), PlaceOf(thing), thing);
        }
        for (const Json& table : file["tables"].Elements()) ReadTable(table);
        for (const Json& person : file["people"].Elements()) ReadPerson(person);
        for (const Json& particle : file["particles"].Elements()) ReadSprite(particle);
    }

    void Pose(float seconds) {
        std::array<Mat4, Figure::MAX_JOINTS> joints;
        for (const Person& person : people) {
            FigurePose pose;
            if (person.clip) person.clip->Apply(person.time + seconds, pose);
            pose.shift += person.shift;
            pose.Place(_models.People(), person.at, joints);
            _renderer.MoveJoints(person.id, {joints.data(), _models.People().joints.size()});
        }
    }

private:
    void Preload(const Json& file) {
        std::vector<std::string> names;
        const auto collect = [&](const auto& self, const Json& node) -> void {
            if (const Json name = node["recipe"]) names.push_back(name.AsText());
            for (const char* key : {"who", "table", "chair", "dish"}) {
                if (const Json name = node[key]) names.push_back(name.AsText());
            }
            for (const Json::Member& member : node.Members()) self(self, member.value);
            for (const Json& element : node.Elements()) self(self, element);
        };
        collect(collect, file);
        _models.Load(names);
    }

    void Add(const std::string& recipe, const Mat4& at, const Json& look = {}) {
        WorldRenderer::Options options{.isStatic = true, .throwsShadow = look["cast"].AsBool(true)};
        if (const auto tint = Colour::FromText(look["tint"].AsText())) options.look.tint = *tint;
        _renderer.Add(_models.Get(recipe), at, options);
    }

    void ReadCamera(const Json& node) {
        const Mat4 frame = OnGlobe(node);
        const Vec3 at = Vec3(frame * Vec4(ReadVector(node["at"]), 1));
        camera.position = at + ReadVector(node["rig"]);
        camera.rotation = FromEuler(ReadVector(node["turn"]));
        if (const Json look = node["look"])
            camera.rotation = LookRotation(Vec3(frame * Vec4(ReadVector(look), 1)) - at, Vec3(frame[1]));
        camera.fieldOfView = node["fov"].AsFloat(36);
        camera.nearest = 2;
        camera.farthest = node["far"].AsFloat(250);
    }

    void ReadPerson(const Json& node, const Mat4& above = Mat4(1)) {
        Person person;
        person.at = above * PlaceOf(node);
        const Model& model = _models.Get(node["who"].AsText());
        const auto clip = _clips.find(node["does"].AsText("stand"));
        if (clip == _clips.end()) Log::Error("No such clip", node["does"].AsText());
        person.clip = clip == _clips.end() ? nullptr : &clip->second;
        person.time = node["when"].AsFloat();
        person.shift = ReadVector(node["move"]);
        person.id = _renderer.Add(model, person.at);
        people.push_back(person);

        FigurePose pose;
        if (person.clip) person.clip->Apply(person.time, pose);
        pose.shift += person.shift;
        std::array<Mat4, Figure::MAX_JOINTS> joints;
        pose.Place(_models.People(), person.at, joints);
        for (const Json& held : node["holds"].Elements()) {
            const int joint = _models.People().Find(held["part"].AsText());
            if (joint < 0) continue;
            Mat4 at = joints[static_cast<std::size_t>(joint)] *
                      Placement(ReadVector(held["at"]), ReadVector(held["turn"]), ReadVector(held["scale"], Vec3(1)));
            if (const Json upright = held["upright"]) {
                const Vec3 hand(at[3]);
                at = person.at * Placement(Vec3(0), ReadVector(upright), ReadVector(held["scale"], Vec3(1)));
                at[3] = Vec4(hand, 1);
            }
            Add(held["recipe"].AsText(), at);
        }
        if (!node["seated"].AsBool()) Add("person-shade", person.at);
    }

    void ReadTable(const Json& node) {
        const Mat4 at = PlaceOf(node);
        Add(node["table"].AsText(), at);
        for (const Json& extra : node["with"].Elements())
            Add(extra.AsText(), at * Placement(Vec3(0, extra.AsText().starts_with("decor") ? 0.058f : 0, 0), Vec3(0)));
        const Json seats = node["seats"];
        for (const Json& seat : seats.Elements()) {
            const float angle = seat.AsFloat();
            Add(node["chair"].AsText(),
                at * Placement(Vec3(0), Vec3(0, angle, 0)) * Placement(Vec3(0, 0, 1.2f), Vec3(0, 180, 0)));
        }
        for (const Json& guest : node["guests"].Elements()) {
            const Mat4 seat = at * Placement(Vec3(0), Vec3(0, seats[guest["seat"].AsInt()].AsFloat(), 0));
            ReadPerson(guest, seat * Placement(Vec3(0, 0, 1.2f), Vec3(0, 180, 0)));
            if (const Json dish = guest["dish"])
                Add(dish.AsText(), seat * Placement(Vec3(0, 1, 0.6f), Vec3(0, 180, 0)));
        }
    }

    void ReadSprite(const Json& node) {
        static const std::map<std::string, ParticleQuad::Shape> SHAPES{{"dot", ParticleQuad::Shape::DOT},
                                                                       {"soft", ParticleQuad::Shape::SOFT},
                                                                       {"star", ParticleQuad::Shape::STAR},
                                                                       {"streak", ParticleQuad::Shape::STREAK},
                                                                       {"paper", ParticleQuad::Shape::PAPER}};
        ParticleQuad sprite;
        const auto shape = SHAPES.find(node["kind"].AsText());
        if (shape != SHAPES.end()) sprite.shape = shape->second;
        sprite.at = Vec3(OnGlobe(node) * Vec4(ReadVector(node["at"]), 1));
        const float size = node["size"].AsFloat(1);
        sprite.size = {size * node["thin"].AsFloat(1), size};
        sprite.turn = node["turn"].AsFloat();
        sprite.colour =
            Colour::FromText(node["colour"].AsText()).value_or(Colour()).WithAlpha(node["alpha"].AsFloat(1));
        sprite.order = node["order"].AsInt();
        sprites.push_back(sprite);
    }

    ModelLibrary& _models;
    WorldRenderer& _renderer;
    std::map<std::string, PoseClip, std::less<>> _clips;
};

int Compare(const char* first, const char* second, const char* out) {
    const auto a = Picture::ReadPng(first), b = Picture::ReadPng(second);
    if (!a || !b || a->width != b->width || a->height != b->height) {
        Log::Error("Two pictures of one size are needed");
        return 1;
    }
    Picture all{a->width * 3, a->height, std::vector<std::uint8_t>(a->pixels.size() * 3)};
    double sum = 0;
    std::size_t far = 0;
    for (int y = 0; y < a->height; ++y) {
        for (int x = 0; x < a->width; ++x) {
            const std::size_t from = (static_cast<std::size_t>(y) * a->width + x) * 4,
                              to = (static_cast<std::size_t>(y) * all.width + x) * 4;
            int most = 0;
            for (std::size_t c = 0; c < 4; ++c) {
                const int difference = std::abs(a->pixels[from + c] - b->pixels[from + c]);
                all.pixels[to + c] = a->pixels[from + c];
                all.pixels[to + a->width * 4u + c] = b->pixels[from + c];
                all.pixels[to + a->width * 8u + c] =
                    c == 3 ? 255 : static_cast<std::uint8_t>(std::min(255, difference * 4));
                if (c == 3) continue;
                sum += difference;
                most = std::max(most, difference);
            }
            far += most > 24;
        }
    }
    const double pixels = static_cast<double>(a->width) * a->height;
    fmt::print("mean difference {:.3f} of 255; {:.2f}% of the pixels differ by more than 24\n", sum / pixels / 3,
               100 * static_cast<double>(far) / pixels);
    return all.WritePng(out) ? 0 : 1;
}

int Crop(const char* in, const char* area, int times, const char* out) {
    const auto picture = Picture::ReadPng(in);
    int x = 0, y = 0, w = 0, h = 0;
    if (!picture || std::sscanf(area, "%d,%d,%d,%d", &x, &y, &w, &h) != 4 || times < 1) return 1;
    Picture part{w * times, h * times, {}};
    for (int row = 0; row < part.height; ++row) {
        for (int column = 0; column < part.width; ++column) {
            const int fromX = std::clamp(x + column / times, 0, picture->width - 1),
                      fromY = std::clamp(y + row / times, 0, picture->height - 1);
            const std::uint8_t* pixel =
                &picture->pixels[(static_cast<std::size_t>(fromY) * picture->width + fromX) * 4];
            part.pixels.insert(part.pixels.end(), pixel, pixel + 4);
        }
    }
    return part.WritePng(out) ? 0 : 1;
}
int DrawGameScene(const Files::Path& file, Display& display, const WorldView::Options& options, int frames,
                  const std::string& out) {
    App app;
    Screen::Set(Vec2(display.Width(), display.Height()));
    Resources::AddFolder(std::filesystem::absolute(file).parent_path().parent_path());
    if (!Scenes::Load(file.stem().string())) return 1;
    WorldView::Open(options);
    app.RunFor(0.5);
    const auto draw = [] {
        if (!WorldView::Draw()) Log::Error("The scene has no camera");
        glFinish();
    };
    const auto start = Stopwatch::now();
    draw();
    const bool isWritten = display.Read().WritePng(out);
    const WorldRenderer::Statistics first = WorldView::LastPicture();
    fmt::print("first picture after {:.0f} ms: {} draw calls, {} triangles and {} for shadows\n", Since(start),
               first.drawCalls, first.triangles, first.shadowTriangles);
    if (frames > 0) {
        const auto from = Stopwatch::now();
        const std::clock_t work = std::clock();
        for (int i = 0; i < frames; ++i) {
            app.Frame(1 / 60.0);
            draw();
        }
        fmt::print("{:.2f} ms a picture ({:.1f} ms of work on all cores), {} draw calls\n", Since(from) / frames,
                   static_cast<double>(std::clock() - work) * 1000 / CLOCKS_PER_SEC / frames,
                   WorldView::LastPicture().drawCalls);
    }
    return isWritten ? 0 : 1;
}
}  // namespace

int main(int count, char** arguments) {
    const std::vector<std::string> all(arguments + 1, arguments + count);
    if (all.size() == 4 && all[0] == "--compare") return Compare(all[1].c_str(), all[2].c_str(), all[3].c_str());
    if (all.size() == 5 && all[0] == "--crop")
        return Crop(all[1].c_str(), all[2].c_str(), std::atoi(all[3].c_str()), all[4].c_str());

    std::string model, scene, game, out = "model.png", cache;
    int width = 1080, height = 1920, frames = 0;
    bool isWeak = false;
    WorldRenderer::Quality quality;
    float view[6];
    bool hasView = false;
    for (std::size_t i = 0; i < all.size(); ++i) {
        const std::string value = i + 1 < all.size() ? all[i + 1] : "";
        if (all[i] == "--weak") {
            isWeak = true;
            quality = WorldRenderer::Quality::ForWeakDevices();
            continue;
        }
        if (all[i] == "--model")
            model = value;
        else if (all[i] == "--scene")
            scene = value;
        else if (all[i] == "--game")
            game = value;
        else if (all[i] == "--out")
            out = value;
        else if (all[i] == "--cache")
            cache = value;
        else if (all[i] == "--frames")
            frames = std::atoi(value.c_str());
        else if (all[i] == "--size")
            std::sscanf(value.c_str(), "%dx%d", &width, &height);
        else if (all[i] == "--quality")
            std::sscanf(value.c_str(), "%d,%d,%d,%f,%f", &quality.samples, &quality.shadowSize, &quality.shadowTaps,
                        &quality.resolution, &quality.tolerance);
        else if (all[i] == "--camera")
            hasView = std::sscanf(value.c_str(), "%f,%f,%f,%f,%f,%f", view, view + 1, view + 2, view + 3, view + 4,
                                  view + 5) == 6;
        else
            model.clear(), scene.clear(), game.clear(), i = all.size();
        ++i;
    }
    if (model.empty() && scene.empty() && game.empty()) {
        fmt::print("{}", HELP);
        return 1;
    }

    const auto display =
        Display::Open({.title = "model viewer", .width = width, .height = height, .isOffscreen = true});
    if (!display) return 1;
    if (!game.empty()) return DrawGameScene(game, *display, {.quality = quality, .cacheFolder = cache}, frames, out);
    const auto start = Stopwatch::now();
    ModelLibrary models({.dataFolder = Files::DataFolder(), .cacheFolder = cache, .isCoarse = isWeak});
    WorldRenderer renderer(quality);
    Scene world(models, renderer);
    if (!model.empty()) {
        const Model& shown = models.Get(model);
        renderer.Add(shown, Mat4(1));
        const float radius = std::max(shown.bounds.Radius(), 0.1f);
        const Quat turn = FromEuler({35, 20, 0});
        world.camera = {.position = shown.bounds.Centre() - turn * FORWARD * radius * 4.4f,
                        .rotation = turn,
                        .fieldOfView = 32,
                        .nearest = radius,
                        .farthest = radius * 10};
        world.light.shadowCentre = shown.bounds.Centre();
        world.light.shadowReach = radius * 2;
        world.light.fogRange = {1e4f, 2e4f};
        fmt::print("{}: {} triangles, {:.2f} x {:.2f} x {:.2f} m\n", model, shown.Triangles(), shown.bounds.Size().x,
                   shown.bounds.Size().z, shown.bounds.Size().y);
    } else if (const auto file = ReadFile(scene)) {
        world.Read(*file);
    } else {
        return 1;
    }
    if (hasView) {
        world.camera.position = {view[0], view[1], view[2]};
        world.camera.rotation = FromEuler({view[3], view[4], 0});
        world.camera.fieldOfView = view[5];
    }
    world.Pose(0);
    fmt::print("loading {:.1f} ms, {} models built\n", Since(start), models.BuiltCount());

    const auto draw = [&] {
        renderer.DrawOnce(world.sprites);
        renderer.Draw(world.camera, world.light, 0, 0, width, height);
    };
    draw();
    const bool isWritten = display->Read().WritePng(out);
    const auto& first = renderer.LastPicture();
    fmt::print("first picture: {} draw calls, {} triangles and {} for shadows, prepared in {:.2f} ms\n",
               first.drawCalls, first.triangles, first.shadowTriangles, first.prepareMilliseconds);
    if (frames > 0) {
        double prepare = 0, pose = 0;
        glFinish();
        const auto from = Stopwatch::now();
        const std::clock_t work = std::clock();
        for (int i = 1; i <= frames; ++i) {
            const auto posing = Stopwatch::now();
            world.Pose(static_cast<float>(i) / 60);
            pose += Since(posing);
            draw();
            glFinish();
            prepare += renderer.LastPicture().prepareMilliseconds;
        }
        const auto& last = renderer.LastPicture();
        const double seconds = static_cast<double>(std::clock() - work) / CLOCKS_PER_SEC;
        fmt::print(
            "{} people moving: {:.2f} ms a picture ({:.1f} ms of work on all cores), {:.3f} ms of it posing, {:.3f} ms "
            "preparing; {} draw calls, {} triangles and {} for shadows\n",
            world.people.size(), Since(from) / frames, seconds * 1000 / frames, pose / frames, prepare / frames,
            last.drawCalls, last.triangles, last.shadowTriangles);
    }
    return isWritten ? 0 : 1;
}
