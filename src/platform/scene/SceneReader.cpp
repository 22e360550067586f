/*
 * Builds object trees and data assets from JSON in two passes. The first makes objects and fills
 * fields, while references and handlers, whose targets may not exist yet, are just queued through
 * Want; the second, Resolve, looks them up by name. Open or ReadTemplate fills the stack _pending,
 * ReadNext takes one object from it and pushes its children, and Finish empties it, resolves and
 * hands over the roots. An asset goes through ReadAsset and then FinishAsset on the same reader.
 * _object and _about follow what is being read, both for messages and as the starting point of
 * queued lookups.
 */
#include "platform/scene/SceneReader.h"

#include <algorithm>
#include <cctype>

#include "platform/base/Log.h"
#include "platform/io/Files.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Resources.h"

namespace {
// Counts the object itself too: one with two childless children gives 3.
int SizeOfTree(const SceneObject& object) {
    int size = 1;
    for (const SceneObject* child : object.ChildList()) size += SizeOfTree(*child);
    return size;
}
}  // namespace

SceneReader::SceneReader(std::filesystem::path file) : _file(std::move(file)) {}

void SceneReader::Problem(std::string_view text) {
    Log::Error(text, _file.filename().string() + (_about.empty() ? "" : ": " + _about));
}

// The root must be an object, since the callers go on to look up keys in _json.
bool SceneReader::Parse() {
    const auto text = Files::Read(_file);
    if (!text) {
        Problem("The file cannot be read");
        return false;
    }
    try {
        _json = Json::Parse(*text, JsonComments::ALLOWED);
    } catch (const JsonError& problem) {
        Problem(problem.what());
        return false;
    }
    if (!_json.IsObject()) Problem("The file must hold an object");
    return _json.IsObject();
}

bool SceneReader::Open() {
    _isScene = true;
    if (!Parse()) return false;
    const Json objects = _json["objects"];
    if (!objects.IsArray()) Problem("A scene needs a list \"objects\"");
    // Pushed back to front because ReadNext takes from the back: of [A, B, C], A is read first.
    for (int i = objects.Size(); i-- > 0;) _pending.push_back({objects[i], nullptr});
    _total = objects.Size();
    return objects.IsArray();
}

// An empty scene counts as complete, which also avoids a division by zero. The value can fall,
// because children join _total when their parent is read: 1 of 2 roots gives 0.5, and a second
// root with 8 children then makes it 2 of 10, or 0.2.
float SceneReader::Progress() const { return _total == 0 ? 1 : static_cast<float>(_done) / static_cast<float>(_total); }

bool SceneReader::ReadNext() {
    if (_pending.empty()) return false;
    // Taken out of the vector before it is read: ReadObject pushes children to _pending, which may
    // reallocate and would leave a reference into it dangling.
    const Pending next = std::move(_pending.back());
    _pending.pop_back();
    ReadObject(next);
    // Entries that failed count as well, or Progress would not reach 1.
    ++_done;
    return true;
}

void SceneReader::ReadObject(const Pending& pending) {
    const Json& json = pending.json;
    _about = pending.parent ? pending.parent->Path() : "";
    if (!json.IsObject()) {
        Problem("An object is wanted, not " + json.ToJson());
        return;
    }
    // Without a name the template's name serves, and without a template "Object".
    const std::string name = json["name"].AsText(json["template"].AsText("Object"));
    _about += (_about.empty() ? "" : "/") + name;

    // Owns the new object when it has no parent; under a parent this stays empty and the parent's
    // child list holds it.
    std::unique_ptr<SceneObject> root;
    SceneObject* object = nullptr;
    if (const Json from = json["template"]) {
        const Ref<SceneObject> original = Resources::Template(from.AsText());
        if (original) {
            object = SceneObject::CopyTemplate(*original, pending.parent, root);
            // A copy that is given no name keeps the one it has from the template.
            if (json["name"]) object->SetName(name);
        } else {
            Problem("There is no template " + from.ToJson());
        }
    }
    // Reached for a missing template too, so that the object's own settings and children are still
    // read.
    if (!object) {
        root = SceneObject::MakeTemplate(name, pending.parent);
        object = root ? root.get() : pending.parent->ChildList().back();
    }
    if (root) _roots.push_back(std::move(root));
    // Counted before Apply: a template of five objects adds 5 here, while children listed in the
    // file are counted at their own turn.
    _objectsMade += SizeOfTree(*object);
    Apply(json, *object);
}

