#include "debug/menu/pages/TovixDebugMenu_SceneHierarchy.h"

#include <algorithm>
#include <utility>

#include "core/helpers/SceneObjectExtensions.h"
#include "debug/menu/TovixDebugMenuManager.h"
#include "debug/menu/pages/TovixDebugMenu_SystemObject.h"
#include "platform/io/Text.h"
#include "platform/object/ObjectRegistry.h"

namespace {
bool IsEarlierByName(const Ref<SceneObject>& a, const Ref<SceneObject>& b) {
    return Text::LowerCase(a->Name()) < Text::LowerCase(b->Name());
}

std::string ClassNameOf(const Component& component) { return ShortTypeName(typeid(component)); }
}  // namespace

TovixDebugMenu_SceneHierarchy::TovixDebugMenu_SceneHierarchy(std::string title)
    : TovixDebugMenu(title),
      _menuName(std::move(title)),
      _componentMenu(std::make_shared<TovixDebugMenu_SystemObject>("COMPONENT")) {}

void TovixDebugMenu_SceneHierarchy::OnPreShow() {
    TovixDebugMenu::OnPreShow();
    _rootObjects = ObjectRegistry::Current().Roots();
    std::ranges::stable_sort(_rootObjects, IsEarlierByName);
    Rebuild();
}

void TovixDebugMenu_SceneHierarchy::SetCurrentObject(Ref<SceneObject> object) {
    if (object == _currObj) return;
    _currObj = object;
    Rebuild();
    RecalculateSizes();
}

void TovixDebugMenu_SceneHierarchy::Rebuild() {
    _debugMenuName = _currObj ? _menuName + ": " + Extensions::GetFullName(*_currObj) : _menuName;
    for (const ButtonPtr& button : std::exchange(_myButtons, {})) RemoveButton(button);
    if (_currObj) return AddButtonsOfCurrentObject();
    for (const Ref<SceneObject>& root : _rootObjects) {
        if (root) AddObjectButton(root->Name(), root);
    }
}

void TovixDebugMenu_SceneHierarchy::AddButtonsOfCurrentObject() {
    const Ref<SceneObject> object = _currObj;
    const auto state = [object] { return object && object->IsActive() ? BUTTON_LABEL_ON : BUTTON_LABEL_OFF; };
    const auto flip = [object] {
        if (object) object->SetActive(!object->IsActive());
    };
    _myButtons.push_back(AddButton(state, flip));
    AddObjectButton(PARENT_BUTTON_LABEL, object->Parent());
    for (int i = 0; i < object->ChildCount(); ++i) AddObjectButton(object->Child(i).Name(), object->Child(i));
    for (const Ref<Component>& component : object->GetAll<Component>())
        _myButtons.push_back(
            AddButton("# " + ClassNameOf(*component), [this, component] { OpenComponent(component); }));
}

void TovixDebugMenu_SceneHierarchy::AddObjectButton(const std::string& label, Ref<SceneObject> object) {
    _myButtons.push_back(AddButton(label, [this, object] { SetCurrentObject(object); }));
}

void TovixDebugMenu_SceneHierarchy::OpenComponent(Ref<Component> component) {
    if (!component) return;
    const std::string type = ClassNameOf(*component);
    _componentMenu->Reset();
    _componentMenu->SetTarget(Extensions::GetFullName(component->Object()) + "/" + type, type,
                              InspectedValue(component));
    TovixDebugMenuManager::_pInstance()->NavigateTo(_componentMenu);
}
