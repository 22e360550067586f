/*
 * Holds the root objects, switches objects on and off, runs the frame hooks and takes destroyed
 * objects away. Destruction has three stages: Mark flags things and takes them out of the hook
 * lists, Sweep runs their last hooks and detaches them, and FreeMemory deletes them. Hooks may
 * destroy or switch things while a loop runs, so the loops that call them go over references
 * gathered beforehand and check each one again at its turn.
 */
#include "platform/object/ObjectRegistry.h"

#include <algorithm>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Routine.h"

namespace {
PerRun<ObjectRegistry> current;
}

ObjectRegistry& ObjectRegistry::Current() { return *current; }

ObjectRegistry::~ObjectRegistry() {
    // The roots are held by plain pointers, so nothing else would delete them here.
    for (SceneObject* root : _roots) delete root;
}

std::vector<Ref<SceneObject>> ObjectRegistry::Roots() const {
    std::vector<Ref<SceneObject>> roots;
    for (SceneObject* root : _roots) {
        if (!root->_isMarked) roots.push_back(root);
    }
    return roots;
}

Ref<SceneObject> ObjectRegistry::FindObject(std::string_view path) {
    const auto slash = path.find('/');
    Ref<SceneObject> found;
    Current().VisitRoots([&](SceneObject& root) {
        // For "Hall/Door/Bell" the root must be named "Hall", and "Door/Bell" is looked up below
        // it. An inactive match is dropped, and the search goes on with the next root.
        if (slash != std::string_view::npos) {
            if (root.Name() == path.substr(0, slash)) found = root.Find(path.substr(slash + 1));
            if (found && !found->IsActiveInScene()) found = {};
            return !found;
        }
        root.Visit([&](SceneObject& object) {
            // Once something is found, further objects are passed over, so the first match stands.
            // A name without a slash matches at any depth.
            if (found || !object.IsActiveInScene() || object._isMarked) return false;
            if (object.Name() == path) found = object;
            return !found;
        });
        return !found;
    });
    return found;
}

void ObjectRegistry::KeepForever(SceneObject& object) {
    if (object._isTemplate) return;
    const SceneObject* root = &object;
    while (root->_parent) root = root->_parent;
    // Scene 0 marks what stays. Unload looks at the scene of roots only, so an object below such a
    // root already stays, and one below another root cannot be kept by itself.
    if (root->_scene == 0) return;
    if (root != &object) {
        Log::Error("Only a root object, or one below an object that stays, can outlive its scene", object.Path());
        return;
    }
    object._scene = 0;
}

void ObjectRegistry::Enter(std::vector<std::unique_ptr<SceneObject>> roots, int scene) {
    std::vector<SceneObject*> tops;
    for (std::unique_ptr<SceneObject>& root : roots) {
        SceneObject* object = root.release();
        object->SetTemplate(false);
        object->_scene = scene;
        // All roots are attached before Activate runs the first hook, so a hook can already find
        // the others that came with its own.
        object->Attach(nullptr);
        if (object->_isActive) tops.push_back(object);
    }
    Activate(tops);
}

void ObjectRegistry::Activate(const std::vector<SceneObject*>& tops) {
    std::vector<Ref<Component>> components;
    for (SceneObject* top : tops) {
        top->Visit([&](SceneObject& object) {
            if (!object._isActive || object._isMarked) return false;
            // Set for the whole batch before the first hook, so an OnCreate already sees the other
            // objects as active.
            object._isActiveInScene = true;
            for (const auto& component : object._components) components.push_back(component.get());
            return true;
        });
    }
    // An earlier hook in the batch may have destroyed, marked or switched off what comes later.
    const auto isReady = [](const Ref<Component>& component) {
        return component && !component->_isMarked && component->_object->_isActiveInScene;
    };
    // Creation is a pass of its own: for A and B the order is A.OnCreate, B.OnCreate, A.OnEnable,
    // B.OnEnable. A disabled component is created, too, but not switched on.
    for (const Ref<Component>& component : components) {
        if (isReady(component) && !component->_isCreated) component->Create();
    }
    for (const Ref<Component>& component : components) {
        if (isReady(component) && component->_isEnabled) component->SwitchOn();
    }
}

void ObjectRegistry::Deactivate(SceneObject& top) {
    std::vector<Ref<Component>> components;
    top.Visit([&](SceneObject& object) {
        // What is already inactive was switched off earlier and is not gathered again.
        if (!object._isActiveInScene) return false;
        object._isActiveInScene = false;
        for (const auto& component : object._components) components.push_back(component.get());
        return true;
    });
    Routines::Current().StopOrphans();
    for (const Ref<Component>& component : components) {
        if (!component || !component->_isOn) continue;
        component->SwitchOff();
        // An earlier hook may have switched the object on again, and passed this one over as it was still on.
        if (component && component->_isEnabled && !component->_isMarked && component->_object->_isActiveInScene)
            component->SwitchOn();
    }
}

// ---- frame hooks

void ObjectRegistry::RunStarts() {
    // Starting one may make others: they are started, too, before any frame hook comes.
    for (std::size_t i = 0; i < _starts.size(); ++i) {
        // A copy, not a reference into the list: OnStart may switch on other components, which
        // adds to _starts and can move its storage.
        const Ref<Component> component = _starts[i];
        if (component) component->EnsureStarted();
    }
    _starts.clear();
}

void ObjectRegistry::RunFixedUpdates() {
    // Each of the four frame hooks runs the starts first. A component switched on during one walk
    // so gets its OnStart before the next walk, whichever hook that is for.
    RunStarts();
    List(Hook::FIXED_UPDATE).Run([](Component& component) { component.OnFixedUpdate(); });
}

