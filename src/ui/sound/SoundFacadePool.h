#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "ui/sound/SoundFacadePooledElement.h"

/// A fixed number of elements. All are made at once; playing moves nothing but their numbers.
class SoundFacadePool {
public:
    using Element = SoundFacadePooledElement;
    using AudioSources = std::vector<Ref<SoundSource>>;

    /// The elements' objects are made below the parent.
    SoundFacadePool(SceneObject& parent, int size, std::string_view nameIdentifier);

    /// When all are used, it takes over the first one of the lowest priority, if that is lower than this one.
    Ref<Element> GetFreeElement(int priority);
    void ReturnToPool(Element& element);

    // These look at the used elements, in the order in which they were taken.
    Ref<Element> GetExistingElementByGroupName(std::string_view soundGroupName) const;
    Ref<Element> FindActiveAudioElementByTransform(const SceneObject& transform) const;
    Ref<SoundSource> FindActiveAudioSource(std::string_view clipName) const;
    Ref<SoundSource> FindActiveAudioSourceByTag(std::string_view tagName) const;
    void FindActiveAudioSources(std::string_view clipName, AudioSources& list) const;
    void FindActiveAudioSourcesByTag(std::string_view tagName, AudioSources& list, bool shouldFlush) const;

    void StopAll();
    void StopAllByGroupName(std::string_view soundGroupName);
    void StopAllByClipName(std::string_view clipName);
    void StopAllByTag(std::string_view tagName);
    void StopAllByTransform(const SceneObject& transform);
    void StopByAudioSource(const SoundSource& source);

    void UpdateUsedElements();
    void LateUpdateUsedElements();
    std::string ReportPools() const;

private:
    using Test = std::function<bool(const Element&)>;
    Ref<Element> FindFirst(const Test& test) const;
    void StopWhere(const Test& test);
    static Test HasGroup(std::string_view name);
    static Test HasClip(std::string_view name);
    static Test HasTag(std::string_view name);
    static Test Follows(const SceneObject& transform);

    std::vector<Ref<Element>> _poolElements;
    std::vector<int> _unusedElements;  // the last one is taken first
    std::vector<int> _usedElements;
};
