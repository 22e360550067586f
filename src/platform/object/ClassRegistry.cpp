/*
 * Keeps the ClassInfo records in one registry for the whole process and finds them by C++ type or
 * by name. Add files a record during registration; List fills its field and handler lists on first
 * use, reaching the base's record through the type index. Classes can therefore be registered in
 * any order, as long as a base is there before a derived class is first listed.
 */
#include "platform/object/ClassRegistry.h"

#include <algorithm>
#include <map>
#include <typeinfo>
#include <unordered_map>

#include "platform/base/Log.h"
#include "platform/object/Component.h"
#include "platform/object/Referable.h"
#include "platform/object/SceneEvent.h"

namespace {
// The vector owns the records. The maps hold plain pointers, which stay valid when the vector
// grows, as each record has its own allocation.
struct Registry {
    std::vector<std::unique_ptr<ClassInfo>> all;
    std::unordered_map<std::type_index, const ClassInfo*> byType;
    std::map<std::string, std::vector<const ClassInfo*>, std::less<>> byName;
};
// Built at the first call, so registrations that run before main find it ready, whichever source
// file comes first.
Registry& Classes() {
    static Registry registry;
    return registry;
}
}  // namespace

void ClassInfo::Add(std::unique_ptr<ClassInfo> info) {
    Registry& classes = Classes();
    classes.byType[info->type] = info.get();
    classes.byName[info->shortName].push_back(info.get());
    // With equal names, a second entry would make Find take the class for an ambiguous one.
    if (info->fullName != info->shortName) classes.byName[info->fullName].push_back(info.get());
    // Must come last: the move leaves info null, and the lines above read through it.
    classes.all.push_back(std::move(info));
}

const ClassInfo* ClassInfo::Find(std::string_view name) {
    const auto found = Classes().byName.find(name);
    return found == Classes().byName.end() || found->second.size() != 1 ? nullptr : found->second.front();
}

const ClassInfo* ClassInfo::Find(std::type_index type) {
    const auto found = Classes().byType.find(type);
    return found == Classes().byType.end() ? nullptr : found->second;
}

// Looks up the dynamic type. An unregistered derived class gives null, not its base's record.
const ClassInfo* ClassInfo::Of(const Referable& object) { return Find(typeid(object)); }

std::vector<const ClassInfo*> ClassInfo::All() {
    std::vector<const ClassInfo*> all;
    for (const auto& info : Classes().all) all.push_back(info.get());
    return all;
}

const ClassInfo* ClassInfo::Base() const { return _base == typeid(void) ? nullptr : Find(_base); }

bool ClassInfo::IsA(const ClassInfo& other) const {
    for (const ClassInfo* info = this; info; info = info->Base()) {
        if (info == &other) return true;
    }
    return false;
}

void ClassInfo::List() const {
    if (_isListed) return;
    _isListed = true;
    _listFields(_ownFields);
    _listHandlers(_handlers);
    if (const ClassInfo* base = Base()) {
        _fields = base->Fields();
    } else if (_base != typeid(void)) {
        Log::Error("A class's base is not registered, so its fields are missing", fullName);
    }
    // These pointers go into _ownFields, which must not grow after this. With two base fields and
    // three own ones the list has five, the base's first.
    for (const FieldInfo& field : _ownFields) _fields.push_back(&field);
}

const std::vector<FieldInfo>& ClassInfo::OwnFields() const {
    List();
    return _ownFields;
}

const std::vector<const FieldInfo*>& ClassInfo::Fields() const {
    List();
    return _fields;
}

const FieldInfo* ClassInfo::Field(std::string_view name) const {
    const auto found = std::ranges::find(Fields(), name, [](const FieldInfo* field) { return field->name; });
    return found == Fields().end() ? nullptr : *found;
}

const HandlerInfo* ClassInfo::Handler(std::string_view name) const {
    // Goes from the derived class up, so its handler hides one of the same name in a base. Field
    // searches the bases' fields first.
    for (const ClassInfo* info = this; info; info = info->Base()) {
        info->List();
        const auto found = std::ranges::find(info->_handlers, name, &HandlerInfo::name);
        if (found != info->_handlers.end()) return &*found;
    }
    return nullptr;
}

void BoundHandler::Call(const HandlerArgument& value) const {
    if (!target || !handler) return;
    // Index 0 is the empty alternative: with no fixed value bound, the caller's value is passed
    // on.
    Guarded(*target, [&] { handler->call(*target, argument.index() == 0 ? value : argument); });
}
