/*
 * Checks what the player sees: camera geometry, particle effects, figures and their joints, and
 * the pictures drawn from models, materials and themes. Objects are built in code or from small
 * JSON templates, then frames are run and positions, events or the middle pixel of an offscreen
 * picture are compared. The picture tests open the world view after the display and the app exist,
 * and need a camera before anything can be drawn.
 */
#include <gmock/gmock.h>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/input/Screen.h"
#include "platform/io/Json.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/render/Display.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "platform/world/Camera.h"
#include "platform/world/JointFollower.h"
#include "platform/world/LightSettings.h"
#include "platform/world/ParticleEffect.h"
#include "platform/world/WorldView.h"

namespace {
// Compares by the length of the difference, and prints both points because the bare length would
// not tell which coordinate is off.
void ExpectNear(Vec3 a, Vec3 b) {
    EXPECT_LT(glm::length(a - b), 1e-3f) << a.x << " " << a.y << " " << a.z << " is not " << b.x << " " << b.y << " "
                                         << b.z;
}

Camera& MakeCamera(Vec3 at, Vec3 turn) {
    SceneObject& object = SceneObject::Make("Camera");
    object.SetPosition(at);
    object.SetEuler(turn);
    return object.Add<Camera>();
}

/// Reads the component's fields as a scene file would.
SceneObject& MakeFrom(const std::string& name, const std::string& json) {
    // The process id keeps test processes that run side by side out of each other's folder.
    const Files::Path folder = std::filesystem::temp_directory_path() / ("scene-" + std::to_string(getpid()));
    Files::Write(folder / "templates" / (name + ".json"), json);
    Resources::AddFolder(folder);
    // The template has to be read before its folder is deleted on the next line.
    SceneObject& object = SceneObject::Copy(*Resources::Template(name));
    std::filesystem::remove_all(folder);
    return object;
}
}  // namespace

TEST(CameraTest, GoesFromTheWorldToTheScreenAndBack) {
    App app;
    Screen::Set({1080, 1920});
    // Tilted down by 45 degrees from a height of 39.5, it meets the floor 39.5 further on, at z =
    // -28 + 39.5 = 11.5. The way there is 39.5 * sqrt(2) long, which is the depth expected below.
    Camera& camera = MakeCamera({0, 39.5f, -28}, {45, 0, 0});
    for (const bool isOrthographic : {false, true}) {
        camera.SetOrthographic(isOrthographic);
        // It looks at this point of the floor.
        ExpectNear(camera.ToScreen({0, 0, 11.5f}), {540, 960, 39.5f * std::sqrt(2.0f)});
        // Right of the middle and nearer than the point looked at, so it appears to the right and
        // lower: screen y grows upwards.
        const Vec3 table(3.7f, 0.66f, 5);
        const Vec3 screen = camera.ToScreen(table);
        EXPECT_GT(screen.x, 540);
        EXPECT_LT(screen.y, 960);
        // The z of a screen point is its depth, so the way back needs no further input.
        ExpectNear(camera.ToWorld(screen), table);
        ExpectNear(camera.FromViewport(camera.ToViewport(table)), table);
        const Ray ray = camera.RayThroughScreen(Vec2(screen));
        // Projects the table onto the ray. The sum gives the table back only if the ray passes
        // through it and its direction has length 1.
        ExpectNear(ray.origin + ray.direction * glm::dot(table - ray.origin, ray.direction), table);
        EXPECT_LT(camera.ToScreen({0, 60, -60}).z, 0) << "behind it";
        EXPECT_TRUE(camera.Sees({0, 0, 11.5f}, {1, 1, 1}));
        EXPECT_FALSE(camera.Sees({0, 60, -60}, {1, 1, 1}));
    }
}

