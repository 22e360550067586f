#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/object/DataAsset.h"
#include "platform/object/Ref.h"
#include "platform/object/SceneObject.h"

/// The game's data by name: templates, assets and texts from files, each read once a run.
///
/// A name is the file's name without its ending ("button"), or, where that is not unique, with its folders
/// ("kit/button"). What is missing is none; whoever needs it says so.
class Resources {
public:
    enum class Kind { SCENE, TEMPLATE, ASSET, TEXT };

    /// An object outside every scene, to be copied. An error line tells what is wrong in the file; the rest is there.
    static Ref<SceneObject> Template(std::string_view name);
    template <class T>
    static Ref<T> TemplateOf(std::string_view name) {
        const Ref<SceneObject> object = Template(name);
        return object ? object->Get<T>() : Ref<T>();
    }

    /// The same object every time. None when it is missing, or not a T.
    template <class T>
    static Ref<T> Asset(std::string_view name) {
        return AnyAsset(name).template As<T>();
    }
    static Ref<DataAsset> AnyAsset(std::string_view name);
    /// A run-time copy that owns its values and shares the assets that it refers to. It lives as long as the run,
    /// unless it is released.
    template <class T>
    static Ref<T> Clone(const T& original) {
        return CloneAny(original).template As<T>();
    }
    static Ref<DataAsset> CloneAny(const DataAsset& original);
    /// Ends a clone that is not needed any more.
    static void Release(Ref<DataAsset> clone);
    /// A fresh asset without a file.
    template <class T>
    static Ref<T> NewAsset(std::string name) {
        auto asset = std::make_unique<T>();
        asset->SetName(std::move(name));
        return Keep(std::move(asset)).template As<T>();
    }

    /// What has been read or made so far. All of it stays for the whole run.
    static std::vector<Ref<DataAsset>> AssetsInMemory();
    static std::vector<Ref<SceneObject>> TemplatesInMemory();

    /// A file from data/texts, whole.
    static std::optional<std::string> Text(std::string_view name);

    /// The file behind a name, or the path of a JSON file as it is; none when it is missing.
    static std::optional<std::filesystem::path> File(Kind kind, std::string_view name);
    static std::vector<std::string> Names(Kind kind);
    /// Looks there, too, before the shipped data; for tests. The folder has the folders scenes, templates, assets,
    /// texts.
    static void AddFolder(const std::filesystem::path& folder);

private:
    static Ref<DataAsset> Keep(std::unique_ptr<DataAsset> asset);
};
