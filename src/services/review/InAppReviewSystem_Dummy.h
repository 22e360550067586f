#pragma once

#include <memory>
#include <string_view>

#include "persistence/DevicePrefsValue.h"
#include "platform/base/Enum.h"
#include "platform/object/Component.h"
#include "services/review/InAppReviewFacade.h"

class TovixDebugMenu;

namespace TovixEngine::InAppReview {

/// A plain prompt in place of the store's, to try the flow around it. The game does not use it.
class InAppReviewSystem_Dummy final : public InAppReviewFacade::IReviewSystem {
public:
    using EReviewResult = InAppReviewFacade::EReviewResult;
    using DOnReviewResult = InAppReviewFacade::DOnReviewResult;
    MEMBER_ENUM(EOfferResponse, NULL_, YES, NO, NEVER)

    /// Gives the system its turn to draw, in every scene.
    class OnGUIProvider final : public Component {
    public:
        void Init(Callback<> onGui);
        void OnGui() override { _onGui(); }

    private:
        Callback<> _onGui;
    };

    InAppReviewSystem_Dummy();
    void Initialize() override;
    void CheckRequestReview(DOnReviewResult onResult) override { CheckBeginReviewFlow(std::move(onResult)); }

    /// Shows nothing to a player who chose NEVER.
    void CheckBeginReviewFlow(DOnReviewResult onResult);
    void BeginReviewFlow(DOnReviewResult onResult);
    void EndReviewFlow(EReviewResult result);
    void ResetLastOfferResponse() { _lastOfferResponse.Delete(); }
    std::shared_ptr<TovixDebugMenu> CreateDebugMenu();

private:
    static constexpr std::string_view LOG_TAG = "[InAppReviewSystem_Dummy] ";
    static constexpr float BUTTON_SIZE_RELTO_SCREEN = 0.2f;
    static constexpr float BUTTON_SPACING_RELTO_SIZE = 0.2f;
    static constexpr float TITLEBAR_HEIGHT_RELTO_SCREEN = 0.1f;
    static constexpr float TITLEBAR_OFFSET_RELTO_HEIGHT = 1;

    enum class EReviewFlowState { NULL_, OFFER, REVIEW };

    void OnGUI();
    void DrawOffer();
    void OnOfferAnswered(EOfferResponse response);
    static void DrawTitle(std::string_view title);
    /// One of a row in the middle of the screen. Answers whether it was pressed.
    static bool DrawButton(std::string_view label, int index, int count);

    Ref<OnGUIProvider> _onGUIProvider;
    EReviewFlowState _reviewFlowState = EReviewFlowState::NULL_;
    DevicePrefsValue<EOfferResponse> _lastOfferResponse;
    DOnReviewResult _onReviewResult;
};

}  // namespace TovixEngine::InAppReview
