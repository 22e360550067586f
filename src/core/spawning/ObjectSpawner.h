#pragma once

#include <functional>
#include <vector>

#include "core/pools/IObjectInstantiator.h"
#include "platform/object/Component.h"
#include "platform/object/SceneObject.h"

namespace TovixEngine {

/// Puts objects from a maker (a pool, or a BasicPrefabInstantiator) into the world, remembers them and takes them away.
class ObjectSpawner : public Component {
public:
    class IOwner {
    public:
        virtual ~IOwner() = default;
        virtual void OnSpawned(SceneObject& object) = 0;
        virtual void OnDespawn(SceneObject& object) = 0;
    };
    /// A component of a spawned object that wants to know.
    class ISpawnObject {
    public:
        virtual ~ISpawnObject() = default;
        virtual SceneObject& _pSceneObject() const = 0;
        virtual Ref<ObjectSpawner> _pSpawner() const = 0;
        virtual void _pSpawner(Ref<ObjectSpawner> spawner) = 0;
        virtual void OnSpawned() = 0;
        virtual void OnDespawn() = 0;
    };
    class ISpawnPoints {
    public:
        virtual ~ISpawnPoints() = default;
        /// May change the position; false when there is no place.
        virtual bool ChooseSpawnPoint(Vec3& position) = 0;
    };
    class SimpleSpawnPoint final : public ISpawnPoints {
    public:
        SimpleSpawnPoint() = default;
        explicit SimpleSpawnPoint(Vec3 pos) : _pos(pos) {}
        bool ChooseSpawnPoint(Vec3& position) override {
            position = _pos;
            return true;
        }
        Vec3 _pos{0};
    };
    using DOnSpawned = std::function<void(SceneObject& object)>;

    /// None when the maker gives none.
    Ref<SceneObject> SpawnObject(Vec3 spawnPos);
    void SpawnObjects(int count, Vec3 spawnPos, const DOnSpawned& onSpawned = {});
    /// Without spawn points it uses its own ones, and without those its own position.
    void SpawnObjects(int count, ISpawnPoints* spawnPoints, const DOnSpawned& onSpawned = {});
    void DespawnObject(SceneObject& obj);
    void DespawnAll();

    void OnCreate() override;
    void OnUpdate() override;

private:
    struct ObjectData {
        explicit ObjectData(SceneObject& object) : _sceneObject(object), _spawnObject(object.Get<ISpawnObject>()) {}
        Ref<SceneObject> _sceneObject;
        Ref<ISpawnObject> _spawnObject;
    };

    bool _pIsValid() const { return static_cast<bool>(_objectInstantiatorInt); }
    void Compose();
    void UpdateObjects();
    Ref<SceneObject> SpawnObjectInt(Vec3 spawnPos, const DOnSpawned& onSpawned);
    void DespawnObject(std::size_t objIndex, bool isRemove);
    void NotifyDespawn(const ObjectData& data) const;
    void WarnOfFailure(const char* text) const;

    // The objects that carry the owner, the maker and the default spawn points.
    Ref<SceneObject> _owner;
    Ref<IOwner> _ownerInt;
    Ref<SceneObject> _objectInstantiator;
    Ref<IObjectInstantiator> _objectInstantiatorInt;
    Ref<SceneObject> _objectContainer;
    Ref<SceneObject> _defaultSpawnPoints;
    Ref<ISpawnPoints> _defaultSpawnPointsInt;
    std::vector<ObjectData> _objects;
    bool _isFailedSpawnError = false;
    bool _isCheckRespawn = false;

    FIELDS(Component, _owner, _objectInstantiator, _objectContainer, _defaultSpawnPoints, _isFailedSpawnError)
};

class SpawnObjectUtils {
public:
    /// Lets a spawned object take itself away. Nothing happens when nobody spawned it.
    static void Despawn(ObjectSpawner::ISpawnObject& spawnObj);
};

}  // namespace TovixEngine