// Callers pass the present value as otherwise. It is read over in place, and an error becomes a
// message under the key instead of ending the whole object.
template <class T>
T SceneReader::Setting(const Json::Member& member, T otherwise) {
    try {
        ValueTypeOf<T>().Read(&otherwise, member.value, *this);
    } catch (const std::runtime_error& problem) {
        Problem(fmt::format("{}: {}", member.key, problem.what()));
    }
    return otherwise;
}

void SceneReader::Apply(const Json& json, SceneObject& object) {
    _object = &object;
    _about = object.Path();
    for (const Json::Member& member : json.Members()) {
        const std::string& key = member.key;
        const Json& value = member.value;
        // A capital first letter marks a component, anything else a setting of the object. The
        // cast is needed because isupper is undefined for negative char values.
        if (!key.empty() && std::isupper(static_cast<unsigned char>(key.front()))) {
            ApplyComponent(key, value, object);
        } else if (key == "active") {
            object.SetActive(Setting(member, object.IsActive()));
        } else if (key == "tag") {
            object.SetTag(Setting(member, object.Tag()));
        } else if (key == "layer") {
            object.SetLayer(Setting(member, object.Layer()));
        } else if (key == "children") {
            if (!value.IsArray()) {
                Problem("children: a list is wanted, not " + value.ToJson());
                continue;
            }
            // Children wait on the stack until this object is finished, and then come before its
            // next sibling. In reverse again, to keep the order of the file.
            for (int i = value.Size(); i-- > 0;) _pending.push_back({value[i], &object});
            _total += value.Size();
        } else if (key == "change") {
            // Reaches objects that exist already, such as those copied from a template; the ones
            // listed under "children" are still waiting in _pending.
            for (const Json::Member& change : value.Members()) {
                if (const Ref<SceneObject> child = object.Find(change.key)) {
                    Apply(change.value, *child);
                    // The inner call left both pointing at the child. Without this, references in
                    // the members that follow would be looked up from there.
                    _object = &object;
                    _about = object.Path();
                } else {
                    Problem("There is no child to change: " + change.key);
                }
            }
        } else if (key != "name" && key != "template" && key != "at" && key != "turn" && key != "scale") {
            Problem("An object has no setting " + key);
        }
    }
    ApplyPlace(json, object);
}

void SceneReader::ApplyPlace(const Json& json, SceneObject& object) {
    // A missing key leaves the present value alone. A single number is taken for "scale" alone: 2
    // becomes (2, 2, 2), while "turn": 90 is reported.
    const auto vector = [&](std::string_view key, auto set) {
        const Json value = json[key];
        if (!value) return;
        if (value.IsArray() && value.Size() == 3) {
            set(Vec3(value[0].AsFloat(), value[1].AsFloat(), value[2].AsFloat()));
        } else if (value.IsNumber() && key == "scale") {
            set(Vec3(value.AsFloat()));
        } else {
            Problem(fmt::format("{}: three numbers are wanted, not {}", key, value.ToJson()));
        }
    };
    vector("at", [&](Vec3 value) { object.SetLocalPosition(value); });
    vector("turn", [&](Vec3 value) { object.SetLocalEuler(value); });
    vector("scale", [&](Vec3 value) { object.SetLocalScale(value); });
}

/// "Doorbell", or "Doorbell#2" for the second one on the object. What the template has already is changed, else one is
/// added.
void SceneReader::ApplyComponent(std::string_view key, const Json& json, SceneObject& object) {
    const auto hash = key.find('#');
    const ClassInfo* info = ClassInfo::Find(key.substr(0, hash));
    if (!info || !info->make || !info->componentTraits) {
        Problem(fmt::format("There is no component class {}", key.substr(0, hash)));
        return;
    }
    int number = hash == std::string_view::npos ? 1 : std::atoi(std::string(key.substr(hash + 1)).c_str());
    Ref<Component> component;
    for (const auto& existing : object.Components()) {
        // Counts down on exact type matches, so a derived class does not count. For "Doorbell#2"
        // the first Doorbell takes number from 2 to 1 and the second to 0, which selects it.
        if (std::type_index(typeid(*existing)) == info->type && --number == 0) component = existing.get();
    }
    if (!component) component = object.Add(*info);
    // "Doorbell" and "Doorbell#1" lead to the same component; the later one is refused before its
    // fields are touched.
    if (!_read.insert(component.Get()).second) {
        Problem(fmt::format("{} is there already, and is given again", key));
        return;
    }
    if (!json.IsObject()) {
        // Null is accepted in silence: it asks for the component without setting a field.
        if (!json.IsNull()) Problem(fmt::format("{}: an object with its fields is wanted", key));
        return;
    }
    ReadFields(json, *info, *component);
}

