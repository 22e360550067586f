/*
 * Spawns objects taken from an instantiator, lists those that are out and hands them back when
 * they are despawned. Compose resolves the interfaces first; without an instantiator the spawn and
 * despawn calls give up early. All spawning ends in SpawnObjectInt, and all despawning in the
 * indexed DespawnObject, where NotifyDespawn tells the object and the owner before the instance is
 * destroyed. They share the list _objects, from which dead entries are dropped once a frame.
 */
#include "core/spawning/ObjectSpawner.h"

#include <algorithm>

#include "platform/base/Log.h"
#include "platform/object/Registration.h"

namespace TovixEngine {

REGISTER(ObjectSpawner)

void ObjectSpawner::OnCreate() {
    Component::OnCreate();
    Compose();
    // Has to follow Compose, which fills _objectInstantiatorInt.
    if (_objectInstantiatorInt) _isCheckRespawn = _objectInstantiatorInt->_pCanReuseInstances();
}

void ObjectSpawner::Compose() {
    const auto problem = [&](const char* text) { Log::Error(text, Object().Path()); };
    if (_owner) {
        _ownerInt = _owner->Get<IOwner>();
        if (!_ownerInt) problem("[ObjectSpawner] Bad owner");
    }
    if (_objectInstantiator) {
        _objectInstantiatorInt = _objectInstantiator->Get<IObjectInstantiator>();
        if (!_objectInstantiatorInt) problem("[ObjectSpawner] Bad object instantiator");
    } else {
        problem("[ObjectSpawner] No object instantiator");
    }
    if (_defaultSpawnPoints) {
        _defaultSpawnPointsInt = _defaultSpawnPoints->Get<ISpawnPoints>();
        if (!_defaultSpawnPointsInt) problem("[ObjectSpawner] Bad spawn points");
    }
}

void ObjectSpawner::OnUpdate() {
    Component::OnUpdate();
    UpdateObjects();
}

/// Forgets those that somebody else has destroyed.
void ObjectSpawner::UpdateObjects() {
    std::erase_if(_objects, [](const ObjectData& data) { return !data._sceneObject; });
}

void ObjectSpawner::WarnOfFailure(const char* text) const {
    // Silent unless _isFailedSpawnError is set, which it is not by default; the errors from
    // Compose are logged regardless.
    if (_isFailedSpawnError) Log::Warning(text, Object().Path());
}

Ref<SceneObject> ObjectSpawner::SpawnObjectInt(Vec3 spawnPos, const DOnSpawned& onSpawned) {
    const Ref<SceneObject> object = _objectInstantiatorInt->CreateInstance();
    if (!object) {
        WarnOfFailure("[ObjectSpawner] Failed to instantiate object");
        return {};
    }
    const auto known = std::ranges::find(_objects, object, &ObjectData::_sceneObject);
    if (_isCheckRespawn && known != _objects.end()) {
        // A reused instance that is still listed ends its former life first and keeps its one
        // entry. The copy stays usable even if a callback changes _objects.
        NotifyDespawn(ObjectData(*known));
    } else {
        _objects.emplace_back(*object);
    }
    const ObjectData data(*object);
    if (_objectContainer) object->SetParent(_objectContainer.Get());
    object->SetPosition(spawnPos);
    object->SetActive(true);
    // The owner hears of the object once it is placed and active, then the object itself, and
    // onSpawned comes last.
    if (_ownerInt) _ownerInt->OnSpawned(*object);
    if (data._spawnObject) {
        data._spawnObject->_pSpawner(*this);
        data._spawnObject->OnSpawned();
    }
    if (onSpawned) onSpawned(*object);
    return object;
}

Ref<SceneObject> ObjectSpawner::SpawnObject(Vec3 spawnPos) {
    if (_pIsValid()) return SpawnObjectInt(spawnPos, {});
    WarnOfFailure("[ObjectSpawner] Cannot spawn objects");
    return {};
}

void ObjectSpawner::SpawnObjects(int count, Vec3 spawnPos, const DOnSpawned& onSpawned) {
    if (!_pIsValid()) return WarnOfFailure("[ObjectSpawner] Cannot spawn objects");
    for (; count > 0; --count) SpawnObjectInt(spawnPos, onSpawned);
}

void ObjectSpawner::SpawnObjects(int count, ISpawnPoints* spawnPoints, const DOnSpawned& onSpawned) {
    if (!_pIsValid()) return WarnOfFailure("[ObjectSpawner] Cannot spawn objects");
    if (!spawnPoints) spawnPoints = _defaultSpawnPointsInt.Get();
    for (; count > 0; --count) {
        // Starts again from the spawner's own position for each object, so a change made by
        // ChooseSpawnPoint does not carry over. When it answers false the remaining objects are
        // dropped, but those already spawned stay.
        Vec3 position = Position();
        if (spawnPoints && !spawnPoints->ChooseSpawnPoint(position)) {
            return WarnOfFailure("[ObjectSpawner] Failed to choose spawn point");
        }
        SpawnObjectInt(position, onSpawned);
    }
}

void ObjectSpawner::NotifyDespawn(const ObjectData& data) const {
    if (!data._sceneObject) return;
    if (data._spawnObject) {
        // The spawner is still set during OnDespawn and is cleared before the owner is told.
        data._spawnObject->OnDespawn();
        data._spawnObject->_pSpawner(nullptr);
    }
    if (_ownerInt) _ownerInt->OnDespawn(*data._sceneObject);
}

void ObjectSpawner::DespawnObject(SceneObject& obj) {
    if (!_pIsValid()) return;
    const auto found = std::ranges::find(_objects, Ref(obj), &ObjectData::_sceneObject);
    if (found == _objects.end()) {
        Log::Warning("[ObjectSpawner] Cannot despawn object", obj.Path());
    } else {
        DespawnObject(static_cast<std::size_t>(found - _objects.begin()), true);
    }
}

void ObjectSpawner::DespawnObject(std::size_t objIndex, bool isRemove) {
    // A copy, because the entry may be erased below while its references are still needed.
    const ObjectData data = _objects[objIndex];
    NotifyDespawn(data);
    if (isRemove)
        std::erase_if(_objects, [&](const ObjectData& other) { return other._sceneObject == data._sceneObject; });
    if (data._sceneObject) _objectInstantiatorInt->DestroyInstance(*data._sceneObject);
}

void ObjectSpawner::DespawnAll() {
    if (!_pIsValid()) return;
    // The entries stay until the loop ends: erasing one here would move the next into its place,
    // and the index would skip it.
    for (std::size_t i = 0; i < _objects.size(); ++i) DespawnObject(i, false);
    _objects.clear();
}

void SpawnObjectUtils::Despawn(ObjectSpawner::ISpawnObject& spawnObj) {
    if (const Ref<ObjectSpawner> spawner = spawnObj._pSpawner()) spawner->DespawnObject(spawnObj._pSceneObject());
}

}  // namespace TovixEngine
