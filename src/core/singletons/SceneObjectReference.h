#pragma once

#include <map>
#include <string>
#include <string_view>
#include <typeinfo>

#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/SceneObject.h"

/// Makes its object findable by a name, from any scene.
class SceneObjectReference final : public Component {
public:
    static Ref<SceneObject> FindSceneObject(std::string_view name);
    /// The component that the reference stands for, if it is a T; otherwise the first T on its object.
    template <class T>
    static Ref<T> FindComponent(std::string_view name) {
        const Ref<SceneObjectReference> reference = Find(name);
        if (!reference) return {};
        const bool isMeant = reference->_component && DoesReferenceMatchType<T>(*reference);
        return isMeant ? reference->_component.template As<T>() : reference->Get<T>();
    }

    /// A reference stands for its component, and without one for its object.
    template <class T>
    static bool DoesReferenceMatchType(const SceneObjectReference& reference) {
        return dynamic_cast<const T*>(&reference.Meant()) != nullptr;
    }
    /// Base classes do not count.
    template <class T>
    static bool DoesReferenceExactlyMatchType(const SceneObjectReference& reference) {
        return typeid(reference.Meant()) == typeid(T);
    }

    void OnCreate() override;
    void OnDestroy() override;

private:
    static constexpr std::string_view LOG_TAG = "[SceneObjectReference] ";

    static void RegisterReference(SceneObjectReference& reference);
    static void UnregisterReference(SceneObjectReference& reference);
    static Ref<SceneObjectReference> Find(std::string_view name);

    const Referable& Meant() const;
    const std::string& _pName() const { return _nameOverride.empty() ? Name() : _nameOverride; }

    static inline PerRun<std::map<std::string, Ref<SceneObjectReference>, std::less<>>> _sReferencesDict;

    std::string _nameOverride;
    /// On the same object. A file names the object ("."), and means its first component.
    Ref<Component> _component;

    FIELDS(Component, _nameOverride, _component)
};
