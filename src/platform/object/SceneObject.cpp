/*
 * Builds, copies, links, places and switches the objects of the scene tree. A new tree is built
 * apart, joined to a parent or to the registry's roots, placed, and only then activated through
 * RefreshActive. Parents own their children through plain pointers and the registry owns the
 * roots, so a unique_ptr is released where Attach takes over. World matrices are computed when
 * read and kept; each change of a local value marks the object and what is below it as stale.
 * Hooks and destruction are left to ObjectRegistry.
 */
#include "platform/object/SceneObject.h"

#include <algorithm>

#include "platform/base/Log.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/ValueType.h"

namespace {
/// What is made below a destroyed object goes with it.
void FollowParent(SceneObject& made, const SceneObject* parent) {
    // The callers come here after RefreshActive, so a mark that the parent gets during activation
    // counts too.
    if (parent && parent->IsMarkedForDestruction()) SceneObject::Destroy(made);
}
}  // namespace

SceneObject::~SceneObject() {
    // A child does not unlink itself from its parent when it dies, so an object that is deleted
    // alone must be detached first.
    for (SceneObject* child : _children) delete child;
}

SceneObject& SceneObject::Join(std::unique_ptr<SceneObject> object, SceneObject* parent) {
    SceneObject& joined = *object.release();
    // Only the top object gets the number. Detach copies the root's number to a child that leaves,
    // so those further down need not be right.
    joined._scene = ObjectRegistry::Current().CurrentScene();
    joined.Attach(parent);
    // Must follow Attach, which may turn the object into a template. The object is made in spite
    // of the message.
    if (ObjectRegistry::Current()._isUnloading && !joined._isTemplate)
        Log::Error("An object is made while its scene goes", joined.Path());
    return joined;
}

SceneObject& SceneObject::Make(std::string name, SceneObject* parent) {
    SceneObject& object = Join(std::unique_ptr<SceneObject>(new SceneObject(std::move(name))), parent);
    object.RefreshActive();
    FollowParent(object, parent);
    return object;
}

SceneObject& SceneObject::Copy(const SceneObject& original, SceneObject* parent) {
    SceneObject& copy = Join(CopyApart(original), parent);
    copy.RefreshActive();
    FollowParent(copy, parent);
    return copy;
}

SceneObject& SceneObject::Copy(const SceneObject& original, Vec3 position, Quat rotation, SceneObject* parent) {
    SceneObject& copy = Join(CopyApart(original), parent);
    // Both are world values, so the parent must be linked already. They are set before
    // RefreshActive so that hooks run by the activation find the copy in its final place.
    copy.SetRotation(rotation);
    copy.SetPosition(position);
    copy.RefreshActive();
    FollowParent(copy, parent);
    return copy;
}

// Copies the structure and notes each pair in copies, but leaves the registered fields to
// CopyApart. _isTemplate and _isActiveInScene are not carried over: whoever places the copy
// settles them.
std::unique_ptr<SceneObject> SceneObject::CopyTree(const SceneObject& original, CopyMap& copies) {
    std::unique_ptr<SceneObject> copy(new SceneObject(original._name));
    copies.Add(original, *copy);
    copy->_tag = original._tag;
    copy->_layer = original._layer;
    copy->_isActive = original._isActive;
    copy->_localPosition = original._localPosition;
    copy->_localRotation = original._localRotation;
    copy->_localScale = original._localScale;
    for (const auto& component : original._components) {
        if (!original.Has(*component)) continue;
        const ClassInfo* info = ClassInfo::Of(*component);
        if (!info || !info->make) {
            // The rest of the object is still copied; only this component is missing from the
            // copy.
            Log::Error("A component cannot be copied: its class is not registered", component->Description());
            continue;
        }
        std::unique_ptr<Component> made(static_cast<Component*>(info->make()));
        made->_object = copy.get();
        made->_traits = component->_traits;
        made->_isEnabled = component->_isEnabled;
        copies.Add(*component, *made);
        copy->_components.push_back(std::move(made));
    }
    for (const SceneObject* child : original._children) {
        if (!original.Has(*child)) continue;
        SceneObject* copied = CopyTree(*child, copies).release();
        copied->_parent = copy.get();
        copy->_children.push_back(copied);
    }
    return copy;
}

