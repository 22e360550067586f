#pragma once

#include "debug/menu/profiler/DebugProfilerBase.h"
#include "platform/base/PerRun.h"

namespace TovixEngine {

/// The game's one profiler. The debug menu switches it on.
class MainProfiler final : public DebugProfilerBase {
public:
    /// Made, switched off, when first asked for; it outlives the scenes.
    static Ref<MainProfiler> _pInstance();

private:
    static inline PerRun<Ref<MainProfiler>> _instance;

    FIELDS(DebugProfilerBase)
};

}  // namespace TovixEngine