TEST(CameraTest, TheLastOneSwitchedOnIsInUse) {
    App app;
    EXPECT_FALSE(Camera::Main());
    Camera& hall = MakeCamera({}, {});
    Camera& globe = MakeCamera({0, 0, -10}, {});
    // With equal priorities the camera switched on last wins; without it the earlier one takes
    // over again.
    EXPECT_EQ(Camera::Main(), Ref<Camera>(globe));
    globe.Object().SetActive(false);
    EXPECT_EQ(Camera::Main(), Ref<Camera>(hall));
    globe.Object().SetActive(true);
    // A higher priority beats the order of switching on, although the globe has just come back.
    hall.SetPriority(1);
    EXPECT_EQ(Camera::Main(), Ref<Camera>(hall));
}

TEST(ParticleEffectTest, PlaysToItsEndWithoutBeingDrawn) {
    App app;
    ParticleEffect& sparks =
        *MakeFrom("sparks", R"({ "ParticleEffect": { "_effect": "sparkles", "_playsAtOnce": false } })")
             .Get<ParticleEffect>();
    int ends = 0;
    // Events are bound to components, so the count reaches the test's local variable through a
    // pointer.
    struct Listener final : Component {
        int* ends = nullptr;
        void OnEnd() { ++*ends; }
    };
    Listener& listener = SceneObject::Make("Listener").Add<Listener>();
    listener.ends = &ends;
    sparks._onStopped.Add<&Listener::OnEnd>(listener);

    EXPECT_FALSE(sparks.IsPlaying());
    sparks.Play();
    EXPECT_TRUE(sparks.IsPlaying()) << "at once";
    app.RunFor(0.5);
    // Starting again moves the end. At 1.1 s after the first call the effect still plays, as only
    // 0.6 s have passed since the second, and both calls together give one end.
    sparks.Play();  // again, while the first are in the air
    app.RunFor(0.6);
    EXPECT_TRUE(sparks.IsPlaying());
    EXPECT_EQ(ends, 0);
    app.RunFor(0.2);
    EXPECT_FALSE(sparks.IsPlaying());
    EXPECT_EQ(ends, 1);

    // Frozen time freezes them, too.
    sparks.Play();
    Clock::SetScale(0);
    // Six seconds of real time, far more than the effect took to end above, pass without moving it
    // on.
    for (int i = 0; i < 60; ++i) app.Frame(0.1);
    EXPECT_TRUE(sparks.IsPlaying());
    sparks.Object().SetActive(false);
    EXPECT_FALSE(sparks.IsPlaying());
    EXPECT_EQ(ends, 1) << "switching off is no end";
}

TEST(ParticleEffectTest, LoopsUntilStopped) {
    App app;
    ParticleEffect& steam =
        *MakeFrom(
             "kettle",
             R"({ "children": [ { "ParticleEffect": { "_effect": "steam" } } ], "ParticleEffect": { "_effect": "steam" } })")
             .Get<ParticleEffect>();
    // The child carries an effect of its own, to show that stopping the parent reaches it too.
    ParticleEffect& inner = *steam.Object().Child(0).Get<ParticleEffect>();
    app.RunFor(20);
    EXPECT_TRUE(steam.IsPlaying() && inner.IsPlaying());
    // Stopping ends the supply of new particles; those in the air live on, for more than 0.5 s but
    // less than 1.5 s here.
    steam.Stop();
    app.RunFor(0.5);
    EXPECT_TRUE(steam.IsPlaying()) << "the last cloud is still rising";
    app.RunFor(1);
    EXPECT_FALSE(steam.IsPlaying() || inner.IsPlaying());
}

