#include "platform/render/ModelLibrary.h"

#include <fmt/format.h>
#include <pthread.h>

#include <algorithm>
#include <future>
#include <thread>

#include "platform/base/Log.h"
#include "platform/io/Json.h"
#include "platform/render/MeshCache.h"

using namespace render;

namespace {
/// Raised whenever the builder or the file format changes, so that older files are built again.
constexpr std::uint64_t BUILDER_VERSION = 11;

/// In bytes. Built models are kept only where so much room is left for everything else on the disk.
constexpr std::uintmax_t ROOM_BESIDE_SHOWN = 100 << 20, ROOM_BESIDE_BUILT_AHEAD = Files::ROOM_TO_SPARE;

std::string ReadText(const Files::Path& file) {
    std::optional<std::string> text = Files::Read(file);
    if (!text) Log::Error("Missing file", file.string());
    return text ? std::move(*text) : std::string("{}");
}

// Faulty text is logged and taken as an empty object, like a missing file in ReadText, so the
// constructor can go on.
Json Parse(const std::string& text, const Files::Path& file) {
    try {
        return Json::Parse(text, JsonComments::ALLOWED);
    } catch (const JsonError& error) {
        Log::Error(error.what(), file.string());
        return Json::Object();
    }
}

/// A lilac box with a question mark on its front and on its lid, as large as a crate.
Model StandIn() {
    // From the middle of the mark: across, up, width, height.
    constexpr double MARK[][4] = {{0, 0.16, 0.2, 0.06},     {0.08, 0.1, 0.06, 0.12}, {-0.08, 0.12, 0.06, 0.08},
                                  {0.03, 0.03, 0.12, 0.06}, {0, -0.03, 0.06, 0.08},  {0, -0.14, 0.07, 0.07}};
    Recipe recipe;
    const auto add = [&](glm::dvec3 size, glm::dvec3 at, glm::dvec3 colour) {
        RecipeShape shape;
        shape.size = {size.x, size.y, size.z};
        shape.sizes = 3;
        shape.at = at;
        shape.colour = colour;
        shape.isBright = true;
        recipe.shapes.push_back(shape);
    };
    add({0.6, 0.6, 0.6}, {0, 0.3, 0}, {0.5, 0.36, 0.72});
    // The boxes of the mark are 0.04 thick and centred on a face, so 0.02 stands out; on the lid
    // the mark's height runs along z.
    for (const auto& [x, y, width, height] : MARK) {
        add({width, height, 0.04}, {x, 0.3 + y, -0.3}, glm::dvec3(1));
        add({width, 0.04, height}, {x, 0.6, y}, glm::dvec3(1));
    }
    Model model = recipe.Build({});
    model.isStandIn = true;
    return model;
}

/// By their names, those without a folder first: all scenes share them.
std::vector<std::string> AllRecipes(const Files::Path& folder) {
    std::vector<std::string> names;
    std::error_code error;
    // A range loop would throw when a folder goes away meanwhile.
    for (std::filesystem::recursive_directory_iterator file(folder, error), end; file != end; file.increment(error)) {
        if (file->path().extension() == ".json")
            names.push_back(file->path().lexically_relative(folder).replace_extension().generic_string());
    }
    // False sorts before true, so names without a slash come first, and each group is in
    // alphabetical order.
    std::ranges::sort(names, {}, [](const std::string& name) { return std::pair(name.find('/') != name.npos, name); });
    return names;
}

/// Of this thread only. There is no way back without special rights.
void TakeLowestPriority() {
    // SCHED_IDLE takes no priority but 0, which the empty braces give.
    const sched_param usual{};
    pthread_setschedparam(pthread_self(), SCHED_IDLE, &usual);
}

// Vertices are counted for the full detail alone, bytes for the simpler meshes too.
LoadedAssets::Mesh Describe(const Model& model) {
    const auto bytesOf = [](const Mesh& mesh) {
        return std::span(mesh.vertices).size_bytes() + std::span(mesh.indices).size_bytes();
    };
    LoadedAssets::Mesh described{.name = model.name, .parts = static_cast<int>(model.parts.size())};
    for (const Model::Part& part : model.parts) {
        described.vertices += static_cast<int>(part.mesh.vertices.size());
        described.bytes += bytesOf(part.mesh);
        for (const Mesh& mesh : part.simpler) described.bytes += bytesOf(mesh);
    }
    return described;
}
}  // namespace

struct ModelLibrary::Loaded {
    std::optional<Model> model;
    std::vector<std::string> problems;
    bool isBuilt = false;
    /// For want of room, say.
    bool isNotKept = false;
};

