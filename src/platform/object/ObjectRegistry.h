#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "platform/object/Hooks.h"
#include "platform/object/Ref.h"
#include "platform/object/SceneObject.h"

/// All live objects of the run, and the lists of who wants to be called when. The frame loop drives it.
class ObjectRegistry {
public:
    static ObjectRegistry& Current();

    /// The first active component that is a T, in any loaded scene.
    template <class T>
    static Ref<T> Find() {
        Ref<T> found;
        Current().VisitRoots([&](SceneObject& root) {
            found = root.GetBelow<T>();
            return !found;
        });
        return found;
    }
    /// All of them; inactive ones when asked for.
    template <class T>
    static std::vector<Ref<T>> FindAll(SceneObject::Which which = SceneObject::Which::ACTIVE) {
        std::vector<Ref<T>> all;
        Current().VisitRoots([&](SceneObject& root) {
            for (const Ref<T>& found : root.GetAllBelow<T>(which)) all.push_back(found);
            return true;
        });
        return all;
    }
    /// The first active object with the name, or the path from a root ("Kitchen/Stove").
    static Ref<SceneObject> FindObject(std::string_view path);

    /// The object stays when its scene goes. It must be a root, or below one that stays.
    static void KeepForever(SceneObject& object);

    // ---- for the frame loop and the scene loader

    /// Objects made from now on belong to this scene. Scene 0 is never unloaded.
    void SetCurrentScene(int scene) { _currentScene = scene; }
    int CurrentScene() const { return _currentScene; }
    /// Puts finished trees into the scene: all creation hooks, then all enable hooks.
    void Enter(std::vector<std::unique_ptr<SceneObject>> roots, int scene);
    /// Removes all objects of the scene, hooks and all, before it returns.
    void Unload(int scene);
    std::vector<Ref<SceneObject>> Roots() const;

    /// Components that are new get their OnStart before each of these.
    void RunFixedUpdates();
    void RunUpdates();
    void RunLateUpdates();
    void RunGui();
    void TellPause(bool isPaused);
    void TellFocus(bool hasFocus);
    void TellQuit();
    /// Lets everything go that was marked.
    void Sweep();
    /// Frees what has gone. Only from outside every hook.
    void FreeMemory();

    ~ObjectRegistry();

private:
    friend class SceneObject;
    friend class Component;

    template <class F>
    void VisitRoots(F&& function) {
        for (std::size_t i = 0; i < _roots.size(); ++i) {
            if (!_roots[i]->_isMarked && !function(*_roots[i])) return;
        }
    }
    HookList& List(Hook hook) { return _lists[static_cast<std::size_t>(hook)]; }
    void RunStarts();
    void Activate(const std::vector<SceneObject*>& tops);
    static void Deactivate(SceneObject& top);
    void Mark(SceneObject& object);
    void Mark(Component& component);
    void Remove(SceneObject& object);
    template <class Call>
    void Tell(Call&& call);

    std::vector<SceneObject*> _roots;  // owned
    std::vector<Ref<Component>> _starts;
    std::vector<Ref<SceneObject>> _markedObjects;
    std::vector<Ref<Component>> _markedComponents;
    std::vector<std::unique_ptr<SceneObject>> _goneObjects;
    std::vector<std::unique_ptr<Component>> _goneComponents;
    HookList _lists[4] = {HookList(Hook::FIXED_UPDATE), HookList(Hook::UPDATE), HookList(Hook::LATE_UPDATE),
                          HookList(Hook::GUI)};
    int _currentScene = 0;
    bool _isUnloading = false;
};
