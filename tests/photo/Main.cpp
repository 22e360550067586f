// Takes pictures of a café in the real game, and tells what each one cost to draw.

#include <fmt/format.h>

#include <cstdio>
#include <filesystem>
#include <set>
#include <stdexcept>
#include <string>
#include <utility>

#include "app/Options.h"
#include "app/Stage.h"
#include "cafe/CafeController.h"
#include "cafe/areas/FrontOfHouse.h"
#include "cafe/areas/Management.h"
#include "cafe/bubbles/Dialogue.h"
#include "cafe/decor/FloorItem.h"
#include "cafe/decor/WallPaperItem.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/tables/TableItem.h"
#include "cafe/tables/Tile.h"
#include "flow/camera/CameraController.h"
#include "gamedata/CafeData.h"
#include "platform/base/Random.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/world/WorldView.h"
#include "tests/support/CafeSetUp.h"
#include "tests/support/GameRun.h"

namespace {
// Serves as the list of valid views too: ReadRequest searches it for the word at the start of a
// line, with two blanks before it and one after. A new view needs such a line here as well as its
// branch in Photographer.
constexpr char USAGE[] =
    "usage: cafe-photo FOLDER [--cafe MEXICAN] [--size 540x960] VIEW...\n"
    "  new     the start view with one table\n"
    "  looks   kitchen, bar, office and host's desk in each of their looks\n"
    "  steps   a table at each step of its tracks\n"
    "  tables  a table in each style\n"
    "  full    the start view with everything bought\n"
    "  styles  the same with some of the floors, carpets, wallpapers and tables; each café shows others\n"
    "  panels  the close-up of each area\n"
    "  wide    zoomed out\n"
    "  edges   zoomed out, in each corner that the camera reaches\n";

// The views are a set, so their order and repetitions on the command line do not matter;
// Photographer takes them in an order of its own.
struct Request {
    Files::Path folder;
    GameDefines::ECafe cafe = GameDefines::ECafe::VARI_REREDAR;
    Options stage;
    std::set<std::string> views;
};

Request ReadRequest(int count, char** words) {
    if (count < 3) throw std::invalid_argument("A folder and a view are wanted");
    Request request;
    request.folder = words[1];
    for (int i = 2; i < count; ++i) {
        const std::string word = words[i];
        // An option that comes last has no value and falls through to the search for views, which
        // refuses it.
        if (word == "--size" && i + 1 < count) {
            request.stage = Options::Read({word, words[++i]});
        } else if (word == "--cafe" && i + 1 < count) {
            const auto cafe = EnumFromText<GameDefines::ECafe>(words[++i]);
            // The index has already moved on, so this names the value and not the option.
            if (!cafe) throw std::invalid_argument(fmt::format("There is no café {}", words[i]));
            request.cafe = *cafe;
        } else if (std::string_view(USAGE).find("\n  " + word + " ") != std::string_view::npos) {
            // The blanks around the word make it match as a whole: "table" does not pass for
            // "tables".
            request.views.insert(word);
        } else {
            throw std::invalid_argument("There is no view " + word);
        }
    }
    // Set after the loop, because --size replaces all of the stage options.
    request.stage.isOffscreen = true;
    return request;
}

// Plays one game from a fresh café to a full one and takes the wanted pictures on the way. The
// members are built in the order of their declaration: the game needs the device, and the stage
// needs the app of the game.
class Photographer {
public:
    explicit Photographer(const Request& request)
        : _request(request),
          _game(_device, Vec2(request.stage.width, request.stage.height), GameRun::StartingIn(request.cafe)),
          _stage(_game.app, request.stage) {
        // An error must not end the run: Work reads the log after the last picture and turns what
        // it finds into the result.
        _game.AllowErrors();
        // Minutes of game time pass between some pictures, and those frames need not be drawn.
        _stage.SetDrawing(false);
    }

