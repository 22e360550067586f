#pragma once

#include "platform/base/Maths.h"
#include "platform/object/DataAsset.h"

/// When the lessons start, and how they frame the first café: in its small layout, and in the large one under each of
/// the three cameras that the remote configuration can choose.
class FtueData final : public DataAsset {
public:
    struct CameraData {
        /// Of the rig; only x and z count.
        Vec3 _cameraPosition{0};
        float _cameraFov = 0;
        RECORD(_cameraPosition, _cameraFov)
    };

    int _pMenuPurchaseCustomersRequired() const { return _menuPurchaseCustomersRequired; }
    int _pStaffUpgradeTablesRequired() const { return _staffUpgradeTablePurchasesRequired; }
    int _pBarKitchenTablePurchasesRequired() const { return _barKitchenTablePurchasesRequired; }

    static bool IsLargeCafe();
    // For the layout and the camera in use.
    CameraData GetTileCameraData() const;
    CameraData GetAttractCameraData() const;
    CameraData GetFrontOfHouseCameraData() const;
    CameraData GetKitchenCameraData() const;
    CameraData GetBarCameraData() const;
    CameraData GetManagementCameraData() const;

    CameraData _pLargeTilePerspective() const { return _largeTilePerspective; }
    CameraData _pLargeAttractPerspective() const { return _largeAttractPerspective; }
    CameraData _pLargeFrontOfHousePerspective() const { return _largeFrontOfHousePerspective; }
    CameraData _pLargeKitchenPerspective() const { return _largeKitchenPerspective; }
    CameraData _pLargeBarPerspective() const { return _largeBarPerspective; }
    CameraData _pLargeManagementPerspective() const { return _largeManagementPerspective; }

private:
    static CameraData Choose(CameraData small, CameraData large, CameraData perspective, CameraData orthographic);

    int _menuPurchaseCustomersRequired = 0;
    int _staffUpgradeTablePurchasesRequired = 0;
    int _barKitchenTablePurchasesRequired = 0;
    CameraData _smallTile, _smallAttract, _smallFrontOfHouse, _smallKitchen, _smallBar, _smallManagement;
    CameraData _largeTile, _largeAttract, _largeFrontOfHouse, _largeKitchen, _largeBar, _largeManagement;
    CameraData _largeTilePerspective, _largeAttractPerspective, _largeFrontOfHousePerspective, _largeKitchenPerspective,
        _largeBarPerspective, _largeManagementPerspective;
    CameraData _largeTileOrthographic, _largeAttractOrthographic, _largeFrontOfHouseOrthographic,
        _largeKitchenOrthographic, _largeBarOrthographic, _largeManagementOrthographic;

    FIELDS(DataAsset, _menuPurchaseCustomersRequired, _staffUpgradeTablePurchasesRequired,
           _barKitchenTablePurchasesRequired, _smallTile, _smallAttract, _smallFrontOfHouse, _smallKitchen, _smallBar,
           _smallManagement, _largeTile, _largeAttract, _largeFrontOfHouse, _largeKitchen, _largeBar, _largeManagement,
           _largeTilePerspective, _largeAttractPerspective, _largeFrontOfHousePerspective, _largeKitchenPerspective,
           _largeBarPerspective, _largeManagementPerspective, _largeTileOrthographic, _largeAttractOrthographic,
           _largeFrontOfHouseOrthographic, _largeKitchenOrthographic, _largeBarOrthographic,
           _largeManagementOrthographic)
};
