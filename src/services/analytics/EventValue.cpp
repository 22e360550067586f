/*
 * Turns the value held into JSON through std::visit, which picks the overload for its kind.
 */
#include "services/analytics/EventValue.h"

namespace TovixEngine::Analytics {

Json EventValue::ToJson() const {
    struct Converter {
        Json operator()(std::monostate) const { return Json::None(); }
        Json operator()(const std::string& text) const { return text; }
        Json operator()(int number) const { return number; }
        Json operator()(double number) const { return number; }
        Json operator()(bool flag) const { return flag; }
        // A span of a minute and a half becomes 90.
        Json operator()(TimeSpan span) const { return span.TotalSeconds(); }
        // The enumeration's own name counts only in comparisons and is left out here.
        Json operator()(const EnumMember& member) const { return member.name; }
    };
    return std::visit(Converter(), _value);
}

}  // namespace TovixEngine::Analytics