ModelLibrary::ModelLibrary(Options options) : _options(std::move(options)) {
    const Files::Path paletteFile = _options.dataFolder / "look/palette.json",
                      figureFile = _options.dataFolder / "look/figure.json";
    const std::string palette = ReadText(paletteFile), figure = ReadText(figureFile);
    _palette = Palette::Read(Parse(palette, paletteFile));
    _figure = Figure::Read(Parse(figure, figureFile));
    // Each hash seeds the next, so a change in any of them changes the keys of all models.
    // Doubling the version leaves the lowest bit for the coarse flag: 11 gives 22 or 23, and
    // coarse and fine files never pass for each other.
    _commonKey = MeshCache::Hash(figure, MeshCache::Hash(palette, BUILDER_VERSION * 2 + _options.isCoarse));
    KeepIn(_options.cacheFolder);
}

// Assigning an empty thread asks the filler to stop and waits for it, so this can take until the
// model in hand is given up. Filling does not resume by itself; FillCache has to be called again.
// If the folder cannot be made, the library works on without a cache.
void ModelLibrary::KeepIn(Files::Path cacheFolder) {
    _filler = {};  // ends first, since it reads the options
    _options.cacheFolder = std::move(cacheFolder);
    if (_options.cacheFolder.empty() || Files::MakeFolder(_options.cacheFolder)) return;
    Log::Warning("Cannot keep built models", _options.cacheFolder.string());
    _options.cacheFolder.clear();
}

// The answer is remembered even when the recipe is there, so the disk is asked once per name. Keep
// looks it up as well, so as not to report a missing recipe a second time.
void ModelLibrary::Check(std::string_view name) {
    const std::string key(name);
    if (_models.contains(key) || _checked.contains(key)) return;
    const bool isThere = _checked[key] = Files::Exists(FileOf(key));
    if (!isThere) Log::Error("No such model", "models/" + key + ".json");
}

// Runs on several threads at once, so it must only read the members and hand everything else back
// in the result. Problems are collected here and logged by Keep; those met while filling the cache
// are dropped, and come up again when the model is shown.
ModelLibrary::Loaded ModelLibrary::LoadOne(const std::string& name, Purpose purpose,
                                           const std::stop_token& isUnwanted) const {
    Loaded loaded;
    const std::optional<std::string> text = Files::Read(FileOf(name));
    if (!text) {
        loaded.problems.emplace_back("No such model");
        return loaded;
    }
    // Not final until Recipe::Read is through, since findRecipe mixes in each recipe it is asked
    // for. Neither IsFresh nor Read of the cache may therefore move above it.
    std::uint64_t key = MeshCache::Hash(*text, _commonKey);
    const auto findRecipe = [&](const std::string& used) -> std::optional<Json> {
        const std::optional<std::string> usedText = Files::Read(FileOf(used));
        if (!usedText) return {};
        key = MeshCache::Hash(*usedText, key);  // a model is built again when one of its parts has changed
        return Json::Parse(*usedText, JsonComments::ALLOWED);
    };
    std::string fileName = name + ".mesh";
    // Keeps the cache a single flat folder: "town/well" is stored as "town_well.mesh".
    std::ranges::replace(fileName, '/', '_');
    const Files::Path cached = _options.cacheFolder / fileName;
    try {
        Recipe recipe = Recipe::Read(Json::Parse(*text, JsonComments::ALLOWED), _palette, findRecipe, loaded.problems);
        // Comes back without a model and with isNotKept false, so the filler goes on to the next
        // name.
        if (purpose == Purpose::FILL_CACHE && MeshCache::IsFresh(cached, key)) return loaded;
        if (!_options.cacheFolder.empty()) loaded.model = MeshCache::Read(cached, key);
        if (loaded.model) return loaded;
        for (RecipeShape& shape : recipe.shapes) {
            // A figure without joints lets any name pass. Otherwise an unknown joint is reported
            // and cleared, and the shape is still built, just not hung on that joint.
            if (shape.part.empty() || _figure.joints.empty() || _figure.Find(shape.part) >= 0) continue;
            loaded.problems.push_back(fmt::format("No such joint: \"{}\"", shape.part));
            shape.part.clear();
        }
        if (_options.isCoarse) recipe.options.tolerance = Model::TOLERANCES[1];
        if (recipe.planet && _options.isCoarse) recipe.planet->detail = std::min(recipe.planet->detail, 4);
        recipe.options.isUnwanted = isUnwanted;
        Model model = recipe.Build(_figure);
        loaded.isBuilt = true;
        if (model.Triangles() == 0 && model.shades.empty()) {
            if (loaded.problems.empty()) loaded.problems.emplace_back("There is nothing to see");
            return loaded;
        }
        // A model with a fault is built each time, so that the fault is told each time.
        if (!_options.cacheFolder.empty() && loaded.problems.empty()) {
            // Room is measured first, so nothing is written on a disk that is nearly full. For a
            // model to be shown the limit is 100 << 20 bytes, or 100 MiB.
            const auto room = purpose == Purpose::FILL_CACHE ? ROOM_BESIDE_BUILT_AHEAD : ROOM_BESIDE_SHOWN;
            loaded.isNotKept = Files::FreeRoom(_options.cacheFolder) < room || !MeshCache::Write(cached, key, model);
        }
        loaded.model = std::move(model);
    } catch (const std::exception& error) {
        // Whatever the recipe or the build throws ends up as a problem text, so one bad recipe
        // does not stop the others in Load.
        loaded.problems.emplace_back(error.what());
    }
    return loaded;
}

