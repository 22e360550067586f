/*
 * Declares the area that ties the manager's money trips to the upgrades bought for his office.
 * Arrivals come in through the two reach methods and go out as events that belong to the class,
 * while taps are announced per instance. Initialise fills in the manager, his speed and the
 * levels, so it has to run before they are read.
 */
#pragma once

#include <string>

#include "cafe/areas/CafeAreaBase.h"
#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"

class ClipPlayer;
class Manager;
class ParticleEffect;

/// The office with the vault. Its level is the manager's speed; its tracks hire waiters and lengthen offline earnings.
class Management final : public WithInstance<Management, CafeAreaBase> {
public:
    static inline PerRun<Event<>> _OnManagerReachCollectionPoint;
    static inline PerRun<Event<>> _OnManagerReachVault;
    // Raised at the end of Initialise, but not when the café's data is missing.
    static inline PerRun<Event<>> _OnInitialised;
    /// After every tap that no lesson blocks.
    Event<> _OnPressed;

    EAreaType _pAreaSceneType() const { return EAreaType::MANAGEMENT; }
    GameDefines::EAreaGroup _pAreaSceneGroup() const { return GameDefines::EAreaGroup::STAFF_GROUP; }
    bool _pIsInitialUnlocked() const { return true; }
    std::string _pName() const { return "MANAGEMENT"; }

    Ref<SceneObject> _pVaultPoint() const { return _vaultPoint; }
    Ref<ClipPlayer> _pVaultDoorAnimation() const { return _vaultDoorAnimation; }
    // Valid only once Initialise has created the manager.
    Vec3 _pManagerPosition() const;
    double _pManagerMoveSpeed() const { return _managerMoveSpeed; }
    // One less than the waiters hired through this track: 2 means three, -1 none.
    int _pWaiterLevel() const { return _waiterLevel; }
    bool _pIsFloorUpgraded() const { return _isFloorUpgraded; }
    bool _pIsWallsUpgraded() const { return _isWallsUpgraded; }
    bool _pIsPropsUpgraded() const { return _isPropsUpgraded; }

    /// Sends the manager off when he is idle and bags wait.
    void TryTriggerManagerCollectMoney();
    void OnMangerReachCollectionPoint();
    void OnManagerReachVault();
    void PlayVaultDoorAnimation(bool isOpen);
    void PlayCashExplosionPfx();
    // Applies to the current café only.
    void SetOfflineEarningsUpgradeLevel(int level);
    /// From the saved game, for a café that is not open.
    static int LoadOfflineEarningsUpgradeLevel(GameDefines::ECafe cafe);

    void Initialise() override;
    // For EXTRA_STAFF, adds a waiter for each level up to the given one, so a second call would
    // add them again.
    void RestoreAreaUpgrade(EAreaUpgradeType type, int level) override;
    void ProcessAreaUpgrade(EAreaUpgradeType type, int level) override;
    void OnPressed() override;
    double GetAreaUpgradeCost() const override;

    void OnCreate() override;

protected:
    void OnLevelUp() override;

private:
    static constexpr Vec3 FOCUS_POINT_PERSPECTIVE_ANGLED{-33.5f, 5.5f, 8.35f};

    void UpdateManagerMoveSpeed();

    Ref<SceneObject> _vaultPoint;
    Ref<ClipPlayer> _vaultDoorAnimation;
    Ref<ParticleEffect> _cashExplosionPfx;
    int _maxServerLevel = 0, _maxOfflineEarningsLevel = 0;
    bool _isFloorUpgraded = false, _isWallsUpgraded = false, _isPropsUpgraded = false;

    // Set in Initialise, and empty until then.
    Ref<Manager> _manager;
    int _waiterLevel = 0;
    // Looked up from the level in Initialise and at each level up.
    double _managerMoveSpeed = 0;

    FIELDS(CafeAreaBase, _vaultPoint, _vaultDoorAnimation, _cashExplosionPfx, _maxServerLevel, _maxOfflineEarningsLevel,
           _isFloorUpgraded, _isWallsUpgraded, _isPropsUpgraded)
};
