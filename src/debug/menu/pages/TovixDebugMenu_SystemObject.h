#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "debug/menu/TovixDebugMenu.h"
#include "debug/menu/pages/InspectedValue.h"

/// Looks into an object, field by field. It sees what the class lists in FIELDS.
class TovixDebugMenu_SystemObject final : public TovixDebugMenu {
public:
    /// An object that has buttons of its own for this page.
    class ITarget {
    public:
        virtual ~ITarget() = default;
        virtual void OnRefreshButtons(const std::function<void(const ButtonPtr&)>& addButton,
                                      TovixDebugMenu& parentMenuForButtonConstructor) = 0;
    };

    explicit TovixDebugMenu_SystemObject(std::string title);

    void Reset();
    /// Goes one level deeper. Nothing happens when the path is the present one.
    void SetTarget(std::string path, std::string type, InspectedValue target);
    void SetTargetPrevious();

    std::string _pCurrentPath() const { return _levels.empty() ? std::string() : _levels.back().path; }
    std::string _pCurrentType() const { return _levels.empty() ? std::string() : _levels.back().type; }
    /// None once it has gone.
    std::optional<InspectedValue> _pCurrentTarget() const;

private:
    struct Level {
        std::string path, type;
        InspectedValue target;
    };

    void Refresh();
    void RefreshButtons();
    void AddPartButton(const InspectedValue::Part& part, int index);

    std::vector<Level> _levels;
    std::vector<ButtonPtr> _myButtons;
};
