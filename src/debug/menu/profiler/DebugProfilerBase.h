#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "debug/menu/profiler/DebugProfiler.h"
#include "platform/object/Component.h"
#include "platform/object/SceneObject.h"

namespace TovixEngine {

/// Shows a profiler over the game, anew in every frame. While its object is switched off, all calls do nothing.
class DebugProfilerBase : public Component {
public:
    bool _pIsEnabled() const { return Object().IsActive(); }
    void _pIsEnabled(bool isEnabled) { Object().SetActive(isEnabled); }
    bool _pIsShowAccumulated() const { return _profiler && _profiler->IsShowAccumulated(); }
    void _pIsShowAccumulated(bool isShowAccumulated);

    void BeginSection(std::string_view label, std::string_view firstSplitLabel = {});
    void SplitSection(std::string_view splitLabel);
    void EndSection(bool isDumpToConsole = false);
    void SetInt(std::string_view data, int value);
    void Increment(std::string_view data);
    std::string Dump() { return _profiler ? _profiler->Dump() : std::string(); }

    void OnCreate() override;
    void OnStart() override;
    void OnGui() override;

protected:
    /// Makes one, switched off, when there is none.
    template <class T>
    static void EnsureInstance(Ref<T>& instance) {
        if (instance) return;
        instance = SceneObject::Make(FullTypeName<T>()).template Add<T>();
        instance->_pIsEnabled(false);
    }

private:
    bool IsMeasuring() const { return _pIsEnabled() && _profiler; }

    int _maxSections = 128;
    /// Shares of the screen.
    Rect _outputRectNorm{0, 0, 1, 1};
    std::optional<DebugProfiler> _profiler;
    Rect _outputRectScreen;

    FIELDS(Component, _maxSections, _outputRectNorm)
};

}  // namespace TovixEngine
