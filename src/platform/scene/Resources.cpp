/*
 * Finds data files by name and keeps what is read from them. A name goes through File() to a path,
 * by way of an index that is built at the first request for its kind, and the path is the key
 * under which templates and assets are remembered. Assets are made first and get their references
 * later: at once when no template is being read, otherwise when the outermost template is done.
 * This lets assets and templates refer to each other in circles.
 */
#include "platform/scene/Resources.h"

#include <algorithm>
#include <map>
#include <memory>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/io/Files.h"
#include "platform/object/ValueType.h"
#include "platform/scene/SceneReader.h"

namespace {
namespace fs = std::filesystem;

struct Index {
    // By short name and by name with folders. An empty path stands for a short name that several files share.
    std::map<std::string, fs::path, std::less<>> files;
    std::vector<std::string> names;
};

/// An asset whose references are not set yet. They wait while a template is read, since they may name that template.
struct UnfinishedAsset {
    Ref<DataAsset> asset;
    std::unique_ptr<SceneReader> reader;
};

struct ResourceState {
    std::vector<fs::path> folders;
    // One for each Kind, in the order of the enum, which the names in FolderOf must follow too.
    std::optional<Index> indices[4];
    std::map<std::string, std::unique_ptr<SceneObject>, std::less<>> templates;
    std::map<std::string, Ref<DataAsset>, std::less<>> assets;
    // Owns every asset, whether read, cloned or new; the map above only refers to those from
    // files.
    std::vector<std::unique_ptr<DataAsset>> all;
    std::vector<UnfinishedAsset> unfinished;
    int templatesBeingRead = 0;
};
PerRun<ResourceState> resourceState;

const char* FolderOf(Resources::Kind kind) {
    constexpr const char* NAMES[] = {"scenes", "templates", "assets", "texts"};
    return NAMES[static_cast<int>(kind)];
}

// A file kit/button.json is entered as "kit/button" and as "button". If menu/button.json follows,
// "button" gets an empty path and only the long names still work. A folder that does not exist
// adds nothing.
void AddFiles(Index& index, const fs::path& folder) {
    std::error_code error;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, error)) {
        if (!entry.is_regular_file(error)) continue;
        const std::string full = entry.path().lexically_relative(folder).replace_extension().generic_string();
        if (!index.files.try_emplace(full, entry.path()).second) continue;  // an earlier folder has it
        index.names.push_back(full);
        const std::string name = entry.path().stem().string();
        if (name == full) continue;
        const auto [place, isNew] = index.files.try_emplace(name, entry.path());
        if (!isNew) place->second.clear();
    }
}

const Index& IndexOf(Resources::Kind kind) {
    std::optional<Index>& index = resourceState->indices[static_cast<int>(kind)];
    if (!index) {
        index.emplace();
        // The order decides: for equal names with folders, the first folder to bring one wins, so
        // added folders come before generated and shipped data.
        for (const fs::path& folder : resourceState->folders) AddFiles(*index, folder / FolderOf(kind));
        for (const fs::path& folder : {Files::GeneratedFolder(), Files::DataFolder()}) {
            if (!folder.empty()) AddFiles(*index, folder / FolderOf(kind));
        }
    }
    return *index;
}

void FinishAsset(Ref<DataAsset> asset) {
    std::vector<UnfinishedAsset>& unfinished = resourceState->unfinished;
    const auto found = std::ranges::find(unfinished, asset, &UnfinishedAsset::asset);
    if (found == unfinished.end()) return;
    // Taken out of the list before it runs, because finishing can read further assets, which
    // changes the list and would leave the iterator dangling. An asset that is reached again
    // through a circle is no longer found and is left alone.
    const std::unique_ptr<SceneReader> reader = std::move(found->reader);
    unfinished.erase(found);
    reader->FinishAsset(*asset);
}
}  // namespace

void Resources::AddFolder(const fs::path& folder) {
    resourceState->folders.push_back(folder);
    // Only the indices are built anew; templates and assets already read stay as they are.
    for (auto& index : resourceState->indices) index.reset();
}