std::unique_ptr<SceneObject> SceneObject::CopyApart(const SceneObject& original) {
    CopyMap copies;
    std::unique_ptr<SceneObject> copy = CopyTree(original, copies);
    // Fields need a second pass: one in the first object may refer to a component in the last
    // child, and that copy must be in the map by then.
    original.Visit([&](const SceneObject& object) {
        for (const auto& component : object._components) {
            Referable* made = copies.CopyOf(*component);
            // CopyTree left this component out. Skipping it also keeps the next line from using a
            // class that was not found.
            if (!made) continue;
            for (const FieldInfo* field : ClassInfo::Of(*component)->Fields()) {
                field->type->Copy(field->address(made), field->address(component.get()), copies);
            }
        }
        return true;
    });
    return copy;
}

std::unique_ptr<SceneObject> SceneObject::MakeTemplate(std::string name, SceneObject* parent) {
    std::unique_ptr<SceneObject> object(new SceneObject(std::move(name)));
    object->_isTemplate = true;
    // Without a parent the caller owns the template. Attaching it to null would put it among the
    // registry's roots. With a parent the answer is null, as the parent owns it.
    if (!parent) return object;
    object.release()->Attach(parent);
    return nullptr;
}

SceneObject* SceneObject::CopyTemplate(const SceneObject& original, SceneObject* parent,
                                       std::unique_ptr<SceneObject>& root) {
    // The returned pointer is valid either way, but root keeps the copy only when there is no
    // parent.
    root = CopyApart(original);
    SceneObject* copy = root.get();
    copy->SetTemplate(true);
    if (parent) root.release()->Attach(parent);
    return copy;
}

void SceneObject::SetTemplate(bool isTemplate) {
    _isTemplate = isTemplate;
    for (SceneObject* child : _children) child->SetTemplate(isTemplate);
}

void SceneObject::Destroy(SceneObject& object) {
    if (object._isTemplate) return Log::Error("A template cannot be destroyed", object.Path());
    ObjectRegistry::Current().Mark(object);
}

void SceneObject::Destroy(Component& component) {
    if (component._object->_isTemplate) return Log::Error("A template cannot be destroyed", component.Description());
    ObjectRegistry::Current().Mark(component);
}

std::string SceneObject::Path() const { return _parent ? _parent->Path() + "/" + _name : _name; }

Component& SceneObject::Adopt(std::unique_ptr<Component> component, const Component::Traits& traits) {
    Component& added = *component;
    added._object = this;
    added._traits = &traits;
    _components.push_back(std::move(component));
    // On an inactive object no hook runs here.
    if (_isActiveInScene && !_isMarked) {
        added.Create();
        // Create may switch the object off, disable the component or mark it, so all three are
        // asked again. The reference stays good even if Create adds components, as the vector
        // moves only pointers.
        if (_isActiveInScene && added._isEnabled && !added._isMarked) added.SwitchOn();
    }
    return added;
}

Ref<Component> SceneObject::Add(const ClassInfo& info) {
    if (!info.make || !info.componentTraits) return {};
    return Adopt(std::unique_ptr<Component>(static_cast<Component*>(info.make())),
                 *static_cast<const Component::Traits*>(info.componentTraits));
}

void SceneObject::SetActive(bool isActive) {
    if (_isActive == isActive) return;
    _isActive = isActive;
    RefreshActive();
}

void SceneObject::RefreshActive() {
    // _isActive is the object's own switch, _isActiveInScene the result with all parents.
    // Switching on a child below an inactive parent gives false as before, so nothing is
    // activated.
    const bool isActive = !_isTemplate && _isActive && (!_parent || _parent->_isActiveInScene);
    if (isActive == _isActiveInScene) return;
    if (isActive) {
        ObjectRegistry::Current().Activate({this});
    } else {
        ObjectRegistry::Deactivate(*this);
    }
}

// ---- family

