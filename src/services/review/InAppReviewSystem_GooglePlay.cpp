/*
 * Runs a store review as two coroutines, one that asks for a flow and one that launches it, each
 * checking its operation once a frame until it is done. ColdLaunchReviewFlow chains them, and
 * _playReviewInfo carries the flow from the first to the second. The request step hands no result
 * to its callback, so whoever continues from it has to look at _playReviewInfo. Initialize must
 * come first, as it supplies both the store's manager and the component that runs the coroutines.
 */
#include "services/review/InAppReviewSystem_GooglePlay.h"

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/frame/Routine.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/services/StoreReview.h"

namespace TovixEngine::InAppReview {

Ref<InAppReviewSystem_GooglePlay::CoroutineProvider> InAppReviewSystem_GooglePlay::CoroutineProvider::Init() {
    ObjectRegistry::KeepForever(Object());
    return this;
}

void InAppReviewSystem_GooglePlay::Initialize() {
    _reviewManager = StoreReview::Current().shared_from_this();
    _coroutineMgr = SceneObject::Make("InAppReviewSystem_GooglePlay_CoroutineProvider").Add<CoroutineProvider>().Init();
}

void InAppReviewSystem_GooglePlay::ColdLaunchReviewFlow(DOnReviewResult onResult) {
    RequestReviewFlow(Callback<>(*this, [this, onResult] {
        if (_playReviewInfo.empty())
            return Fail("ColdLaunchReviewFlow: RequestReviewFlow.onResult: Null PlayReviewInfo", onResult);
        LaunchReviewFlow(onResult);
    }));
}

void InAppReviewSystem_GooglePlay::RequestReviewFlow(Callback<> onComplete) {
    if (!_coroutineMgr) {
        LogError("RequestReviewFlow: No Co-routine manager");
        // Completes even though nothing was started, so that a caller who waits for the callback
        // is not left hanging.
        return onComplete();
    }
    _coroutineMgr->StartRoutine(RequestReviewFlow_Cor(std::move(onComplete)));
}

Routine InAppReviewSystem_GooglePlay::RequestReviewFlow_Cor(Callback<> onComplete) {
    if (_reviewManager) {
        const auto request = _reviewManager->RequestReviewFlow();
        while (!request->isDone) co_await NextFrame();
        if (request->error.empty()) {
            _playReviewInfo = request->flow;
        } else {
            // The error goes no further than the log. The callback below runs either way.
            LogError("RequestReviewFlow_Cor: Error: requestFlowOperation.Error: " + request->error);
        }
    } else {
        LogError("RequestReviewFlow_Cor: Error: No ReviewManager");
    }
    onComplete();
}

void InAppReviewSystem_GooglePlay::LaunchReviewFlow(DOnReviewResult onResult) {
    if (!_coroutineMgr) return Fail("LaunchReviewFlow: No Co-routine manager", onResult);
    _coroutineMgr->StartRoutine(LaunchReviewFlow_Cor(std::move(onResult)));
}

Routine InAppReviewSystem_GooglePlay::LaunchReviewFlow_Cor(DOnReviewResult onResult) {
    if (!_reviewManager) co_return Fail("LaunchReviewFlow_Cor: Error: No ReviewManager", onResult);
    if (_playReviewInfo.empty()) co_return Fail("LaunchReviewFlow_Cor: Error: No PlayReviewInfo", onResult);
    const auto launch = _reviewManager->LaunchReviewFlow(_playReviewInfo);
    while (!launch->isDone) co_await NextFrame();
    // Cleared whether or not the launch worked, so another launch needs a new request. It happens
    // before the result is given, so a request made from the callback does not have its flow wiped
    // here.
    _playReviewInfo.clear();
    if (launch->error.empty()) {
        onResult(InAppReviewFacade::EReviewResult::OK_REVIEW_COMPLETE);
    } else {
        Fail("LaunchReviewFlow_Cor: Error: launchFlowOperation.Error: " + launch->error, onResult);
    }
}

void InAppReviewSystem_GooglePlay::LogError(std::string_view problem) {
    Log::Error(fmt::format("{}{}", LOG_TAG, problem));
}

void InAppReviewSystem_GooglePlay::Fail(std::string_view problem, const DOnReviewResult& onResult) {
    LogError(problem);
    onResult(InAppReviewFacade::EReviewResult::ERROR_REVIEW_SYSTEM);
}

}  // namespace TovixEngine::InAppReview