// Changes the maps and counters without a lock, so it belongs in the thread that owns the library,
// never in a worker.
void ModelLibrary::Keep(const std::string& name, Loaded loaded) {
    const auto checked = _checked.find(name);
    const bool isToldAlready = checked != _checked.end() && !checked->second;
    if (!loaded.problems.empty() && !isToldAlready)
        Log::Error(fmt::format("{}", fmt::join(loaded.problems, "; ")), "models/" + name + ".json");
    _builtCount += loaded.isBuilt;
    auto model = std::make_unique<Model>(loaded.model ? std::move(*loaded.model) : StandIn());
    model->name = name;
    if (model->parts.size() > 1) {  // only the parts of a figure are kept apart
        for (Model::Part& part : model->parts) {
            // Stays -1 for a joint the figure lacks, and the part then keeps its rest at 0.
            part.jointIndex = _figure.Find(part.joint);
            if (part.jointIndex >= 0) part.rest = _figure.joints[static_cast<std::size_t>(part.jointIndex)].rest;
        }
    }
    _listed.push_back(LoadedAssets::Add(Describe(*model)));
    // The map holds pointers, so a reference handed out by Get survives when the map grows.
    _models.emplace(name, std::move(model));
}

void ModelLibrary::Load(std::span<const std::string> names) {
    std::vector<std::string> missing;
    for (const std::string& name : names) {
        if (!_models.contains(name)) missing.push_back(name);
    }
    // Sorting brings equal names together for unique, so a name given twice is built once.
    std::ranges::sort(missing);
    missing.erase(std::unique(missing.begin(), missing.end()), missing.end());
    if (missing.empty()) return;

    std::vector<Loaded> loaded(missing.size());
    std::atomic<std::size_t> next = 0;
    const auto work = [&] {
        // The counter gives each index to one thread, and each thread writes only the slots it
        // drew, so the results need no lock.
        for (std::size_t i; (i = next++) < missing.size();) loaded[i] = LoadOne(missing[i]);
    };
    {
        std::vector<std::future<void>> workers;
        // The number of cores may be reported as 0, hence the 1. With 8 cores and 3 missing models
        // it is 3: two workers and this thread.
        const std::size_t cores =
            std::min<std::size_t>(std::max(1u, std::thread::hardware_concurrency()), missing.size());
        for (std::size_t i = 1; i < cores; ++i) workers.push_back(std::async(std::launch::async, work));
        work();
        // All workers must be done before Keep reads their slots; get also passes on an exception
        // from a worker.
        for (std::future<void>& worker : workers) worker.get();
    }
    for (std::size_t i = 0; i < missing.size(); ++i) Keep(missing[i], std::move(loaded[i]));
}

void ModelLibrary::FillCache() {
    // A filler that has finished is still joinable, so later calls do nothing until KeepIn has
    // reset it.
    if (_options.cacheFolder.empty() || _filler.joinable()) return;
    // Set before the thread starts; set afterwards, it could overwrite the false of a filler that
    // is already done.
    _isFilling = true;
    _filler = std::jthread([this](const std::stop_token& isUnwanted) {
        TakeLowestPriority();
        for (const std::string& name : AllRecipes(_options.dataFolder / "models")) {
            if (isUnwanted.stop_requested() || LoadOne(name, Purpose::FILL_CACHE, isUnwanted).isNotKept) break;
        }
        _isFilling = false;
    });
}

// Builds in the calling thread when the model was not loaded before, which can take a while. Keep
// enters a model in any case, so the second search always succeeds.
const Model& ModelLibrary::Get(std::string_view name) {
    std::string key(name);
    auto found = _models.find(key);
    if (found == _models.end()) {
        Keep(key, LoadOne(key));
        found = _models.find(key);
    }
    return *found->second;
}

void ModelLibrary::UnloadAllBut(std::span<const std::string> names) {
    std::erase_if(_models, [&](const auto& model) { return std::ranges::find(names, model.first) == names.end(); });
    // The entries are not kept by name, so the list is made anew from the models that are left.
    _listed.clear();
    for (const auto& [name, model] : _models) _listed.push_back(LoadedAssets::Add(Describe(*model)));
}