std::optional<fs::path> Resources::File(Kind kind, std::string_view name) {
    const Index& index = IndexOf(kind);
    const auto found = index.files.find(name);
    if (found == index.files.end()) {
        const fs::path file(name);
        std::error_code error;
        return file.extension() == ".json" && fs::is_regular_file(file, error) ? std::optional(file) : std::nullopt;
    }
    if (found->second.empty()) {
        Log::Error("Several files have this name: add its folder",
                   std::string(FolderOf(kind)) + "/" + std::string(name));
        return {};
    }
    return found->second;
}

std::vector<std::string> Resources::Names(Kind kind) { return IndexOf(kind).names; }

Ref<SceneObject> Resources::Template(std::string_view name) {
    const auto file = File(Kind::TEMPLATE, name);
    if (!file) return {};
    // The empty entry is made before reading. A template that contains itself meets it and gets
    // the error below instead of reading without end, and a file that failed is not tried again.
    const auto [place, isNew] = resourceState->templates.try_emplace(file->string());
    if (isNew) {
        ++resourceState->templatesBeingRead;
        Guarded(file->string(), [&, &kept = place->second] { kept = SceneReader::ReadTemplate(*file); });
        --resourceState->templatesBeingRead;
        // Only the outermost template gets here with a count of 0. Finishing may add to the list,
        // so the loop runs until it is empty.
        while (resourceState->templatesBeingRead == 0 && !resourceState->unfinished.empty())
            FinishAsset(resourceState->unfinished.front().asset);
    } else if (!place->second) {
        Log::Error("A template cannot be read, or contains itself", file->string());
    }
    return place->second.get();
}

Ref<DataAsset> Resources::AnyAsset(std::string_view name) {
    const auto file = File(Kind::ASSET, name);
    if (!file) return {};
    const auto [place, isNew] = resourceState->assets.try_emplace(file->string());
    if (isNew) {
        // Known before its references are set: assets may refer to each other.
        auto reader = std::make_unique<SceneReader>(*file);
        if (std::unique_ptr<DataAsset> asset = reader->ReadAsset()) {
            place->second = Keep(std::move(asset));
            resourceState->unfinished.push_back({place->second, std::move(reader)});
        }
    }
    // Also catches up on an asset that was read earlier but is still waiting; for a finished or
    // missing one it does nothing.
    if (resourceState->templatesBeingRead == 0) FinishAsset(place->second);
    return place->second;
}

Ref<DataAsset> Resources::Keep(std::unique_ptr<DataAsset> asset) {
    resourceState->all.push_back(std::move(asset));
    return resourceState->all.back().get();
}

void Resources::Release(Ref<DataAsset> clone) {
    const DataAsset* address = clone.Get();
    // Meant for clones: an asset from a file would keep its entry in the map of assets after its
    // object is gone.
    std::erase_if(resourceState->all, [address](const auto& asset) { return asset.get() == address; });
}

Ref<DataAsset> Resources::CloneAny(const DataAsset& original) {
    const ClassInfo* info = ClassInfo::Of(original);
    if (!info || !info->make) {
        Log::Error("An asset cannot be cloned: its class is not registered", original.Name());
        return {};
    }
    std::unique_ptr<DataAsset> clone(static_cast<DataAsset*>(info->make()));
    clone->SetName(original.Name());
    const CopyMap nothingInside;
    for (const FieldInfo* field : info->Fields()) {
        field->type->Copy(field->address(clone.get()), field->address(const_cast<DataAsset*>(&original)),
                          nothingInside);
    }
    return Keep(std::move(clone));
}

std::vector<Ref<DataAsset>> Resources::AssetsInMemory() {
    std::vector<Ref<DataAsset>> assets;
    for (const auto& asset : resourceState->all) assets.push_back(asset.get());
    return assets;
}

std::vector<Ref<SceneObject>> Resources::TemplatesInMemory() {
    std::vector<Ref<SceneObject>> templates;
    for (const auto& [file, root] : resourceState->templates) {
        // Skips those that failed or are still being read.
        if (root) templates.push_back(root.get());
    }
    return templates;
}

std::optional<std::string> Resources::Text(std::string_view name) {
    const auto file = File(Kind::TEXT, name);
    return file ? Files::Read(*file) : std::nullopt;
}
