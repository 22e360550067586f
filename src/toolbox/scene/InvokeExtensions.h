#pragma once

#include <functional>

#include "platform/frame/Routine.h"
#include "platform/object/Component.h"

namespace detail {
/// One function for each method, so that its address names the method.
using InvokedMethod = void (*)(Component&);

template <class Class, class Result>
Class& DeclarerOf(Result (Class::*)(), Component& mb) {
    return static_cast<Class&>(mb);
}
template <auto METHOD>
void CallInvoked(Component& mb) {
    (DeclarerOf(METHOD, mb).*METHOD)();
}

/// With a rate of 0 or less, once.
void Invoke(Component& mb, InvokedMethod method, float time, float repeatRate);
void CancelInvoke(Component& mb, InvokedMethod method);
}  // namespace detail

/// Calls that come later, unless the component has been destroyed by then.
namespace Extensions {

// A method of the component, in game time, also while the component is switched off: Invoke<&Door::Close>(door, 2).

template <auto METHOD, class T>
requires std::is_invocable_v<decltype(METHOD), T&>
void InvokeRepeating(T& mb, float time, float repeatRate) {
    detail::Invoke(mb, &detail::CallInvoked<METHOD>, time, repeatRate);
}
template <auto METHOD, class T>
void InvokeRepeating(T& mb, float interval) {
    InvokeRepeating<METHOD>(mb, interval, interval);
}
template <auto METHOD, class T>
void Invoke(T& mb, float time) {
    InvokeRepeating<METHOD>(mb, time, 0);
}
/// All waiting calls of that method on that component.
template <auto METHOD>
void CancelInvoke(Component& mb) {
    detail::CancelInvoke(mb, &detail::CallInvoked<METHOD>);
}

// Any function, by a routine on the component: it ends when the object is switched off, and cannot be cancelled by
// name. With nothing to wait for, the function is called at once.

using DInvokedFunction = std::function<void()>;

void Invoke_TimeScaleIndependent(Component& mb, DInvokedFunction method, float time);
Routine _Invoke_TimeScaleIndependent(DInvokedFunction method, float time);
void Invoke_AfterFrames(Component& mb, DInvokedFunction method, int frames);
Routine _Invoke_AfterFrames(DInvokedFunction method, int frames);

}  // namespace Extensions
