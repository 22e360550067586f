#pragma once

#include <memory>
#include <string>
#include <vector>

#include "debug/menu/TovixDebugMenu.h"
#include "platform/object/Ref.h"

class Component;
class SceneObject;
class TovixDebugMenu_SystemObject;

/// Walks through the objects of the loaded scenes, switches them on and off and opens their components.
class TovixDebugMenu_SceneHierarchy final : public TovixDebugMenu {
public:
    explicit TovixDebugMenu_SceneHierarchy(std::string title);

    /// None while the page lists the roots.
    Ref<SceneObject> _pCurrObj() const { return _currObj; }

protected:
    void OnPreShow() override;

private:
    static constexpr const char* PARENT_BUTTON_LABEL = "^";
    static constexpr const char* BUTTON_LABEL_ON = "[ON]";
    static constexpr const char* BUTTON_LABEL_OFF = "[OFF]";

    void SetCurrentObject(Ref<SceneObject> object);
    void Rebuild();
    void AddButtonsOfCurrentObject();
    void AddObjectButton(const std::string& label, Ref<SceneObject> object);
    void OpenComponent(Ref<Component> component);

    std::vector<Ref<SceneObject>> _rootObjects;
    std::string _menuName;
    Ref<SceneObject> _currObj;
    std::vector<ButtonPtr> _myButtons;
    std::shared_ptr<TovixDebugMenu_SystemObject> _componentMenu;
};
