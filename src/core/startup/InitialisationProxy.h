#pragma once

#include <string_view>

#include "core/startup/InitialisationObject.h"

/// The start-up job of a component that has another base: it implements ITarget, and a proxy names it.
class InitialisationProxy final : public InitialisationObject {
public:
    class ITarget {
    public:
        virtual ~ITarget() = default;
        virtual InitialisationState _pInitialisationState() const = 0;
        /// Set by the proxy as well: leave the state alone in OnCreate.
        virtual void _pInitialisationState(InitialisationState state) = 0;
        /// Sets the state to INITIALISING or FINISHED; called again in the next frame when it does not.
        virtual void OnStartInitialising() = 0;
        /// Right after the start, then once a frame until it answers FINISHED.
        virtual InitialisationState OnUpdateInitialising() = 0;
    };

    void OnCreate() override;
    void OnDestroy() override;

protected:
    void startInitialising() override;
    InitialisationState updateInitialisation() override;

private:
    static constexpr std::string_view LOG_TAG = "[InitialisationProxy] ";

    /// A file names the target's object; "." is the proxy's own.
    Ref<Component> _targetScript;
    Ref<ITarget> _target;

    FIELDS(InitialisationObject, _targetScript)
};