void ObjectRegistry::RunUpdates() {
    RunStarts();
    List(Hook::UPDATE).Run([](Component& component) { component.OnUpdate(); });
}

void ObjectRegistry::RunLateUpdates() {
    RunStarts();
    List(Hook::LATE_UPDATE).Run([](Component& component) { component.OnLateUpdate(); });
}

void ObjectRegistry::RunGui() {
    RunStarts();
    List(Hook::GUI).Run([](Component& component) { component.OnGui(); });
}

template <class Call>
void ObjectRegistry::Tell(Call&& call) {
    // The app hooks have no HookList, so components are gathered afresh; those that do not
    // override the hook run the empty base method.
    for (const Ref<Component>& component : FindAll<Component>()) {
        if (component && component->_isOn) Guarded(*component, [&] { call(*component); });
    }
}

void ObjectRegistry::TellPause(bool isPaused) {
    Tell([&](Component& component) { component.OnAppPause(isPaused); });
}
void ObjectRegistry::TellFocus(bool hasFocus) {
    Tell([&](Component& component) { component.OnAppFocus(hasFocus); });
}
void ObjectRegistry::TellQuit() {
    Tell([](Component& component) { component.OnAppQuit(); });
}

// ---- going

void ObjectRegistry::Mark(SceneObject& object) {
    // Marking an object marks everything below it, so a later call for a child ends here. A child
    // marked before its parent is queued as well, which Sweep allows for.
    if (object._isMarked) return;
    _markedObjects.push_back(object);
    object.Visit([](SceneObject& visited) {
        visited._isMarked = true;
        for (const auto& component : visited._components) {
            component->_isMarked = true;
            // No frame hook reaches it from now on. _isOn stays set, so that SwitchOff in Sweep
            // still calls OnDisable.
            component->LeaveHookLists();
        }
        return true;
    });
}

void ObjectRegistry::Mark(Component& component) {
    if (component._isMarked) return;
    component._isMarked = true;
    component.LeaveHookLists();
    _markedComponents.push_back(component);
}

// Works in two parts: first rounds of last hooks until nothing new is marked, then the removal of
// lone components and of objects.
void ObjectRegistry::Sweep() {
    if (_markedObjects.empty() && _markedComponents.empty()) return;
    std::vector<Ref<SceneObject>> objects;
    std::vector<Ref<Component>> lone;
    // One of the hooks may load another scene, and so end all of them before their turn.
    const auto end = [](const std::vector<Ref<Component>>& components) {
        Routines::Current().StopOrphans();
        // All of a round get OnDisable before the first gets OnDestroy.
        for (const Ref<Component>& component : components) {
            if (component) component->SwitchOff();
        }
        for (const Ref<Component>& component : components) {
            if (!component || !component->_isCreated) continue;
            // A component can be gathered twice, for instance when marked alone and again with its
            // object. Clearing the flag keeps OnDestroy to one call, and one that was never
            // created gets none.
            component->_isCreated = false;
            Guarded(*component, [&] { component->OnDestroy(); });
        }
    };
    // Hooks may mark more: all go in this sweep, and references hold until its last hook has run.
    while (!_markedObjects.empty() || !_markedComponents.empty()) {
        // Emptying the queue first lets marks made by the hooks collect for the next round.
        std::vector<Ref<Component>> components = std::exchange(_markedComponents, {});
        lone.insert(lone.end(), components.begin(), components.end());
        for (const Ref<SceneObject>& object : std::exchange(_markedObjects, {})) {
            objects.push_back(object);
            object->Visit([&](SceneObject& visited) {
                visited._isActiveInScene = false;
                for (const auto& component : visited._components) components.push_back(component.get());
                return true;
            });
        }
        end(components);
    }
    for (const Ref<Component>& reference : lone) {
        if (!reference) continue;
        Component& component = *reference;
        auto& siblings = component._object->_components;
        const auto place = std::ranges::find(siblings, &component, [](const auto& sibling) { return sibling.get(); });
        component.BecomeGone();
        // The component leaves its object, but its memory stays until FreeMemory, so a method of
        // it that is still running does not lose its object.
        _goneComponents.push_back(std::move(*place));
        siblings.erase(place);
    }
    for (const Ref<SceneObject>& object : objects) {
        // When parent and child are both marked, only the parent is removed and takes the child
        // along; removing both would give the child two owners.
        if (object && !(object->_parent && object->_parent->_isMarked)) Remove(*object);
    }
}

void ObjectRegistry::Remove(SceneObject& object) {
    object.Detach();
    object.Visit([](SceneObject& visited) {
        visited.BecomeGone();
        for (const auto& component : visited._components) component->BecomeGone();
        return true;
    });
    // Only the top goes on the list, as it still owns what is below it.
    _goneObjects.emplace_back(&object);
}

void ObjectRegistry::Unload(int scene) {
    // The former value is put back at the end, so an unload started by a hook does not clear the
    // flag for the outer one.
    const bool wasUnloading = std::exchange(_isUnloading, true);
    // What the hooks of the going objects make goes, too.
    for (bool isAnyLeft = true; isAnyLeft;) {
        isAnyLeft = false;
        for (const Ref<SceneObject>& root : Roots()) {
            // Objects kept by KeepForever have scene 0 and so do not match the scene being
            // unloaded.
            if (!root || root->_scene != scene) continue;
            Mark(*root);
            isAnyLeft = true;
        }
        // Sweeping inside the loop lets the next round find roots that these hooks made. It ends
        // with a round that finds none.
        Sweep();
    }
    _isUnloading = wasUnloading;
}

void ObjectRegistry::FreeMemory() {
    // The destructors run here, so no method of a gone object or component may still be on the
    // call stack.
    _goneObjects.clear();
    _goneComponents.clear();
}
