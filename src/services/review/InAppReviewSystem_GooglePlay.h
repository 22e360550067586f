#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/object/Component.h"
#include "services/review/InAppReviewFacade.h"

class StoreReview;

namespace TovixEngine::InAppReview {

/// The store's review in its two steps: ask for a flow, then launch it.
class InAppReviewSystem_GooglePlay final : public InAppReviewFacade::IReviewSystem {
public:
    using DOnReviewResult = InAppReviewFacade::DOnReviewResult;

    /// Runs the steps, whatever scenes come and go meanwhile.
    class CoroutineProvider final : public Component {
    public:
        Ref<CoroutineProvider> Init();
    };

    void Initialize() override;
    void CheckRequestReview(DOnReviewResult onResult) override { ColdLaunchReviewFlow(std::move(onResult)); }

    /// Completes also when it fails.
    void RequestReviewFlow(Callback<> onComplete);
    /// Uses up the flow of the last request.
    void LaunchReviewFlow(DOnReviewResult onResult);
    /// Both, one after the other.
    void ColdLaunchReviewFlow(DOnReviewResult onResult);

private:
    static constexpr std::string_view LOG_TAG = "[InAppReviewSystem_GooglePlay] ";

    Routine RequestReviewFlow_Cor(Callback<> onComplete);
    Routine LaunchReviewFlow_Cor(DOnReviewResult onResult);
    static void LogError(std::string_view problem);
    static void Fail(std::string_view problem, const DOnReviewResult& onResult);

    std::shared_ptr<StoreReview> _reviewManager;
    /// Empty: none.
    std::string _playReviewInfo;
    Ref<CoroutineProvider> _coroutineMgr;
};

}  // namespace TovixEngine::InAppReview
