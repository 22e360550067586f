#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "platform/object/ClassRegistry.h"
#include "platform/object/TypeName.h"

/// Makes plain objects by the name of their class, for data that says which class is wanted. Components and assets
/// have ClassInfo for that; these here may take arguments.
///
///     using BrainFactory = Factory<Brain, Actor&>;          the base, then what all its constructors take
///     REGISTER_IN(BrainFactory, GuardBrain)                 in the .cpp of each class
///     std::unique_ptr<Brain> brain = BrainFactory::Make("GuardBrain", actor);
template <class Base, class... Arguments>
class Factory {
public:
    /// By short or full name. Null when there is no such class, or when several share the short name.
    static std::unique_ptr<Base> Make(std::string_view className, Arguments... arguments) {
        if (Makers().count(className) != 1) return nullptr;
        return Makers().find(className)->second(std::forward<Arguments>(arguments)...);
    }

    template <class T>
    struct Registration {
        Registration() {
            const Maker maker = [](Arguments... arguments) -> std::unique_ptr<Base> {
                return std::make_unique<T>(std::forward<Arguments>(arguments)...);
            };
            Makers().emplace(ShortTypeName<T>(), maker);
            if (FullTypeName<T>() != ShortTypeName<T>()) Makers().emplace(FullTypeName<T>(), maker);
        }
    };

private:
    using Maker = std::unique_ptr<Base> (*)(Arguments...);

    static auto& Makers() {
        static std::multimap<std::string, Maker, std::less<>> makers;
        return makers;
    }
};

#define REGISTER_IN(FACTORY, CLASS) static const FACTORY::Registration<CLASS> REGISTER_JOIN(registration_, __COUNTER__);