TEST(FigureTest, HandsFollowThePose) {
    App app;
    SceneObject& person = SceneObject::Make("Waiter");
    FigureRenderer& figure = person.Add<FigureRenderer>();
    person.SetPosition({10, 0, 0});
    // Turned this way, the figure's forward is the world's +x, so a stretched arm shows up in x.
    person.SetEuler({0, 90, 0});  // along +x
    SceneObject& tray = SceneObject::Make("Tray", &person);
    tray.Add<JointFollower>();
    // The follower places the tray while frames run, so its resting height can be read only
    // afterwards.
    app.RunFor(0.1);
    const float down = tray.Position().y;

    FigurePose pose;
    // The turn of -90 degrees swings the hanging arm forward. The tray rises by 0.35 to the height
    // of the shoulder joint and moves as far ahead, from x = 10 to 10.35.
    pose.turns[static_cast<std::size_t>(FigureRenderer::People().Find("armR"))] = FromEuler({-90, 0, 0});
    figure.SetPose(pose);
    app.RunFor(0.1);
    EXPECT_NEAR(tray.Position().y, down + 0.35f, 0.01f) << "the arm is stretched forward";
    EXPECT_NEAR(tray.Position().x, 10.35f, 0.01f);
    // Column 3 of the matrix holds the translation, that is, the hand's position.
    ExpectNear(Vec3(figure.HandPlace(FigureRenderer::Hand::RIGHT)[3]), tray.Position());
}

namespace {
// Opens a small offscreen display for each test. As a member of the fixture it exists before the
// app in the test body and outlasts it.
class PictureTest : public testing::Test {
protected:
    // Draws a fresh picture and returns red, green and blue of its middle, so a change to the
    // scene shows without running a frame.
    std::array<int, 3> Middle() {
        EXPECT_TRUE(WorldView::Draw());
        const Picture picture = _display->Read();
        // Four bytes per pixel, row by row: for 90 by 160 the middle is pixel 80 * 90 + 45 = 7245,
        // at byte 28980.
        const std::uint8_t* pixel =
            &picture.pixels[static_cast<std::size_t>(picture.height / 2 * picture.width + picture.width / 2) * 4];
        return {pixel[0], pixel[1], pixel[2]};
    }

    std::unique_ptr<Display> _display = Display::Open({.width = 90, .height = 160, .isOffscreen = true});
};
}  // namespace

TEST_F(PictureTest, ShowsWhatTheScenesHold) {
    App app;
    Screen::Set({90, 160});
    EXPECT_FALSE(WorldView::Draw()) << "not open";
    WorldView::Open({.cacheFolder = {}});
    EXPECT_FALSE(WorldView::Draw()) << "no camera";
    MakeCamera({0, 0.2f, -5}, {});
    // The empty background, against which the later pictures tell whether the model is there.
    const auto sky = Middle();

    SceneObject& thing = SceneObject::Make("Box");
    ModelRenderer& renderer = thing.Add<ModelRenderer>();
    renderer.SetModel("money-bag");
    const auto bag = Middle();
    EXPECT_NE(bag, sky);
    // Far enough aside to leave the middle of the picture free.
    thing.SetPosition({5, 0, 0});
    EXPECT_EQ(Middle(), sky);
    thing.SetPosition(Vec3(0));
    EXPECT_EQ(Middle(), bag);
    renderer.SetWhiteness(1);
    EXPECT_THAT(Middle(), testing::Each(testing::Ge(250)));
    thing.SetActive(false);
    EXPECT_EQ(Middle(), sky);
    thing.SetActive(true);

    // A material is shared: a change shows on whoever uses it.
    const Ref<Material> material = Resources::NewAsset<Material>("shared");
    // Full whiteness would cover the black tint, so it has to go first.
    renderer.SetWhiteness(0);
    renderer.SetMaterial(material);
    // Changed after the renderer got the material: the renderer must refer to the shared one and
    // not to a copy.
    material->SetTint(Colour::Hex(0x000000));
    EXPECT_THAT(Middle(), testing::Each(0));
    WorldView::Close();
}