void SceneReader::ReadFields(const Json& json, const ClassInfo& info, Referable& holder) {
    // Kept to build each field's message path from, as in "House/Door/Doorbell.sound", and put
    // back at the end for the caller.
    const std::string about = _about;
    for (const Json::Member& member : json.Members()) {
        _about = about + "/" + info.shortName + "." + member.key;
        auto* component = dynamic_cast<Component*>(&holder);
        if (component && member.key == "enabled") {
            component->SetEnabled(Setting(member, component->IsEnabled()));
            continue;
        }
        const FieldInfo* field = info.Field(member.key);
        if (!field) {
            // In an asset "class" is no field but what ReadAsset chose the type by; in a component
            // it is an error.
            if (component || member.key != "class") Problem("There is no such field");
            continue;
        }
        // Caught for each field, so that one bad value does not cost the others.
        try {
            field->type->Read(field->address(&holder), member.value, *this);
        } catch (const std::runtime_error& problem) {
            Problem(problem.what());
        }
    }
    _about = about;
}

// The object and path are stored now, since both have moved on by the time of Resolve. While an
// asset is read, _object is null.
void SceneReader::Want(WantedReference reference) { _references.push_back({std::move(reference), _object, _about}); }
void SceneReader::Want(std::string handler, BoundHandler& bound) {
    // Keeps the address of bound, which therefore has to stay where it is until Resolve.
    _handlers.push_back({std::move(handler), &bound, _object, _about});
}

/// Looks below the object itself, then below its parents, then at the roots: the nearest one wins.
Ref<SceneObject> SceneReader::Find(std::string_view path, SceneObject* from) const {
    if (path == ".") return from;
    SceneObject* top = from;
    for (SceneObject* object = from; object; object = object->Parent().Get()) {
        if (const Ref<SceneObject> found = object->Find(path)) return found;
        // The object's own name is tried after what is below it, so a child wins over a parent of
        // the same name.
        if (object->Name() == path) return object;
        top = object;
    }
    const auto slash = path.find('/');
    // Here the first step of the path is the root's own name: "House/Door" needs a root House and
    // looks for Door below it, "House" alone gives the root.
    const auto among = [&](SceneObject& root) -> Ref<SceneObject> {
        if (root.Name() != path.substr(0, slash)) return {};
        return slash == std::string_view::npos ? Ref<SceneObject>(root) : root.Find(path.substr(slash + 1));
    };
    // The object's own tree goes before the other roots, which matters when two roots share a
    // name.
    if (top) {
        if (const Ref<SceneObject> found = among(*top)) return found;
    }
    for (const auto& root : _roots) {
        if (const Ref<SceneObject> found = among(*root)) return found;
    }
    // A template outlives every scene, and must not depend on the one in which it is first asked for.
    if (!_isScene) return {};
    // Scenes that have been entered already come last, so names in the file being read win over
    // theirs.
    for (const Ref<SceneObject>& root : ObjectRegistry::Current().Roots()) {
        if (const Ref<SceneObject> found = among(*root)) return found;
    }
    return {};
}

