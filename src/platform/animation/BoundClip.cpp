/*
 * Resolves the names in a clip to properties of objects and components once, when it is built, and
 * later writes the curves' values to them. Find takes off the object path before the colon and the
 * axis letter at the end, and FindProperty looks up what is left. Show evaluates the curves at the
 * given time and passes the values to Move or, for registered fields, to MoveField. Targets point
 * to curves inside the clip, so its keys must stay in place while it is bound.
 */
#include "platform/animation/BoundClip.h"

#include "platform/base/Log.h"
#include "platform/object/ValueType.h"

BoundClip::BoundClip(const Clip& clip, SceneObject& object) : _clip(clip), _object(object) {
    for (const auto& [name, curve] : clip.keys) {
        Target target{&curve, object};
        if (!curve.keys.empty() && Find(name, object, target)) {
            _targets.push_back(target);
        } else {
            Log::Error("Clip " + clip.Name() + " cannot move " + name, object.Path());
        }
    }
}

/// "Panel/Title:Image._colour.a"
bool BoundClip::Find(std::string_view name, SceneObject& object, Target& target) {
    if (const auto colon = name.find(':'); colon != std::string_view::npos) {
        target.object = object.Find(name.substr(0, colon));
        name.remove_prefix(colon + 1);
    }
    if (!target.object || name.empty()) return false;
    // One number out of several: its letter, after the last point.
    int axis = -1;
    if (name.size() > 2 && name[name.size() - 2] == '.') {
        const auto letter = std::string_view("xyzwrgba").find(name.back());
        if (letter == std::string_view::npos) return false;
        // Both spellings share four places: y and g are 1, w and a are 3. "at.y" becomes axis 1 of
        // "at", while "at.w" fails below, because a place has only 3 numbers.
        axis = static_cast<int>(letter % 4);
        name.remove_suffix(2);
    }
    if (!FindProperty(name, target) || axis >= target.count) return false;
    if (axis >= 0) target.first = axis, target.count = 1;
    return true;
}

bool BoundClip::FindProperty(std::string_view name, Target& target) {
    const std::pair<std::string_view, Kind> places[] = {
        {"at", Kind::PLACE}, {"turn", Kind::TURN}, {"scale", Kind::SCALE}, {"active", Kind::ACTIVE}};
    for (const auto& [known, kind] : places) {
        if (name != known) continue;
        target.kind = kind;
        target.count = kind == Kind::ACTIVE ? 1 : 3;
        return true;
    }
    const auto dot = name.find('.');
    const ClassInfo* info = dot == std::string_view::npos ? nullptr : ClassInfo::Find(name.substr(0, dot));
    if (!info) return false;
    for (const Ref<Component>& component : target.object->GetAll<Component>()) {
        const ClassInfo* own = ClassInfo::Of(*component);
        if (!own || !own->IsA(*info)) continue;
        target.component = component;
        target.field = own->Field(name.substr(dot + 1));
        target.count = target.field ? target.field->type->NumberCount() : 0;
        // The first component of the class decides, even when it lacks the field. A curve's value
        // holds four numbers, so wider fields are refused.
        return target.count > 0 && target.count <= 4;
    }
    return false;
}

void BoundClip::Show(float seconds, float share) const {
    // Several fields of one component follow each other: it hears of them once.
    Ref<Component> changed;
    for (const Target& target : _targets) {
        // The clip's keys are sorted by name, so fields with the same path and class stand
        // together. Their component is told as soon as a target belongs to something else, before
        // that is moved.
        if (changed && !(changed == target.component)) std::exchange(changed, {})->OnFieldsChanged();
        if (target.kind != Kind::FIELD) {
            if (target.object) Move(target, target.curve->At(seconds), share);
        } else if (target.component && MoveField(target, target.curve->At(seconds), share)) {
            changed = target.component;
        }
    }
    if (changed) changed->OnFieldsChanged();
}

void BoundClip::Move(const Target& target, Vec4 value, float share) {
    SceneObject& object = *target.object;
    // Switching cannot go part of the way, so the share is not used: 0.5 and above is on at once,
    // even during a blend.
    if (target.kind == Kind::ACTIVE) {
        object.SetActive(value.x >= 0.5f);
        return;
    }
    const bool isRotation = target.kind == Kind::TURN, isPlace = target.kind == Kind::PLACE;
    Vec3 to = value;
    if (target.count == 1) {
        // A curve for one axis carries its number in x; the other two axes are kept as they are
        // now.
        to = isRotation ? object.LocalEuler() : isPlace ? object.LocalPosition() : object.LocalScale();
        to[target.first] = value.x;
    }
    if (isRotation) {
        object.SetLocalRotation(share < 1 ? Blend(object.LocalRotation(), FromEuler(to), share) : FromEuler(to));
    } else if (isPlace) {
        object.SetLocalPosition(share < 1 ? Blend(object.LocalPosition(), to, share) : to);
    } else {
        object.SetLocalScale(share < 1 ? Blend(object.LocalScale(), to, share) : to);
    }
}

/// Answers whether it changed anything.
bool BoundClip::MoveField(const Target& target, Vec4 value, float share) {
    void* field = target.field->address(target.component.Get());
    float numbers[4], before[4] = {};
    target.field->type->GetNumbers(field, before);
    std::copy_n(before, 4, numbers);
    bool isChanged = false;
    for (int i = 0; i < target.count; ++i) {
        float& number = numbers[target.first + i];
        // For "_colour.a" first is 3 and count is 1, so value[0] goes to number 3: from 0.2
        // towards 1 with a share of 0.25 it becomes 0.4. The other numbers are written back as
        // read.
        number = share < 1 ? number + (value[i] - number) * share : value[i];
        isChanged |= number != before[target.first + i];
    }
    if (isChanged) target.field->type->SetNumbers(field, numbers);
    return isChanged;
}