TEST_F(PictureTest, AThemeReplacesModelsWhileItIsOn) {
    App app;
    Screen::Set({90, 160});
    WorldView::Open({.cacheFolder = {}});
    MakeCamera({0, 0.25f, -5}, {});
    ModelRenderer& renderer = SceneObject::Make("Thing").Add<ModelRenderer>();
    // Sets the model on the one renderer and returns its look; the model stays set afterwards.
    const auto lookOf = [&](std::string_view model) {
        renderer.SetModel(model);
        return Middle();
    };
    // Evaluated from left to right, so the renderer is left with the plain barrel, which the theme
    // then replaces.
    const auto bag = lookOf("money-bag"), jar = lookOf("chinese/barrel"), barrel = lookOf("barrel");
    // If both looked alike, the checks below could not tell whether the theme works.
    ASSERT_NE(jar, barrel);

    // While it is on, a model name is looked up in the theme's folder first: "barrel" shows
    // "chinese/barrel".
    SceneObject& theme = MakeFrom("theme", R"({ "ModelTheme": { "_folder": "chinese" } })");
    EXPECT_EQ(Middle(), jar);
    EXPECT_EQ(lookOf("money-bag"), bag) << "the theme has none of its own";
    EXPECT_EQ(lookOf("barrel"), jar);
    // The renderer keeps the name it was given, so the plain barrel returns without setting it
    // again.
    theme.SetActive(false);
    EXPECT_EQ(Middle(), barrel);
    WorldView::Close();
}

/// Many are first shown hours into a game.
TEST(RecipeTest, AllRecipesAreSound) {
    App app;
    const Files::Path folder = Files::DataFolder() / "models";
    const auto read = [](const Files::Path& file) -> std::optional<Json> {
        const std::optional<std::string> text = Files::Read(file);
        return text ? std::optional(Json::Parse(*text, JsonComments::ALLOWED)) : std::nullopt;
    };
    // Lets a recipe refer to another by its name below the models folder: "chinese/barrel" is read
    // from chinese/barrel.json.
    const auto findRecipe = [&](const std::string& name) { return read(folder / (name + ".json")); };
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (file.path().extension() != ".json") continue;
        // Fresh for each file, so that a failure names the recipe it belongs to.
        std::vector<std::string> problems;
        Recipe::Read(*read(file.path()), WorldView::Models().Colours(), findRecipe, problems);
        EXPECT_THAT(problems, testing::IsEmpty()) << file.path();
    }
}

TEST_F(PictureTest, TellsOfAMissingModelOnce) {
    App app;
    Screen::Set({90, 160});
    for (const bool isDrawn : {false, true}) {
        // A missing name is reported once, so the second pass needs a name of its own to be
        // reported at all.
        const std::string name = isDrawn ? "no-such-thing" : "nor-this";
        const LogCapture log;
        if (isDrawn) WorldView::Open({.cacheFolder = {}});
        MakeCamera({0.22f, 0.3f, -3}, {});
        // Three renderers ask for the same missing model, yet one error line is expected.
        for (int i = 0; i < 3; ++i) SceneObject::Make("Thing").Add<ModelRenderer>().SetModel(name);
        app.RunFor(0.1);
        if (isDrawn) {
            const auto [r, g, b] = Middle();
            // A grey of 100, 100, 100 would give 200 against 230 and fail; the colour needs
            // clearly more red and blue than green.
            EXPECT_GT(r + b, g * 2.3) << "the stand-in is lilac";
        }
        EXPECT_EQ(log.Count(Log::Level::ERROR, "No such model"), 1);
        EXPECT_EQ(log.Lines().size(), 1u) << log.Problems();
    }
}

TEST_F(PictureTest, ShowsTheSameAtEveryLevel) {
    App app;
    Screen::Set({90, 160});
    WorldView::Open({.cacheFolder = {}});
    MakeCamera({0, 0.2f, -5}, {});
    const auto sky = Middle();
    SceneObject::Make("Bag").Add<ModelRenderer>().SetModel("money-bag");
    const auto bag = Middle();
    ASSERT_NE(bag, sky);
    for (const QualityLevel level : {QualityLevel::LOW, QualityLevel::HIGH}) {
        WorldView::SetLevel(level);
        const auto now = Middle();
        // The levels may differ slightly in shading, by up to 12 of 255 in each channel.
        for (std::size_t i = 0; i < 3; ++i) EXPECT_NEAR(now[i], bag[i], 12) << EnumText(level);
    }
}

