#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Maths.h"
#include "platform/object/Component.h"
#include "platform/object/Ref.h"
#include "platform/object/TypeName.h"

class CopyMap;

/// A thing in a scene: a place in the world, components that make it do something, and children that move with it.
///
/// Objects belong to their scene (or to their parent) and live until they are destroyed or the scene goes.
class SceneObject final : public Referable {
public:
    /// Makes an active object at its parent's place, or in the present scene's root.
    static SceneObject& Make(std::string name, SceneObject* parent = nullptr);
    /// Copies an object, live or template, with all below it: transforms, on/off states and fields as they are now.
    /// References inside point into the copy; listeners added by code and routines are not copied.
    /// The creation hooks of the copy run inside the call.
    static SceneObject& Copy(const SceneObject& original, SceneObject* parent = nullptr);
    static SceneObject& Copy(const SceneObject& original, Vec3 position, Quat rotation, SceneObject* parent = nullptr);
    /// The same, answering the copy's component.
    template <class T>
    static T& CopyOf(const T& original, SceneObject* parent = nullptr) {
        return *Copy(original.Object(), parent).template Get<T>();
    }

    /// The object and all below it go at the end of the frame. Until then references to them keep working, and so do
    /// look-ups among themselves, but they get no start, frame or pointer hooks any more, and others do not find them.
    /// Templates last for the whole run: to destroy one is an error line.
    static void Destroy(SceneObject& object);
    static void Destroy(Component& component);

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    const std::string& Tag() const { return _tag; }
    void SetTag(std::string tag) { _tag = std::move(tag); }
    int Layer() const { return _layer; }
    void SetLayer(int layer) { _layer = layer; }
    /// "Kitchen/Stove/Lamp"
    std::string Path() const;

    /// The object's own switch.
    bool IsActive() const { return _isActive; }
    /// Runs the hooks of everything that is switched by it before it returns.
    void SetActive(bool isActive);
    /// On, with everything above it.
    bool IsActiveInScene() const { return _isActiveInScene; }
    bool IsTemplate() const { return _isTemplate; }
    bool IsMarkedForDestruction() const { return _isMarked; }

    // ---- family

    Ref<SceneObject> Parent() const { return _parent; }
    /// A copy of the list, so that a walk may move, add and reorder children.
    std::vector<SceneObject*> Children() const { return _children; }
    /// The list itself, for walks in every frame that leave the family as it is.
    const std::vector<SceneObject*>& ChildList() const { return _children; }
    int ChildCount() const { return static_cast<int>(_children.size()); }
    SceneObject& Child(int index) const { return *_children.at(static_cast<std::size_t>(index)); }
    enum class Keep { WORLD_TRANSFORM, LOCAL_TRANSFORM };
    /// Becomes the last child, unless it is one already; without a parent, a root of the scene. Below a destroyed
    /// parent it is destroyed, too.
    void SetParent(SceneObject* parent, Keep keep = Keep::WORLD_TRANSFORM);
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    bool IsBelow(const SceneObject& other) const;
    /// A child by name, or one further down by path ("Frame/Title"); inactive ones included.
    Ref<SceneObject> Find(std::string_view path) const;

    // ---- components

    template <class T>
    T& Add() {
        static_assert(std::is_base_of_v<Component, T>);
        auto component = std::make_unique<T>();
        T& added = *component;
        Adopt(std::move(component), Component::TraitsOf<T>());
        return added;
    }
    /// By the registered class; for files and tools.
    Ref<Component> Add(const ClassInfo& info);
    /// The first component that is a T: a class or an interface.
    template <class T>
    Ref<T> Get() const {
        for (const auto& component : _components) {
            if (T* found = As<T>(*component)) return found;
        }
        return {};
    }
    template <class T>
    T& GetOrAdd() {
        if (const Ref<T> found = Get<T>()) return *found;
        return Add<T>();
    }
    template <class T>
    std::vector<Ref<T>> GetAll() const {
        std::vector<Ref<T>> all;
        for (const auto& component : _components) {
            if (T* found = As<T>(*component)) all.push_back(found);
        }
        return all;
    }
    const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

    enum class Which { ACTIVE, ALL };
    /// On this object or below it, parents first.
    template <class T>
    Ref<T> GetBelow(Which which = Which::ACTIVE) const {
        if (which == Which::ACTIVE && !_isActive) return {};
        if (const Ref<T> own = Get<T>()) return own;
        for (const SceneObject* child : _children) {
            if (!Has(*child)) continue;
            if (const Ref<T> found = child->GetBelow<T>(which)) return found;
        }
        return {};
    }
    template <class T>
    std::vector<Ref<T>> GetAllBelow(Which which = Which::ACTIVE) const {
        std::vector<Ref<T>> all;
        Visit([&](const SceneObject& object) {
            if (!Has(object) || (which == Which::ACTIVE && !object._isActive)) return false;
            for (const auto& component : object._components) {
                if (T* found = object.As<T>(*component)) all.push_back(found);
            }
            return true;
        });
        return all;
    }
    /// On this object or the nearest one above it.
    template <class T>
    Ref<T> GetAbove() const {
        for (const SceneObject* object = this; object; object = object->_parent) {
            if (const Ref<T> found = object->Get<T>()) return found;
        }
        return {};
    }
    /// Walks this object and all below it, parents first; the function answers whether to go deeper, and leaves the
    /// family as it is.
    template <class F>
    void Visit(F&& function) const {
        Walk(*this, function);
    }
    template <class F>
    void Visit(F&& function) {
        Walk(*this, function);
    }