void SceneObject::Attach(SceneObject* parent) {
    // The object must not be in any list yet: call Detach first, or two lists would own it.
    _parent = parent;
    if (parent) {
        parent->_children.push_back(this);
        // The whole subtree takes over the parent's kind, so a tree never mixes templates and live
        // objects at this joint.
        if (_isTemplate != parent->_isTemplate) SetTemplate(parent->_isTemplate);
    } else {
        ObjectRegistry::Current()._roots.push_back(this);
    }
    MarkMoved();
}

void SceneObject::Detach() {
    if (_parent) {
        // The root must be found before the link is cut. A child of a root in scene 2 becomes a
        // root of scene 2, whatever scene was current when it was made.
        const SceneObject* root = this;
        while (root->_parent) root = root->_parent;
        _scene = root->_scene;
        std::erase(_parent->_children, this);
        _parent = nullptr;
    } else {
        std::erase(ObjectRegistry::Current()._roots, this);
    }
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
    // A loop would leave the walks up to the root, such as Path and IsBelow, without an end.
    if (parent == this || (parent && parent->IsBelow(*this))) {
        Log::Error("An object cannot go below itself", Path());
        return;
    }
    if (parent == _parent) return;
    if (_isTemplate) return Log::Error("A template cannot be moved: move a copy of it", Path());
    // World values depend on the old parent, so they are read before Detach.
    const Vec3 position = Position();
    const Quat rotation = Rotation();
    const Vec3 before = _parent ? _parent->Scale() : Vec3(1);
    Detach();
    Attach(parent);
    if (keep == Keep::WORLD_TRANSFORM) {
        // With a local scale of 3, an old parent at 2 and a new one at 4, the local scale becomes
        // 3 * 2 / 4 = 1.5, and the world scale stays 6.
        const Vec3 now = parent ? parent->Scale() : Vec3(1);
        for (int i = 0; i < 3; ++i) {
            // Inside something that is shrunk to nothing no scale could be kept.
            if (before[i] != 0 && now[i] != 0) _localScale[i] *= before[i] / now[i];
        }
        SetRotation(rotation);
        SetPosition(position);
    }
    // What goes to the end of the frame must still be found there when its old parent stays or goes before it.
    if (_isMarked) ObjectRegistry::Current()._markedObjects.push_back(*this);
    // An object moved below one that is about to go must go with it.
    if (parent && parent->_isMarked) ObjectRegistry::Current().Mark(*this);
    RefreshActive();
}