TEST_F(PictureTest, TheTownTakesFewCalls) {
    App app;
    Screen::Set({90, 160});
    const LogCapture log;
    Resources::AddFolder(Files::Path("tests/scenes/cafe"));
    ASSERT_TRUE(Scenes::Load("town"));
    app.RunFor(1);
    WorldView::Open({.cacheFolder = {}});
    // The first picture has to draw the shadows; the second, whose figures are checked, can then
    // reuse them.
    ASSERT_TRUE(WorldView::Draw());
    // Moves the view without touching an object, so the shadows stay valid and no shadow triangles
    // may be drawn again.
    Camera::Main()->SetPosition(Camera::Main()->Position() + RIGHT);
    WorldView::Draw();
    EXPECT_EQ(log.Problems(), "");
    EXPECT_LT(WorldView::LastPicture().drawCalls, 80);
    EXPECT_EQ(WorldView::LastPicture().shadowTriangles, 0u) << "only the camera has moved";
}

/// Every effect can be read, makes something, and ends or loops.
TEST_F(PictureTest, AllEffectsAreSound) {
    App app;
    Screen::Set({90, 160});
    WorldView::Open({.cacheFolder = {}});
    MakeCamera({0, 1, -8}, {});
    const LogCapture log;
    int count = 0;
    for (const std::string& name : Resources::Names(Resources::Kind::ASSET)) {
        // The asset's folder tells effects from the other assets.
        if (Resources::File(Resources::Kind::ASSET, name)->parent_path().filename() != "particles") continue;
        ++count;
        SceneObject& object = MakeFrom("effect-" + name, R"({ "ParticleEffect": { "_effect": ")" + name + R"(" } })");
        app.RunFor(0.4);
        WorldView::Draw();
        // Compared with the count after switching the object off, which shows that the effect
        // itself put triangles into the picture.
        const std::size_t with = WorldView::LastPicture().triangles;
        object.SetActive(false);
        WorldView::Draw();
        EXPECT_GT(with, WorldView::LastPicture().triangles) << name;
    }
    // Guards against a loop that finds no effects and therefore checks nothing.
    EXPECT_GT(count, 5);
    EXPECT_EQ(log.Problems(), "");
}

TEST(ModelRendererTest, SlotsAndTilingBelongToOneRenderer) {
    App app;
    const Files::Path folder = std::filesystem::temp_directory_path() / ("materials-" + std::to_string(getpid()));
    Files::Write(folder / "assets/tiles.json", R"({"class": "Material", "_tiling": [2, 2],
        "_dyes": [{"name": "a", "colour": "#FF0000"}, {"name": "b", "colour": "#00FF00"}]})");
    Files::Write(folder / "assets/blue.json",
                 R"({"class": "Material", "_dyes": [{"name": "a", "colour": "#0000FF"}]})");
    Resources::AddFolder(folder);
    ModelRenderer &own = SceneObject::Make("own").Add<ModelRenderer>(),
                  &other = SceneObject::Make("other").Add<ModelRenderer>();
    // Both renderers share this material, so an override on one that changed the material itself
    // would show on the other.
    own.SetMaterial(Resources::Asset<Material>("tiles"));
    other.SetMaterial(own.GetMaterial());
    // Replaces slot 1 alone. It takes the first dye of the blue material, while slot 0 keeps the
    // red of the shared one.
    own.SetSlotMaterial(1, Resources::Asset<Material>("blue"));
    own.SetTiling({4, 1});
    std::filesystem::remove_all(folder);

    EXPECT_EQ(own.Look().dyes[0], Colour::Hex(0xFF0000));
    EXPECT_EQ(own.Look().dyes[1], Colour::Hex(0x0000FF));
    EXPECT_EQ(own.Look().tiling, Vec2(4, 1));
    EXPECT_EQ(other.Look().dyes[1], Colour::Hex(0x00FF00));
    EXPECT_EQ(other.Look().tiling, Vec2(2, 2));
}
