#pragma once

/// What a screen tells while it leaves in a transition. Only the second pair keeps the next screen waiting.
class IScreenTransitionManager {
public:
    virtual ~IScreenTransitionManager() = default;
    virtual void BeginExitScreenJob() = 0;
    virtual void EndExitScreenJob() = 0;
    virtual void BeginBlockNextScreenJob() = 0;
    virtual void EndBlockNextScreenJob() = 0;
};
