#pragma once

#include <memory>
#include <string>

#include "core/singletons/WithInstance.h"
#include "platform/base/PerRun.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class OfferwallPlacement;
class OfferwallTransfer;

/// Keeps the offerwall loaded, shows it, and turns what the player earned there into gold. Screens go through
/// ProjectAdFacade.
class ProjectTapjoyFacade final : public WithInstance<ProjectTapjoyFacade> {
public:
    struct PlatformSettings {
        std::string _offerwallPlacementName;
        RECORD(_offerwallPlacementName)
    };

    static inline PerRun<Event<>> _OnOfferwallReadyStateChanged;

    static bool _pIsOfferwallReady();
    static void PrepareOfferwall();
    /// onComplete runs once: when the gold has been transferred, or at once when there is nothing to show.
    static void ShowOfferwall(Callback<> onComplete);

    const PlatformSettings& _pPlatformSettings() const { return _androidSettings; }

    void OnCreate() override;

private:
    void CreateOfferwallPlacement();
    void OnConnectFailure();
    bool IsContentReady() const;
    void RefreshReadyState();

    void CheckRequestOfferwallContent();
    void RequestOfferwallContent(Callback<> onComplete = {});
    void OnRequestSuccess();
    void OnRequestFailure(const std::string& error);
    void EndContentRequest();

    void ShowOfferwallPlacement(Callback<> onComplete);
    void TransferCurrency(Callback<> onComplete);

    PlatformSettings _androidSettings;
    PlatformSettings _iosSettings;
    /// Gold for one unit of the offerwall's currency.
    float _toGoldExchangeRate = 1;

    std::shared_ptr<OfferwallPlacement> _offerwallPlacement;
    bool _isRequestingOfferwallContent = false;
    CallbackList<> _onOfferwallContentRequestComplete;
    bool _cachedOfferwallReadyState = false;
    std::shared_ptr<OfferwallTransfer> _transfer;

    FIELDS(Component, _androidSettings, _iosSettings, _toGoldExchangeRate)
};
