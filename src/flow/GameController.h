#pragma once

#include <deque>
#include <map>
#include <string>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Routine.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class BoostData;
class CafeData;
class CafeSceneBridge;
class DialogueData;
class GameData;
class SceneObject;
class TableItem;

/// What lasts from café to café: the balance as tuned by the remote configuration, the cafés' data, which of them are
/// unlocked, and which one is being played. Made in the first scene, and there for the whole run.
class GameController final : public WithInstance<GameController> {
public:
    static inline PerRun<Event<>> _OnNavScanStart;
    static inline PerRun<Event<>> _OnNavScanFinish;
    /// Raised by the table that was bought.
    static inline PerRun<Event<GameDefines::ECafe>> _OnTablePurchased;

    // ---- run-time copies of the balance; none without an instance

    static Ref<GameData> _pGameData();
    static Ref<BoostData> _pBoostData();
    Ref<DialogueData> _pDialogeData();
    static Ref<CafeSceneBridge> _pCafeSceneBridge();

    // ---- cafés

    static Ref<CafeData> _pCurrentCafeData();
    /// NULL_ while there is none.
    static GameDefines::ECafe _pCurrentCafe();
    void LoadActiveCafeData(GameDefines::ECafe cafe);
    const std::vector<Ref<CafeData>>& _pAllCafeData() const { return _allCafeData; }
    Ref<CafeData> GetCafeDataFromCafeName(GameDefines::ECafe cafe) const;
    Ref<TableItem> GetTablePrefabFromAnyCafeData(GameDefines::EInventoryItem item) const;

    /// The first café is never in this list, but it counts in the number.
    static const std::vector<GameDefines::ECafe>& _pUnlockedCafes() { return _unlockedCafes; }
    static int _pNumOfCafesUnlocked() { return static_cast<int>(_unlockedCafes->size()) + 1; }
    static bool IsCafeUnlocked(GameDefines::ECafe cafe);
    /// Neither of these two saves.
    static void UnlockCafe(GameDefines::ECafe cafe);
    static void LockCafe(GameDefines::ECafe cafe);
    static void SaveUnlockedCafes();

    // ---- progress over all cafés

    /// False when it had been served before.
    static bool TryAddNewServedMenuItem(GameDefines::EInventoryItem item);
    static void SaveServedMenuItems();
    static bool _pHasBoostedCash() { return _hasBoostedCash; }
    static void SetHasBoostedCash();
    static int _pTotalNumTablesPurchased() { return _totalNumTablesPurchased; }
    static void _pTotalNumTablesPurchased(int value) { _totalNumTablesPurchased = value; }
    /// Deletes all saved data. For the debug menu.
    void ResetGame();

    // ---- screens that are due

    /// The game was updated, and the player has not heard of it yet.
    static bool _pShowAnnouncementScreenWhenPossible() { return _showAnnouncementScreenWhenPossible; }
    static void _pShowAnnouncementScreenWhenPossible(bool value) { _showAnnouncementScreenWhenPossible = value; }
    /// Until then no save notes the new version: the announcement, and its gift, come again at the next start.
    static void OnAnnouncementAnswered() { _isAnnouncementUnanswered = false; }
    /// The player was sent to the first café instead of the one last played.
    bool _pShowApologeticFreeGoldScreenWhenCan() const { return _showApologeticFreeGoldScreenWhenCan; }
    void _pShowApologeticFreeGoldScreenWhenCan(bool value) { _showApologeticFreeGoldScreenWhenCan = value; }

    // ---- the running café

    bool _pIsBillboardActive() const { return _isBillboardActive; }
    /// None when no dish of that name is idle.
    static Ref<SceneObject> GetFoodObjFromPool(const std::string& foodName);
    static void ReturnFoodObjToPool(const std::string& foodName, SceneObject& food);

    /// A rescan of the ground that people walk on is pending. Further requests are dropped meanwhile.
    static bool _pIsScanningNav();
    static void ScanNavWithDelay(float delay);
    /// At the end of the frame. The extents are half the size of the box.
    static void ScanNavWithBounds(Vec3 centre, Vec3 extents);

    void OnCreate() override;
    void OnDestroy() override;

private:
    Ref<BoostData> _pBoostDataInternal();
    void Subscribe();
    void LoadAllCafeData();
    static void LoadProgress();
    void CheckBuildVersion();
    void ProcessRemoteConfigData();
    void Save();
    void OnDeleteSave();

    void OnExitCafe(GameDefines::ECafe cafe);
    void OnBillboardStart() { SetBillboardActive(true); }
    void OnBillboardEnd() { SetBillboardActive(false); }
    void SetBillboardActive(bool isActive);
    void OnMrToastPressed() {}

    static void StartScan(Routine scan);
    static Routine ScanAll(float delay);
    static Routine ScanBox(Vec3 centre, Vec3 extents);
    static void BeginScan();
    static void FinishScan();

    static inline PerRun<std::vector<GameDefines::ECafe>> _unlockedCafes;
    static inline PerRun<std::vector<GameDefines::EInventoryItem>> _servedMenuItems;
    static inline PerRun<bool> _hasBoostedCash;
    static inline PerRun<int> _totalNumTablesPurchased;
    static inline PerRun<bool> _showAnnouncementScreenWhenPossible;
    static inline PerRun<bool> _isAnnouncementUnanswered;
    static inline PerRun<std::map<std::string, std::deque<Ref<SceneObject>>>> _foodObjPool;
    static inline PerRun<bool> _isScanningPathfinding;
    /// Whose routine the scan is: it ends with the café's scene.
    static inline PerRun<Ref<Component>> _scanRunner;

    /// As shipped. They are only ever copied.
    Ref<GameData> _gameData;
    Ref<BoostData> _boostData;
    Ref<DialogueData> _dialogeData;
    Ref<CafeSceneBridge> _cafeSceneBridge;

    Ref<GameData> _runtimeGameData;
    Ref<BoostData> _runtimeBoostData;
    Ref<DialogueData> _runtimeDialogueData;
    Ref<CafeData> _currentCafeData;
    std::vector<Ref<CafeData>> _allCafeData;
    bool _isBillboardActive = false;
    bool _showApologeticFreeGoldScreenWhenCan = false;
    std::string _buildVersion;

    FIELDS(Component, _gameData, _boostData, _dialogeData, _cafeSceneBridge)
};
