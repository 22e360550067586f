/*
 * Passes review requests on to a single review system, created by the first Initialize and shared
 * by later callers. A request that cannot be passed on is answered at once with a code that gives
 * the reason.
 */
#include "services/review/InAppReviewFacade.h"

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "services/review/InAppReviewSystem_GooglePlay.h"

namespace TovixEngine::InAppReview {

void InAppReviewFacade::Initialize() {
    if (_isInitialized) return;
    _reviewSystem = std::make_shared<InAppReviewSystem_GooglePlay>();
    (*_reviewSystem)->Initialize();
    _isInitialized = true;
}

void InAppReviewFacade::CheckRequestReview(DOnReviewResult onResult) {
    if (!_isInitialized) {
        Log::Error(fmt::format("{}CheckBeginReview: Facade not initialized", LOG_TAG));
        onResult(EReviewResult::ERROR_NOT_INITIALIZED);
    } else if (!*_reviewSystem) {
        onResult(EReviewResult::OK_NO_REVIEW_SYSTEM);
    } else {
        (*_reviewSystem)->CheckRequestReview(std::move(onResult));
    }
}

}  // namespace TovixEngine::InAppReview