    /// False when a picture is missing, or the game has logged an error.
    bool Work() {
        _game.GoToCafe();
        CafeSetUp::SkipLessons();
        const Ref<Tile> table = CafeSetUp::BuyTable();
        _game.app.RunFor(SECONDS_TO_SEAT_A_GUEST);
        // The order matters, because the views share one café and change it for those after them:
        // "looks" leaves the areas in their last look, "steps" leaves the table upgraded, and
        // buying everything cannot be undone. The untouched start view therefore comes first and
        // the full café last.
        if (Wants("new")) Shoot("new");
        if (Wants("looks")) ShootLooks();
        if (Wants("steps")) ShootSteps(*table);
        if (Wants("tables")) ShootTables(*table);
        if (Wants("full") || Wants("styles") || Wants("panels") || Wants("wide") || Wants("edges"))
            ShootFullCafe(*table);
        for (const Log::Line& line : _game.log.Lines()) {
            if (line.level < Log::Level::ERROR) continue;
            fmt::print(stderr, "error: {} {}\n", line.text, line.about);
            _isWell = false;
        }
        return _isWell;
    }

private:
    static constexpr double SECONDS_TO_SEAT_A_GUEST = 25, SECONDS_TO_FILL = 100, SECONDS_TO_SETTLE = 2.5;
    // The look an area starts with counts as one of the five, so there are four boosts. The steps
    // of a table are all upgrades, and the bare table is not among them.
    static constexpr int LOOKS = 5, STEPS = 4, STYLES = 8;

    bool Wants(const std::string& view) const { return _request.views.contains(view); }

    void Shoot(const std::string& name) {
        // With &= the picture is taken even after an earlier one has failed, and a later success
        // does not hide that failure.
        _isWell &= _stage.Shoot((_request.folder / (name + ".png")).string());
        fmt::print("{}: {} draw calls, {} triangles\n", name, _stage.DrawCalls(), WorldView::LastPicture().triangles);
    }

    // Opens the close-up by a press on the area and leaves it with the back button. The second
    // wait lets the camera return, so that the next press starts from the usual view.
    void ShootPanel(CafeAreaBase& area, const std::string& name) {
        area.OnPressed();
        _game.app.RunFor(SECONDS_TO_SETTLE);
        Shoot(name);
        _game.PressBack();
        _game.app.RunFor(SECONDS_TO_SETTLE);
    }

    void ShootLooks() {
        const std::pair<Ref<CafeAreaBase>, const char*> areas[] = {{Kitchen::_pInstance(), "kitchen"},
                                                                   {Bar::_pInstance(), "bar"},
                                                                   {Management::_pInstance(), "office"},
                                                                   {FrontOfHouse::_pInstance(), "front"}};
        for (const auto& [area, name] : areas) {
            for (int look = 0; look < LOOKS; ++look) {
                if (look > 0) area->BoostToNextMegaUpgrade();
                ShootPanel(*area, fmt::format("{}-{}", name, look));
            }
        }
    }

    void ShootSteps(Tile& table) {
        using Track = GameDefines::EAreaUpgradeType;
        for (int step = 1; step <= STEPS; ++step) {
            // All four tracks go up together, so picture n shows each of them raised n times.
            for (const Track track : {Track::DECOR, Track::CONDIMENT, Track::PLANTS, Track::LIGHTING})
                table.UpgradeAreaItem(track);
            ShootPanel(table, fmt::format("table-{}", step));
        }
    }

    void ShootTables(Tile& table) {
        for (const Ref<TableItem>& style : CafeController::_pInstance()->_pCafeData()->_pTableData()) {
            table.AssignTablePrefab(style->_pItemType());
            ShootPanel(table, EnumText(style->_pItemType()));
        }
    }

