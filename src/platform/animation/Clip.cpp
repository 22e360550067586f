/*
 * Works out how long a clip lasts when its file gives no length, and finds and calls the component
 * handler that an event names.
 */
#include "platform/animation/Clip.h"

#include <algorithm>

#include "platform/base/Log.h"
#include "platform/object/Registration.h"

REGISTER(Clip)

void Clip::OnLoaded() {
    if (length > 0) return;
    for (const auto& [name, curve] : keys) {
        if (!curve.keys.empty()) length = std::max(length, curve.keys.back().time);
    }
    for (const Event& event : events) length = std::max(length, event.at);
}

void Clip::Call(const Event& event, const SceneObject& object) {
    std::string_view name = event.call;
    Ref<const SceneObject> target = object;
    if (const auto colon = name.find(':'); colon != std::string_view::npos) {
        target = object.Find(name.substr(0, colon));
        name.remove_prefix(colon + 1);
    }
    const auto dot = name.find('.');
    const ClassInfo* wanted = dot == std::string_view::npos ? nullptr : ClassInfo::Find(name.substr(0, dot));
    if (dot != std::string_view::npos) name.remove_prefix(dot + 1);
    // A class that is named but not known leads straight to the error line, rather than letting
    // any component with such a handler answer.
    if (target && (wanted || dot == std::string_view::npos)) {
        for (const Ref<Component>& component : target->GetAll<Component>()) {
            const ClassInfo* info = ClassInfo::Of(*component);
            if (!info || (wanted && !info->IsA(*wanted))) continue;
            const HandlerInfo* handler = info->Handler(name);
            // The search goes on to the next component, so the first one that has the handler gets
            // the call, and only that one.
            if (!handler) continue;
            Guarded(*component, [&] { handler->call(*component, {}); });
            return;
        }
    }
    Log::Error("A clip calls " + event.call + ", which is not there", object.Path());
}
