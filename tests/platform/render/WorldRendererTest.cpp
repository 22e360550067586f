/*
 * Draws tiny worlds on a display without a window and checks the colours seen at places of the
 * floor. Recipes are written to a folder, the library turns them into models, the renderer draws
 * those, and the picture is read back for the colour checks, so a look at a colour tells about the
 * latest drawing. Other tests go by counts instead: triangles, draw calls, models built or lines
 * logged. They cover shadows, looks, joints, damaged recipes and the cache of built models.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <set>
#include <thread>

#include "platform/base/Log.h"
#include "platform/render/Display.h"
#include "platform/render/ModelLibrary.h"
#include "platform/render/WorldRenderer.h"

namespace {
/// A small world of its own: a few recipes in a folder that goes with the test, seen from above.
class WorldRendererTest : public testing::Test {
protected:
    // Eight pixels to a metre, as the camera sees 8 metres.
    static constexpr int SIZE = 64;

    // The members are ready before this body runs, so the folder exists by now, and no model has
    // been asked for yet.
    WorldRendererTest() {
        Write("red-box", R"([{"shape": "box", "size": [1, 1, 1], "at": [0, 0.5, 0], "colour": "#FF0000"}])");
        Write("floor", R"([{"shape": "box", "size": [20, 0.1, 20], "at": [0, -0.05, 0], "colour": "#FFFFFF"}])");
        Write("dyed", R"([{"shape": "box", "size": [1, 1, 1], "at": [0, 0.5, 0], "colour": "#00FF00", "dye": 1}])");
        Write(
            "tiles",
            R"([{"shape": "box", "size": [8, 1, 8], "at": [0, 0.5, 0], "colour": "#FF0000", "second": "#0000FF", "pattern": [2, 2]}])");
        Write(
            "puppet",
            R"([{"shape": "box", "size": [1, 1, 1], "colour": "#FF0000", "part": "armL"}, {"shape": "box", "size": [1, 1, 1], "colour": "#0000FF", "part": "armR"}])");
    }
    ~WorldRendererTest() override { std::filesystem::remove_all(_folder); }

    // Replaces a recipe of the same name. The stream is closed at the end of the statement, so the
    // library can read the file right away.
    void Write(const std::string& name, const std::string& recipe) {
        std::ofstream(_folder / "models" / (name + ".json")) << recipe;
    }

    // Moving the camera by x shifts everything the other way in the picture. Whatever size is
    // drawn, the whole display is read.
    void Draw(float x = 0, int width = SIZE, int height = SIZE) {
        // Straight down on a field of 8 by 8 metres.
        const CameraView camera{.position = {x, 20, 0},
                                .rotation = FromEuler({90, 0, 0}),
                                .isOrthographic = true,
                                .height = 8,
                                .nearest = 1,
                                .farthest = 50};
        _renderer.Draw(camera, _light, 0, 0, width, height);
        _picture = _display->Read();
    }
    /// What is seen at a place of the floor: red, green, blue.
    std::array<int, 3> At(float x, float z) const {
        // For (-2, 0) this gives column 16 and row 32. Rows run from far to near, so z = 4 is row
        // 0. Places count from the middle of the picture, not of the world, and x = 4 or z = -4
        // would already lie outside.
        const int column = static_cast<int>((x / 8 + 0.5f) * SIZE), row = static_cast<int>((0.5f - z / 8) * SIZE);
        const std::uint8_t* pixel = &_picture.pixels[static_cast<std::size_t>(row * SIZE + column) * 4];
        return {pixel[0], pixel[1], pixel[2]};
    }
    /// "red", "green", "blue", "white", "grey" or "black".
    std::string ColourAt(float x, float z) const {
        const auto [r, g, b] = At(x, z);
        const int most = std::max({r, g, b}), least = std::min({r, g, b});
        if (most < 20) return "black";
        // No channel stands out when the least is above half the most: (200, 150, 140) is grey,
        // while (200, 90, 80) goes on to be red.
        if (least > most / 2) return least > 235 ? "white" : "grey";
        return most == r ? "red" : most == g ? "green" : "blue";
    }

    // Static, because it runs while the members are still being set up. The process number keeps
    // tests running side by side apart, and leftovers under the same number are removed first.
    static Files::Path MakeFolder() {
        const Files::Path folder = std::filesystem::temp_directory_path() / ("world-" + std::to_string(getpid()));
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder / "models");
        std::filesystem::create_directories(folder / "look");
        // The path is relative, so the tests must be started where data/look can be found.
        for (const char* name : {"palette.json", "figure.json"})
            std::filesystem::copy(Files::Path("data/look") / name, folder / "look" / name);
        return folder;
    }

    // The order of these members matters: the library needs the folder, and the renderer is made
    // after the display and goes before it.
    const Files::Path _folder = MakeFolder();
    std::unique_ptr<Display> _display = Display::Open({.width = SIZE, .height = SIZE, .isOffscreen = true});
    WorldRenderer _renderer{WorldRenderer::Quality()};
    // With black fog, a place where nothing is drawn reads as "black".
    WorldLight _light{.fog = Colour::Hex(0x000000), .shadowCentre = Vec3(0)};
    ModelLibrary _models{{.dataFolder = _folder, .cacheFolder = _folder / "cache"}};
    Picture _picture;
};

TEST_F(WorldRendererTest, ShowsThingsWhereTheyAre) {
    // Static and movable things must look the same. Each round ends with nothing left, so the
    // second starts afresh.
    for (const bool isStatic : {false, true}) {
        const auto floor = _renderer.Add(_models.Get("floor"), Mat4(1), {.isStatic = isStatic});
        const auto box =
            _renderer.Add(_models.Get("red-box"), Placement(Vec3(-2, 0, 0), Vec3(0)), {.isStatic = isStatic});
        Draw();
        EXPECT_EQ(ColourAt(-2, 0), "red");
        EXPECT_EQ(ColourAt(2, 0), "white");
        // The sun stands to the left, in front.
        EXPECT_EQ(ColourAt(-1.3f, 0.4f), "grey") << "no shadow";

        _renderer.Move(box, Placement(Vec3(2, 0, 0), Vec3(0)));
        Draw();
        EXPECT_EQ(ColourAt(-2, 0), "white");
        EXPECT_EQ(ColourAt(-1.3f, 0.4f), "white") << "the shadow stayed behind";
        EXPECT_EQ(ColourAt(2, 0), "red");

        _renderer.Show(box, false);
        Draw();
        EXPECT_EQ(ColourAt(2, 0), "white");
        _renderer.Show(box, true);
        _renderer.Remove(floor);
        Draw();
        EXPECT_EQ(ColourAt(2, 0), "red");
        // With the floor gone, nothing is left here but the fog.
        EXPECT_EQ(ColourAt(-2, 0), "black");
        _renderer.Remove(box);
        _renderer.Remove(box);  // harmless
    }
}

TEST_F(WorldRendererTest, DressesThings) {
    const auto plain = _renderer.Add(_models.Get("dyed"), Placement(Vec3(-3, 0, 0), Vec3(0)));
    const auto still = _renderer.Add(_models.Get("dyed"), Mat4(1), {.isStatic = true});
    const auto white = _renderer.Add(_models.Get("red-box"), Placement(Vec3(3, 0, 0), Vec3(0)));
    Draw();
    EXPECT_EQ(ColourAt(-3, 0), "green");
    EXPECT_EQ(ColourAt(0, 0), "green");

    WorldRenderer::Look blue;
    // The first dye stands at index 0: it replaces the colour of the shape whose recipe says
    // "dye": 1.
    blue.dyes[0] = Colour::Hex(0x0000FF);
    _renderer.Dress(plain, blue);
    _renderer.Dress(still, blue);
    _renderer.Dress(white, {.whiteness = 1});
    Draw();
    EXPECT_EQ(ColourAt(-3, 0), "blue");
    EXPECT_EQ(ColourAt(0, 0), "blue");
    EXPECT_EQ(ColourAt(3, 0), "white");

    // A new look replaces the old one completely, so the blue dye is gone and green returns.
    _renderer.Dress(plain, {.tint = Colour::Hex(0xFFFFFF, 0.5f)});
    Draw();
    EXPECT_EQ(ColourAt(-3, 0), "green");
    // Compares the green of the half-clear box with the blue of the solid one, as both are a full
    // channel under the same light.
    EXPECT_NEAR(At(-3, 0)[1], At(0, 0)[2] / 2, 30) << "half of it shows through";
}

TEST_F(WorldRendererTest, RepeatsPatterns) {
    const auto tiles = _renderer.Add(_models.Get("tiles"), Mat4(1));
    Draw();
    // The pattern changes colour every 2 metres in both directions, like a chessboard.
    EXPECT_EQ(ColourAt(1, 1) + ColourAt(3, 1) + ColourAt(1, 3), "redblueblue");
    _renderer.Dress(tiles, {.tiling = {2, 0}});
    Draw();
    // Doubled along x, the colour now changes after 1 metre; the 0 along z leaves no change in
    // that direction.
    EXPECT_EQ(ColourAt(0.5f, 1) + ColourAt(1.5f, 1) + ColourAt(0.5f, 3), "redbluered");
}

TEST_F(WorldRendererTest, MovesJoints) {
    const auto puppet = _renderer.Add(_models.Get("puppet"), Mat4(1));
    std::array<Mat4, Figure::MAX_JOINTS> joints;
    // Gives all joints a valid place first, as only two of them are set by hand below.
    FigurePose().Place(_models.People(), Mat4(1), joints);
    joints[static_cast<std::size_t>(_models.People().Find("armL"))] = Placement(Vec3(-2, 0, 2), Vec3(0));
    joints[static_cast<std::size_t>(_models.People().Find("armR"))] = Placement(Vec3(2, 0, -2), Vec3(0));
    // The array has room for the most joints possible, but only as many as the figure has are
    // handed over.
    _renderer.MoveJoints(puppet, {joints.data(), _models.People().joints.size()});
    Draw();
    // Black in the middle shows that neither box stayed where the recipe put it.
    EXPECT_EQ(ColourAt(-2, 2) + ColourAt(2, -2) + ColourAt(0, 0), "redblueblack");
    // Two boxes on two joints still make a single call.
    EXPECT_EQ(_renderer.LastPicture().drawCalls, 2) << "one for the figure, one for its shadow";
}

/// A picture in which nothing has changed is not drawn again, so whatever changes must be noticed.
TEST_F(WorldRendererTest, NoticesEveryChange) {
    const auto box = _renderer.Add(_models.Get("red-box"), Mat4(1));
    Draw();
    // Nothing has changed since the last picture, and the red box must still be there.
    Draw();
    EXPECT_EQ(ColourAt(0, 0), "red");
    _renderer.Dress(box, {.tint = Colour::Hex(0x000000)});
    Draw();
    EXPECT_EQ(ColourAt(0, 0), "black");
    _renderer.Dress(box, {});
    // Changes nothing but the light, with the box itself back to its plain look.
    _light.sky.strength = _light.ground.strength = _light.sun.strength = 0;
    Draw();
    EXPECT_EQ(ColourAt(0, 0), "black");
    // A fresh light brings back the usual strengths, and its blue fog shows wherever there is no
    // box.
    _light = WorldLight{.fog = Colour::Hex(0x0000FF)};
    Draw();
    EXPECT_EQ(ColourAt(0, 0) + ColourAt(3, 3), "redblue");

    // Hangs above the box and is wider than it, so from the camera it hides the red completely.
    const ParticleQuad spark{.at = {0, 2, 0}, .size = Vec2(2), .colour = Colour::Hex(0x00FF00)};
    _renderer.DrawOnce({&spark, 1});
    Draw();
    EXPECT_EQ(ColourAt(0, 0), "green");
    // What is drawn once lasts for one picture. Its disappearance is a change too, though nobody
    // called anything in between.
    Draw();
    EXPECT_EQ(ColourAt(0, 0), "red");
    _renderer.DrawOnce(_models.Get("dyed"), Placement(Vec3(2, 0, 0), Vec3(0)), {});
    Draw();
    EXPECT_EQ(ColourAt(2, 0), "green");
    Draw();
    EXPECT_EQ(ColourAt(2, 0), "blue");

    _renderer.Dress(box, {.glimmer = 1});
    std::set<std::array<int, 3>> shades;
    // The glimmer moves with the clock, so the pictures are spread over time. The loop ends at the
    // second shade and gives up after 200 pictures, at least two seconds.
    for (int i = 0; i < 200 && shades.size() < 2; ++i) {
        Draw();
        shades.insert(At(0, 0));
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_EQ(shades.size(), 2u) << "the band of light stands still";
}

TEST_F(WorldRendererTest, DrawsWindowsOfAnySizeAndMovingCameras) {
    _renderer.SetQuality({.samples = 1, .movingResolution = 0.5f});
    _renderer.Add(_models.Get("red-box"), Mat4(1));
    const LogCapture log;
    // Among them are a single pixel, sizes far beyond the display, and no width at all. The usual
    // size comes last, because the colours are looked up by it.
    for (const auto& [width, height] : {std::pair(1, 1), {320, 480}, {3840, 2160}, {0, 100}, {SIZE, SIZE}}) {
        Draw(0, width, height);
        // The first picture from here has a moving camera and may be drawn at half the resolution;
        // the second has one at rest.
        Draw(2, width, height);
        Draw(2, width, height);
    }
    // The camera stands at x = 2, so the box in the middle of the world appears at -2.
    EXPECT_EQ(ColourAt(-2, 0) + ColourAt(0, 0), "redblack");
    Draw(-2);
    // Seen right after a move: the place must be correct in the coarser picture as well.
    EXPECT_EQ(ColourAt(2, 0) + ColourAt(0, 0), "redblack");
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(WorldRendererTest, ThrowsTheShadowsOfSmallModelsInOneCall) {
    _renderer.Add(_models.Get("floor"), Mat4(1), {.throwsShadow = false});
    _renderer.Add(_models.Get("red-box"), Placement(Vec3(-2, 0, 0), Vec3(0)));
    _renderer.Add(_models.Get("dyed"), Placement(Vec3(2, 0, 0), Vec3(0)));
    Draw();
    EXPECT_EQ(ColourAt(-1.3f, 0.4f) + ColourAt(2.7f, 0.4f), "greygrey");
    // One call for each of the three models, and one for both shadows together. The floor throws
    // none.
    EXPECT_EQ(_renderer.LastPicture().drawCalls, 3 + 1);
}

TEST_F(WorldRendererTest, ShadowsOfRestingThingsCostNothingUntilTheyMove) {
    // The eighty spheres give the heap many more triangles than a plain box has, so drawing its
    // shadow anew would show in the count.
    Write("heap", R"([{"shape": "box", "size": [1, 1, 1], "at": [0, 0.5, 0], "colour": "#FF0000"},
                      {"shape": "sphere", "size": [0.3], "at": [0, 1, 0], "copies": 80, "colour": "#FF0000"}])");
    _renderer.Add(_models.Get("floor"), Mat4(1), {.throwsShadow = false});
    const auto heap = _renderer.Add(_models.Get("heap"), Placement(Vec3(-2, 0, 0), Vec3(0)));
    const auto walker = _renderer.Add(_models.Get("red-box"), Mat4(1));
    for (int picture = 0; picture < 70; ++picture) {
        // Goes back and forth between z = -3 and z = -4, so one thing moves in each picture while
        // the heap rests.
        _renderer.Move(walker, Placement(Vec3(0, 0, -3 - picture % 2), Vec3(0)));
        Draw();
    }
    // Twelve triangles are the walker's box alone, two for each side. The heap's shadow is still
    // seen, but no longer drawn anew.
    EXPECT_EQ(_renderer.LastPicture().shadowTriangles, 12u);
    EXPECT_EQ(ColourAt(-1.3f, 0.4f), "grey");

    _renderer.Move(heap, Placement(Vec3(2, 0, 0), Vec3(0)));
    Draw();
    // Once the heap moves, its kept shadow must leave the old place and appear at the new one.
    EXPECT_EQ(ColourAt(-1.3f, 0.4f) + ColourAt(2.7f, 0.4f), "whitegrey");
}

TEST_F(WorldRendererTest, DrawsRoughMeshesOnlyWhereAllowed) {
    Write("bun", R"([{"shape": "cylinder", "size": [2, 1, 2], "at": [0, 0.5, 0], "bevel": 0.04, "colour": "#FF0000"},
                     {"shape": "sphere", "size": [0.04], "at": [0, 1, 0], "around": 8, "colour": "#FFFFFF"}])");
    for (const bool isStatic : {false, true}) {
        _renderer.Add(_models.Get("bun"), Mat4(1), {.isStatic = isStatic});
        const auto triangles = [&](bool allowsRough) {
            _renderer.SetQuality({.allowsRough = allowsRough});
            Draw();
            // The rough mesh must keep the outline: the bun reaches 1 metre from the middle, so
            // 0.8 is inside and 1.2 outside.
            EXPECT_EQ(ColourAt(0.8f, 0) + ColourAt(1.2f, 0), "redblack");
            return _renderer.LastPicture().triangles;
        };
        // Both calls set the quality they need, so it does not matter which of them is evaluated
        // first.
        EXPECT_LT(triangles(true) * 3, triangles(false));

        // The renderer lets go of its things before the library unloads the models they show. The
        // next round then loads the bun again.
        _renderer.Clear();
        _models.UnloadAllBut({});
        Draw();
        EXPECT_EQ(ColourAt(0, 0), "black");
    }
}

TEST_F(WorldRendererTest, BuildsBrokenModelsAsStandIns) {
    Write("cut-off", R"([{"shape": "box")");
    // Several faults in one recipe still make a single line in the log.
    Write("odd",
          R"([{"shape": "blob"}, {"shape": "box", "size": [1, 1, 1], "colour": "nosuch"}, {"shape": "sphere"}])");
    Write("unseen", R"([{"shape": "lathe", "colour": "white"}])");
    Write(
        "three-armed",
        R"([{"shape": "box", "size": [1, 1, 1], "colour": "#FF0000", "part": "armL"}, {"shape": "box", "size": [1, 1, 1], "colour": "#FF0000", "part": "wing"}])");
    Write("lacks-a-part", R"([{"use": "missing"}])");
    // Gives one scale for each axis, where a reused recipe elsewhere gets a single number.
    Write("stretched", R"([{"use": "red-box", "scale": [1, 2, 1]}])");
    // Uses itself, so building it must stop somewhere instead of going round for good.
    Write("endless", R"([{"use": "red-box"}, {"use": "endless"}])");
    for (const char* name :
         {"missing", "cut-off", "odd", "three-armed", "unseen", "lacks-a-part", "stretched", "endless"}) {
        // A new capture for each name, so the counts below belong to one model.
        const LogCapture log;
        const Model& model = _models.Get(name);
        EXPECT_FALSE(model.parts.empty()) << name;
        EXPECT_EQ(&_models.Get(name), &model);
        EXPECT_EQ(log.Lines().size(), 1u) << name << ": " << log.Problems();
        EXPECT_EQ(log.Count(Log::Level::ERROR), 1) << name;
        _renderer.Add(model, Mat4(1));
        Draw();
    }
}

TEST_F(WorldRendererTest, RepeatsAndReusesParts) {
    Write("arm", R"([{"shape": "box", "size": [1, 1, 4], "at": [0, 0.5, 4], "colour": "#FF0000"},
                     {"shape": "box", "size": [2, 1, 2], "colour": "#FF0000", "group": "hub"}])");
    // The arm's long box spans z = 2 to 6; halved and turned, it spans 1 to 3 along x, and the
    // mirror adds the other side. The blue boxes stand at x = -3 and -1 with z = 3, and "around"
    // repeats them half a turn further, at x = 3 and 1 with z = -3.
    Write("star", R"([{"use": "arm", "turn": [0, 90, 0], "scale": 0.5, "without": "hub", "mirror": true},
                      {"use": "red-box", "at": [-3, 0, 3], "copies": 2, "step": [2, 0, 0], "around": 2,
                       "recolour": {"#FF0000": "#0000FF"}}])");
    _renderer.Add(_models.Get("star"), Mat4(1));
    Draw();
    for (const float side : {-1.0f, 1.0f}) {
        EXPECT_EQ(ColourAt(side * 2.8f, 0), "red");
        EXPECT_EQ(ColourAt(side * 3.3f, 0), "black");
        EXPECT_EQ(ColourAt(side * -1, side * 3), "blue");
        EXPECT_EQ(ColourAt(side * 1, side * 3), "black");
    }
    // The hub would cover this place, had "without" not left it out.
    EXPECT_EQ(ColourAt(0, 0), "black");

    Write("arm", R"([{"shape": "box", "size": [1, 9, 1], "colour": "#FF0000"}])");
    // The recipe of the star is untouched, but one it uses has changed. A new library on the same
    // cache must notice: 9 metres at scale 0.5 make 4.5.
    ModelLibrary later({.dataFolder = _folder, .cacheFolder = _folder / "cache"});
    EXPECT_NEAR(later.Get("star").bounds.Size().y, 4.5f, 0.01f) << "what was kept has the old arm";
}

TEST_F(WorldRendererTest, KeepsBuiltModels) {
    // Starts a new library each time, so nothing but the files carries over. The result is 1 when
    // the model had to be built and 0 when the cache supplied it.
    const auto build = [this] {
        ModelLibrary models({.dataFolder = _folder, .cacheFolder = _folder / "cache"});
        const Model& model = models.Get("red-box");
        EXPECT_EQ(model.Triangles(), 12u);
        return models.BuiltCount();
    };
    const Files::Path file = _folder / "cache/red-box.mesh";
    EXPECT_EQ(build(), 1);
    EXPECT_EQ(build(), 0);

    // Damaged in the middle, cut off, and empty.
    std::string bytes = *Files::Read(file);
    // A single flipped bit must be enough for the file to be rejected.
    bytes[bytes.size() / 2] ^= 1;
    for (const std::string& damaged : {bytes, bytes.substr(0, 100), std::string()}) {
        std::ofstream(file, std::ios::binary) << damaged;
        EXPECT_EQ(build(), 1);
        // The rebuilt model has replaced the damaged file, so the next library reads it again.
        EXPECT_EQ(build(), 0);
    }
    // The file itself is sound here, but it no longer fits the recipe.
    Write("red-box", R"([{"shape": "box", "size": [2, 1, 1], "colour": "tomato"}])");
    EXPECT_EQ(build(), 1);
}

TEST_F(WorldRendererTest, BuildsAheadWhatTheCacheLacks) {
    const ModelLibrary::Options options{.dataFolder = _folder, .cacheFolder = _folder / "cache"};
    {
        ModelLibrary models(options);
        models.FillCache();
        while (models.IsFillingCache()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // Building ahead fills the folder only; no model stays loaded.
        EXPECT_EQ(models.LoadedCount(), 0);
    }
    // The first library is gone by now, so whatever this one does not build comes from the files.
    ModelLibrary models(options);
    models.Load(std::vector<std::string>{"floor", "red-box"});
    EXPECT_EQ(models.BuiltCount(), 0);
}

/// Whoever quits does not wait for a model that nobody will see: at the lowest priority, that can take a minute.
TEST_F(WorldRendererTest, StopsBuildingAheadInTheMiddleOfAModel) {
    std::string shapes;
    for (int i = 0; i < 100; ++i) shapes += R"({"shape": "sphere", "colour": "ink"},)";
    // Turns the last comma into the closing bracket, which makes the list valid.
    shapes.back() = ']';
    Write("a-slow-one", "[" + shapes);
    {
        ModelLibrary models({.dataFolder = _folder, .cacheFolder = _folder / "cache"});
        models.FillCache();
        // Leaves time for the building to begin; the library then ends with this block, in the
        // middle of the work.
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    // Neither a finished file nor a half-written one may be there.
    EXPECT_FALSE(Files::Exists(_folder / "cache/a-slow-one.mesh"));
}

/// What lies inside other shapes is left out, but never what can be seen.
TEST_F(WorldRendererTest, LeavesOutWhatNobodySees) {
    Write(
        "stone-in-cake",
        R"([{"shape": "sphere", "size": [0.2], "colour": "ink"}, {"shape": "box", "size": [1, 1, 1], "colour": "cream"}])");
    // Just the twelve of the box: the sphere, 0.2 across, lies wholly inside it.
    EXPECT_EQ(_models.Get("stone-in-cake").Triangles(), 12u);

    // The cup is open at the top, with its inner floor at 0.2. The blue disc at height 1 lies
    // between the walls, but not inside solid matter, so it must stay.
    Write(
        "cup",
        R"([{"shape": "lathe", "profile": [[0, 0], [2, 0], [2, 2], [1.8, 2], [1.8, 0.2], [0, 0.2]], "colour": "#FFFFFF"},
                     {"shape": "cylinder", "size": [3.5, 0.2, 3.5], "at": [0, 1, 0], "colour": "#0000FF"}])");
    _renderer.Add(_models.Get("cup"), Mat4(1));
    Draw();
    EXPECT_EQ(ColourAt(0, 0), "blue");
}
}  // namespace
