/*
 * Forwards a rating request to the review facade and records it as a key in the save data, whose
 * mere presence counts.
 */
#include "services/review/ProjectInAppReviewFacade.h"

#include "persistence/SaveManager.h"
#include "screens/ScreenQueries.h"
#include "screens/overlays/settings/ScreenOverlayRateThisApp.h"
#include "services/review/InAppReviewFacade.h"

bool ProjectInAppReviewFacade::_pHasRatedApp() { return SaveManager::HasKey(SK_HAS_RATED_APP); }

void ProjectInAppReviewFacade::RateThisApp() {
    TovixEngine::InAppReview::InAppReviewFacade::CheckRequestReview();
    // Saved without waiting for the result, so a failed request counts too.
    SaveManager::SaveField(SK_HAS_RATED_APP, true);
}

void ProjectInAppReviewFacade::ShowRateAppScreen() {
    if (Facades<ScreenFacade>::Instance()) TryShowOverlay<ScreenOverlayRateThisApp>();
}
