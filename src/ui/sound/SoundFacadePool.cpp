#include "ui/sound/SoundFacadePool.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/object/SceneObject.h"

SoundFacadePool::SoundFacadePool(SceneObject& parent, int size, std::string_view nameIdentifier) {
    for (int i = 0; i < size; ++i) {
        SceneObject& object = SceneObject::Make(fmt::format("{}SFXPool{}", nameIdentifier, i), &parent);
        Element& element = object.Add<Element>();
        element._pAudioSource(object.Add<SoundSource>());
        _poolElements.push_back(element);
        _unusedElements.push_back(i);
    }
    _usedElements.reserve(_poolElements.size());
}

Ref<SoundFacadePooledElement> SoundFacadePool::GetFreeElement(int priority) {
    if (!_unusedElements.empty()) {
        _usedElements.push_back(_unusedElements.back());
        _unusedElements.pop_back();
        return _poolElements[static_cast<std::size_t>(_usedElements.back())];
    }
    const auto priorityOf = [this](int i) { return _poolElements[static_cast<std::size_t>(i)]->_pPriority(); };
    const auto lowest = std::ranges::min_element(_usedElements, {}, priorityOf);
    if (lowest == _usedElements.end() || priorityOf(*lowest) >= priority) return {};
    const Ref<Element> element = _poolElements[static_cast<std::size_t>(*lowest)];
    element->OnHijack();
    return element;
}

void SoundFacadePool::ReturnToPool(Element& element) {
    const auto used = std::ranges::find_if(
        _usedElements, [&](int i) { return _poolElements[static_cast<std::size_t>(i)].Get() == &element; });
    if (used == _usedElements.end()) return;
    _unusedElements.push_back(*used);
    _usedElements.erase(used);
}

// ---- finding

SoundFacadePool::Test SoundFacadePool::HasGroup(std::string_view name) {
    return [name](const Element& element) { return element._pSoundEffectInfo()->soundGroupName == name; };
}
SoundFacadePool::Test SoundFacadePool::HasClip(std::string_view name) {
    return [name](const Element& element) { return element._pAudioSource()->clip == name; };
}
SoundFacadePool::Test SoundFacadePool::HasTag(std::string_view name) {
    return [name](const Element& element) { return element._pTag() == name; };
}
SoundFacadePool::Test SoundFacadePool::Follows(const SceneObject& transform) {
    return [&transform](const Element& element) { return element._pTrackableTransform().Get() == &transform; };
}

Ref<SoundFacadePooledElement> SoundFacadePool::FindFirst(const Test& test) const {
    for (const int i : _usedElements) {
        const Ref<Element> element = _poolElements[static_cast<std::size_t>(i)];
        if (test(*element)) return element;
    }
    return {};
}

Ref<SoundFacadePooledElement> SoundFacadePool::GetExistingElementByGroupName(std::string_view soundGroupName) const {
    return FindFirst(HasGroup(soundGroupName));
}
Ref<SoundFacadePooledElement> SoundFacadePool::FindActiveAudioElementByTransform(const SceneObject& transform) const {
    return FindFirst(Follows(transform));
}
Ref<SoundSource> SoundFacadePool::FindActiveAudioSource(std::string_view clipName) const {
    const Ref<Element> element = FindFirst(HasClip(clipName));
    return element ? element->_pAudioSource() : Ref<SoundSource>();
}
Ref<SoundSource> SoundFacadePool::FindActiveAudioSourceByTag(std::string_view tagName) const {
    const Ref<Element> element = FindFirst(HasTag(tagName));
    return element ? element->_pAudioSource() : Ref<SoundSource>();
}
void SoundFacadePool::FindActiveAudioSources(std::string_view clipName, AudioSources& list) const {
    for (const int i : _usedElements) {
        const Element& element = *_poolElements[static_cast<std::size_t>(i)];
        if (HasClip(clipName)(element)) list.push_back(element._pAudioSource());
    }
}
void SoundFacadePool::FindActiveAudioSourcesByTag(std::string_view tagName, AudioSources& list,
                                                  bool shouldFlush) const {
    if (shouldFlush) list.clear();
    for (const int i : _usedElements) {
        const Element& element = *_poolElements[static_cast<std::size_t>(i)];
        if (HasTag(tagName)(element)) list.push_back(element._pAudioSource());
    }
}

// ---- stopping

void SoundFacadePool::StopWhere(const Test& test) {
    for (const int i : _usedElements) {
        const Ref<Element> element = _poolElements[static_cast<std::size_t>(i)];
        if (test(*element)) element->Stop();
    }
}

void SoundFacadePool::StopAll() {
    StopWhere([](const Element&) { return true; });
}
void SoundFacadePool::StopAllByGroupName(std::string_view soundGroupName) { StopWhere(HasGroup(soundGroupName)); }
void SoundFacadePool::StopAllByClipName(std::string_view clipName) { StopWhere(HasClip(clipName)); }
void SoundFacadePool::StopAllByTag(std::string_view tagName) { StopWhere(HasTag(tagName)); }
void SoundFacadePool::StopAllByTransform(const SceneObject& transform) { StopWhere(Follows(transform)); }
void SoundFacadePool::StopByAudioSource(const SoundSource& source) {
    StopWhere([&](const Element& element) { return element._pAudioSource().Get() == &source; });
}

// ---- each frame

void SoundFacadePool::UpdateUsedElements() {
    // By number: an element that is over leaves the list, and the one that moves up has its turn in the next frame.
    for (std::size_t i = 0; i < _usedElements.size(); ++i)
        _poolElements[static_cast<std::size_t>(_usedElements[i])]->UpdateElement();
}

void SoundFacadePool::LateUpdateUsedElements() {
    for (const int i : _usedElements) _poolElements[static_cast<std::size_t>(i)]->LateUpdateElement();
}

std::string SoundFacadePool::ReportPools() const {
    std::string report = "Unused Elements\n";
    for (const int i : _unusedElements) report += _poolElements[static_cast<std::size_t>(i)]->Name() + "\n";
    report += "\n\nUsed Elements\n";
    for (const int i : _usedElements) report += _poolElements[static_cast<std::size_t>(i)]->Name() + "\n";
    return report;
}