    void ShootStyles() {
        CafeController& cafe = *CafeController::_pInstance();
        const CafeData& data = *cafe._pCafeData();
        const auto item = [](const auto& items, int number) {
            // Numbers beyond the end start over: with 10 items, 13 gives the one at index 3. The
            // list must not be empty.
            return items[static_cast<std::size_t>(number) % items.size()]->_pItemType();
        };
        // Runs on from style to style: with 5 tables, the first style takes numbers 0 to 4 and the
        // second 5 to 9.
        int tableNumber = 0;
        for (int style = 1; style <= STYLES; ++style) {
            // Each café gets its own eight numbers: the one with value 0 has 1 to 8, the one with
            // value 1 has 9 to 16.
            const int number = static_cast<int>(_request.cafe) * STYLES + style;
            cafe.ApplyFloor(item(data._pFloorData(), number));
            cafe.ApplyCarpetToTableZones(item(data._pCarpetData(), number));
            cafe.ApplyWallPaper(item(data._pWallPaperData(), number));
            for (const Ref<Tile>& table : cafe._pTiles())
                table->AssignTablePrefab(item(data._pTableData(), tableNumber++));
            _game.app.RunFor(SECONDS_TO_SETTLE);
            Shoot(fmt::format("style-{}", style));
        }
    }

    // Buys everything and lets guests fill the café once for all the views that need it. The views
    // at the usual distance come before the zoom, which is not taken back; panels that follow
    // "styles" show the last style.
    void ShootFullCafe(Tile& table) {
        CafeSetUp::BuyEverything();
        _game.app.RunFor(SECONDS_TO_FILL);
        CameraController::_pInstance()->ResetCameraPosition();  // it has gone to the zone that was opened last
        _game.app.RunFor(SECONDS_TO_SETTLE);
        // Speech bubbles would cover much of the café.
        _game.app.RunUntil([] { return ObjectRegistry::FindAll<Dialogue>().empty(); }, SECONDS_TO_FILL);
        if (Wants("full")) Shoot("full");
        if (Wants("styles")) ShootStyles();
        if (Wants("panels")) {
            ShootPanel(table, "table");
            ShootPanel(*Kitchen::_pInstance(), "kitchen");
            ShootPanel(*Bar::_pInstance(), "bar");
            ShootPanel(*Management::_pInstance(), "office");
            ShootPanel(*FrontOfHouse::_pInstance(), "front");
        }
        constexpr float ALL_THE_WAY = 1000;
        // No real field of view is that wide, so how far out it goes is left to the limit of the
        // controller.
        CameraController::_pInstance()->SetCameraFieldOfView(ALL_THE_WAY);
        _game.app.RunFor(SECONDS_TO_SETTLE);
        if (Wants("wide")) Shoot("wide");
        if (Wants("edges")) ShootEdges();
    }

    /// The rig's bounds on a phone.
    void ShootEdges() {
        const std::pair<const char*, Vec3> corners[] = {{"near-left", {-7, 0, -1}},
                                                        {"near-right", {7, 0, -1}},
                                                        {"far-left", {-7, 0, 25}},
                                                        {"far-right", {7, 0, 25}}};
        for (const auto& [name, place] : corners) {
            // Still zoomed out from ShootFullCafe; only the place changes from one corner to the
            // next.
            CameraController::_pInstance()->AutoMoveCamera(place);
            _game.app.RunFor(SECONDS_TO_SETTLE);
            Shoot(name);
        }
    }

    // Held by reference: the request has to outlive the photographer, as it does in main.
    const Request& _request;
    TestDevice _device;
    GameRun _game;
    Stage _stage;
    bool _isWell = true;
};
}  // namespace

int main(int count, char** words) {
    try {
        const Request request = ReadRequest(count, words);
        std::filesystem::create_directories(request.folder);
        // Both come before the game starts, so that chance decides alike each time and pictures of
        // two runs can be compared.
        Random::SeedEveryRun(1);
        Random::Seed(1);
        // 0 means all went well and 1 that a picture is missing or an error was logged. Exceptions
        // end in 2, together with the usage, even if they come from the middle of the game.
        return Photographer(request).Work() ? 0 : 1;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n{}", error.what(), USAGE);
        return 2;
    }
}
