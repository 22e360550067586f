#include "debug/menu/pages/TovixDebugMenu_SystemObject.h"

#include <fmt/format.h>

#include <utility>

TovixDebugMenu_SystemObject::TovixDebugMenu_SystemObject(std::string title) : TovixDebugMenu(std::move(title)) {
    AddInfoTextFunction([this] { return _levels.empty() ? "null" : _levels.back().target.Text(); }, true);
}

std::optional<InspectedValue> TovixDebugMenu_SystemObject::_pCurrentTarget() const {
    if (_levels.empty() || !_levels.back().target.IsThere()) return {};
    return _levels.back().target;
}

void TovixDebugMenu_SystemObject::Reset() {
    _levels.clear();
    Refresh();
}

void TovixDebugMenu_SystemObject::SetTarget(std::string path, std::string type, InspectedValue target) {
    if (path == _pCurrentPath()) return;
    _levels.push_back({std::move(path), std::move(type), std::move(target)});
    Refresh();
}

void TovixDebugMenu_SystemObject::SetTargetPrevious() {
    if (_levels.empty()) return;
    _levels.pop_back();
    Refresh();
}

void TovixDebugMenu_SystemObject::Refresh() {
    _debugMenuName = _pCurrentPath();
    if (!_pCurrentType().empty()) _debugMenuName += " (" + _pCurrentType() + ")";
    RefreshButtons();
    RecalculateSizes();
}

void TovixDebugMenu_SystemObject::RefreshButtons() {
    for (const ButtonPtr& button : std::exchange(_myButtons, {})) RemoveButton(button);
    if (_levels.size() > 1) _myButtons.push_back(AddButton("<--", [this] { SetTargetPrevious(); }));
    const auto target = _pCurrentTarget();
    if (!target) return;
    int index = 0;
    for (const InspectedValue::Part& part : target->Parts()) AddPartButton(part, index++);
    if (const auto hasOwnButtons = target->AsObject().As<ITarget>()) {
        const auto addButton = [this](const ButtonPtr& button) {
            AddButton(button);
            _myButtons.push_back(button);
        };
        hasOwnButtons->OnRefreshButtons(addButton, *this);
    }
}

void TovixDebugMenu_SystemObject::AddPartButton(const InspectedValue::Part& part, int index) {
    const bool isElement = part.name.empty();
    const std::string label = isElement ? fmt::format("Element {}", index) : part.name;
    const std::string path = _pCurrentPath() + (isElement ? fmt::format("[{}]", index) : "." + part.name);
    _myButtons.push_back(AddButton(label, [this, path, part] { SetTarget(path, part.type, part.value); }));
}