int SceneObject::SiblingIndex() const {
    // Roots count as siblings in the registry's single list, whatever their scenes.
    const auto& siblings = _parent ? _parent->_children : ObjectRegistry::Current()._roots;
    return static_cast<int>(std::ranges::find(siblings, this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    auto& siblings = _parent ? _parent->_children : ObjectRegistry::Current()._roots;
    // Among three siblings, 7 becomes 2 and -1 becomes 0. The place is the final one: moving A to
    // 1 in A, B, C first leaves B, C and then gives B, A, C.
    const auto place = std::clamp<std::ptrdiff_t>(index, 0, std::ssize(siblings) - 1);
    const auto now = std::ranges::find(siblings, this);
    if (now - siblings.begin() == place) return;
    siblings.erase(now);
    siblings.insert(siblings.begin() + place, this);
    MarkMoved();
}

bool SceneObject::IsBelow(const SceneObject& other) const {
    // Starts at the parent, so an object is not below itself; SetParent tests that case
    // separately.
    for (const SceneObject* object = _parent; object; object = object->_parent) {
        if (object == &other) return true;
    }
    return false;
}

Ref<SceneObject> SceneObject::Find(std::string_view path) const {
    // "Kitchen/Stove" looks for a child Kitchen and in it for Stove. If the first Kitchen has
    // none, the next child of that name is tried.
    const auto slash = path.find('/');
    const std::string_view first = path.substr(0, slash);
    for (SceneObject* child : _children) {
        if (!Has(*child) || child->_name != first) continue;
        if (slash == std::string_view::npos) return child;
        if (const Ref<SceneObject> found = child->Find(path.substr(slash + 1))) return found;
    }
    return {};
}

// ---- place

// A place that nobody has read since it last changed needs no new mark: everything below it is marked already.
void SceneObject::MarkMoved() {
    if (!_isWorldFresh) return;
    _isWorldFresh = false;
    // Counts changes that follow a read: two moves without a read between them add one.
    ++_placeVersion;
    for (SceneObject* child : _children) child->MarkMoved();
}

const Mat4& SceneObject::WorldMatrix() const {
    if (_isWorldFresh) return _world;
    const Mat3 turn = glm::mat3_cast(_localRotation);
    // The columns are the turned axes times their scales, then the position: a point is scaled,
    // turned and then shifted.
    const Mat4 local(Vec4(turn[0] * _localScale.x, 0), Vec4(turn[1] * _localScale.y, 0),
                     Vec4(turn[2] * _localScale.z, 0), Vec4(_localPosition, 1));
    // This brings the parent up to date first, so a fresh object has only fresh ones above it.
    // MarkMoved relies on that when it stops at a stale object.
    _world = _parent ? _parent->WorldMatrix() * local : local;
    _isWorldFresh = true;
    return _world;
}

void SceneObject::SetLocalPosition(Vec3 position) {
    // Counts writes of an unchanged position too, unlike _placeVersion.
    ++_positionWrites;
    if (_localPosition == position) return;
    _localPosition = position;
    MarkMoved();
}

void SceneObject::SetLocalRotation(Quat rotation) {
    const float length = glm::length(rotation);
    // ToLocal uses the conjugate as the inverse, which holds only at length 1. A quaternion too
    // short to divide by becomes no turn.
    rotation = length > 1e-6f ? rotation / length : NO_TURN;
    if (_localRotation == rotation) return;
    _localRotation = rotation;
    MarkMoved();
}

void SceneObject::SetLocalScale(Vec3 scale) {
    if (_localScale == scale) return;
    _localScale = scale;
    MarkMoved();
}

void SceneObject::SetPosition(Vec3 position) { SetLocalPosition(_parent ? _parent->ToLocal(position) : position); }

Quat SceneObject::Rotation() const { return _parent ? _parent->Rotation() * _localRotation : _localRotation; }

void SceneObject::SetRotation(Quat rotation) {
    // The parent's turn is taken off on the left, as Rotation puts it there.
    SetLocalRotation(_parent ? glm::inverse(_parent->Rotation()) * rotation : rotation);
}

Vec3 SceneObject::Scale() const {
    const Mat4& world = WorldMatrix();
    // Lengths have no sign: a root with a local scale of -2 gives 2.
    return {glm::length(Vec3(world[0])), glm::length(Vec3(world[1])), glm::length(Vec3(world[2]))};
}

// Step by step, as the whole matrix has no inverse while anything above is shrunk to nothing.
Vec3 SceneObject::ToLocal(Vec3 world) const {
    const Vec3 around = _parent ? _parent->ToLocal(world) : world;
    Vec3 local = glm::conjugate(_localRotation) * (around - _localPosition);
    // With position 10, scale 2 and no turn, world 14 gives (14 - 10) / 2 = 2. An axis shrunk to
    // nothing gives 0 instead of a division by zero.
    for (int i = 0; i < 3; ++i) local[i] = _localScale[i] != 0 ? local[i] / _localScale[i] : 0;
    return local;
}

void SceneObject::SetForward(Vec3 direction) {
    if (Normalised(direction) != Vec3(0)) SetRotation(LookRotation(direction));
}

void SceneObject::SetRight(Vec3 direction) {
    // The shortest turn from RIGHT replaces the whole rotation, so an earlier roll around that
    // axis is lost. A zero direction changes nothing.
    if (Normalised(direction) != Vec3(0)) SetRotation(glm::rotation(RIGHT, Normalised(direction)));
}

void SceneObject::SetUp(Vec3 direction) {
    if (Normalised(direction) != Vec3(0)) SetRotation(glm::rotation(UP, Normalised(direction)));
}