    // ---- place

    Vec3 LocalPosition() const { return _localPosition; }
    void SetLocalPosition(Vec3 position);
    Quat LocalRotation() const { return _localRotation; }
    void SetLocalRotation(Quat rotation);
    Vec3 LocalScale() const { return _localScale; }
    void SetLocalScale(Vec3 scale);
    Vec3 LocalEuler() const { return ToEuler(_localRotation); }
    void SetLocalEuler(Vec3 degrees) { SetLocalRotation(FromEuler(degrees)); }

    Vec3 Position() const { return Vec3(WorldMatrix()[3]); }
    void SetPosition(Vec3 position);
    Quat Rotation() const;
    void SetRotation(Quat rotation);
    Vec3 Euler() const { return ToEuler(Rotation()); }
    void SetEuler(Vec3 degrees) { SetRotation(FromEuler(degrees)); }
    Vec3 Scale() const;

    Vec3 Forward() const { return Rotation() * FORWARD; }
    Vec3 Right() const { return Rotation() * RIGHT; }
    Vec3 Up() const { return Rotation() * UP; }
    /// Looks along a direction. A zero one changes nothing, nor does it for the other two.
    void SetForward(Vec3 direction);
    /// The shortest turn that brings that side there.
    void SetRight(Vec3 direction);
    void SetUp(Vec3 direction);

    /// A point of the object's own space in the world, with its scale, and back.
    Vec3 ToWorld(Vec3 local) const { return Vec3(WorldMatrix() * Vec4(local, 1)); }
    Vec3 ToLocal(Vec3 world) const;
    const Mat4& WorldMatrix() const;
    /// Changes when the object's place in the world may have changed, for those who read the place each time.
    std::uint32_t PlaceVersion() const { return _placeVersion; }
    /// Counts every time that the position was set, also to what it was.
    std::uint32_t PositionWrites() const { return _positionWrites; }

    /// For whoever reads files: an object outside every scene, from which copies are made.
    static std::unique_ptr<SceneObject> MakeTemplate(std::string name, SceneObject* parent = nullptr);
    /// A copy that stays out of every scene, too. It is owned by the parent when there is one.
    static SceneObject* CopyTemplate(const SceneObject& original, SceneObject* parent,
                                     std::unique_ptr<SceneObject>& root);

    ~SceneObject() override;

private:
    friend class ObjectRegistry;
    friend class Component;

    explicit SceneObject(std::string name) : _name(std::move(name)) {}
    /// What was destroyed is passed over, except by those that go together with it.
    bool Has(const Component& own) const { return !own._isMarked || _isMarked; }
    bool Has(const SceneObject& below) const { return !below._isMarked || _isMarked; }
    template <class T>
    T* As(Component& own) const {
        return Has(own) ? dynamic_cast<T*>(&own) : nullptr;
    }
    template <class Self, class F>
    static void Walk(Self& self, F& function) {
        if (!function(self)) return;
        for (std::size_t i = 0; i < self._children.size(); ++i) Walk<Self>(*self._children[i], function);
    }

    Component& Adopt(std::unique_ptr<Component> component, const Component::Traits& traits);
    /// Puts a tree into the present scene. Nothing in it is active as yet.
    static SceneObject& Join(std::unique_ptr<SceneObject> object, SceneObject* parent);
    static std::unique_ptr<SceneObject> CopyTree(const SceneObject& original, CopyMap& copies);
    /// The whole tree with its fields, outside the scene.
    static std::unique_ptr<SceneObject> CopyApart(const SceneObject& original);
    void Attach(SceneObject* parent);
    void Detach();
    void SetTemplate(bool isTemplate);
    void RefreshActive();
    void MarkMoved();

    std::string _name;
    std::string _tag;
    int _layer = 0;
    bool _isActive = true;
    bool _isActiveInScene = false;
    bool _isTemplate = false;
    bool _isMarked = false;

    SceneObject* _parent = nullptr;
    std::vector<SceneObject*> _children;  // owned
    std::vector<std::unique_ptr<Component>> _components;
    int _scene = 0;  // of a root: the number of the scene that it goes with

    Vec3 _localPosition{0};
    Quat _localRotation = NO_TURN;
    Vec3 _localScale{1};
    mutable Mat4 _world{1};
    mutable bool _isWorldFresh = false;
    std::uint32_t _placeVersion = 1;
    std::uint32_t _positionWrites = 0;
};

template <class T>
Ref<T> Component::Get() const {
    return _object->Get<T>();
}
