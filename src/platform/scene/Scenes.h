#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/object/Event.h"

/// A scene on its way. Dropping it does not stop it.
class SceneLoading {
public:
    /// Its objects are there and created, or the loading has failed.
    bool IsDone() const { return _isDone; }
    bool HasFailed() const { return _hasFailed; }
    float Progress() const { return _progress; }

private:
    friend class Scenes;
    bool _isDone = false;
    bool _hasFailed = false;
    float _progress = 0;
};

/// Which scenes are loaded. A scene is a file in data/scenes.
class Scenes {
public:
    enum class Mode { ALONE, ADDED };

    /// An empty name cannot be loaded.
    static bool CanLoad(std::string_view name);
    /// At once: all old objects have gone and the new ones are created when it returns (ALONE).
    /// False, with an error line and nothing changed, when there is no such scene.
    static bool Load(std::string_view name, Mode mode = Mode::ALONE);
    /// Read in pieces, so many objects a frame; it replaces the present scene at the beginning of a later frame.
    /// Several are loaded one after the other.
    static std::shared_ptr<const SceneLoading> LoadInBackground(std::string_view name, Mode mode = Mode::ALONE);
    /// Removes one that was added.
    static void Unload(std::string_view name);

    /// The scene that was last loaded alone.
    static const std::string& Active();
    /// After the objects of a scene that was loaded alone have been created. With its name.
    static Event<const std::string&>& _OnActiveSceneChanged();

    // ---- for the frame loop
    static void ActivateFinished();
    static void UnloadAll();
};