bool SceneReader::Resolve(const PendingReference& reference) const {
    const WantedReference& wanted = reference.wanted;
    std::string_view text = wanted.text;
    if (wanted.kind == WantedReference::Kind::ASSET) {
        const Ref<DataAsset> asset = Resources::AnyAsset(text);
        return asset && wanted.set(wanted.ref, asset.Get());
    }
    Ref<SceneObject> object;
    // "@Lamp" names the template Lamp. A reference from an asset has no object to search from, so
    // there plain "Lamp" means the template too.
    if (text.starts_with('@') || !reference.object) {
        object = Resources::Template(text.substr(text.starts_with('@') ? 1 : 0));
    } else {
        object = Find(text, reference.object);
    }
    if (object && wanted.kind == WantedReference::Kind::OBJECT) return wanted.set(wanted.ref, object.Get());
    if (object) {
        // The component is not named in the file: set is tried on one after the other, and the
        // first it accepts is taken.
        for (const auto& component : object->Components()) {
            if (wanted.set(wanted.ref, component.get())) return true;
        }
    }
    // An interface can be fulfilled by an asset as well, so that is tried when no component fits.
    if (wanted.kind != WantedReference::Kind::INTERFACE) return false;
    const Ref<DataAsset> asset = Resources::AnyAsset(text);
    return asset && wanted.set(wanted.ref, asset.Get());
}

bool SceneReader::Resolve(const PendingHandler& handler) const {
    // Split at the last dot, so object names may contain dots: "Lamp.2.Toggle" is the method
    // Toggle on "Lamp.2".
    const auto dot = handler.text.rfind('.');
    const std::string_view text = handler.text;
    const std::string_view method = dot == std::string_view::npos ? text : text.substr(dot + 1);
    const auto bind = [&](const SceneObject& object) {
        for (const auto& component : object.Components()) {
            const ClassInfo* info = ClassInfo::Of(*component);
            const HandlerInfo* found = info ? info->Handler(method) : nullptr;
            if (!found) continue;
            handler.bound->target = component.get();
            handler.bound->handler = found;
            return true;
        }
        return false;
    };
    // With a name, that object alone is asked; its parents are not tried when it lacks the method.
    if (dot != std::string_view::npos) {
        const Ref<SceneObject> object = Find(text.substr(0, dot), handler.object);
        return object && bind(*object);
    }
    // Without an object's name: the nearest one upwards that has such a method.
    for (SceneObject* object = handler.object; object; object = object->Parent().Get()) {
        if (bind(*object)) return true;
    }
    return false;
}

void SceneReader::Resolve() {
    for (const PendingReference& reference : _references) {
        _about = reference.about;
        if (!Resolve(reference))
            Problem(fmt::format("There is no {} \"{}\"", reference.wanted.type, reference.wanted.text));
    }
    for (const PendingHandler& handler : _handlers) {
        _about = handler.about;
        if (!Resolve(handler)) Problem(fmt::format("There is no handler \"{}\"", handler.text));
    }
    _references.clear();
    _handlers.clear();
}

std::vector<std::unique_ptr<SceneObject>> SceneReader::Finish() {
    while (ReadNext()) {
    }
    // Before the roots are moved out, because Find searches _roots.
    Resolve();
    return std::move(_roots);
}

std::unique_ptr<SceneObject> SceneReader::ReadTemplate(const std::filesystem::path& file) {
    SceneReader reader(file);
    if (!reader.Parse()) return nullptr;
    // Otherwise ReadObject would call it "Object", or by the name of the template it is based on.
    if (!reader._json["name"]) reader._json.Set("name", file.stem().string());
    reader._pending.push_back({reader._json, nullptr});
    std::vector<std::unique_ptr<SceneObject>> roots = reader.Finish();
    return roots.empty() ? nullptr : std::move(roots.front());
}

// The queued references point into the asset, so it and this reader must both live until
// FinishAsset.
std::unique_ptr<DataAsset> SceneReader::ReadAsset() {
    if (!Parse()) return nullptr;
    const std::string name = _json["class"].AsText();
    const ClassInfo* info = ClassInfo::Find(name);
    std::unique_ptr<Referable> made(info && info->make ? info->make() : nullptr);
    // One test for three cases: an unknown class, one that cannot be made, and one that is no
    // asset. In the last, made destroys the object.
    if (!dynamic_cast<DataAsset*>(made.get())) {
        Problem("There is no asset class \"" + name + "\"");
        return nullptr;
    }
    std::unique_ptr<DataAsset> asset(static_cast<DataAsset*>(made.release()));
    asset->SetName(_file.stem().string());
    ReadFields(_json, *info, *asset);
    return asset;
}

void SceneReader::FinishAsset(DataAsset& asset) {
    // Comes before OnLoaded, so that the hook finds the references set.
    Resolve();
    Guarded(_file.filename().string(), [&] { asset.OnLoaded(); });
}
