/*
 * Imitates a store review with two hand-drawn screens, first an offer and then a mock review. A
 * request only stores the callback and moves the flow state on. The drawing happens in OnGUI,
 * which the provider component calls, and the button presses found there advance or end the flow.
 * The answer to the offer is written to the preferences, so NEVER also holds for later requests
 * until it is reset.
 */
#include "services/review/InAppReviewSystem_Dummy.h"

#include <fmt/format.h>

#include <array>

#include "debug/menu/TovixDebugMenu.h"
#include "platform/base/Log.h"
#include "platform/input/Screen.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/ui/Gui.h"

namespace TovixEngine::InAppReview {

namespace {
using EOfferResponse = InAppReviewSystem_Dummy::EOfferResponse;

// The answer is stored as the enum's number, so reordering EOfferResponse would change the meaning
// of answers already saved.
EOfferResponse ReadResponse(std::string_view key, EOfferResponse otherwise) {
    return static_cast<EOfferResponse>(Preferences::GetInt(key, static_cast<int>(otherwise)));
}
void WriteResponse(std::string_view key, EOfferResponse response) {
    Preferences::SetInt(key, static_cast<int>(response));
}
}  // namespace

void InAppReviewSystem_Dummy::OnGUIProvider::Init(Callback<> onGui) {
    ObjectRegistry::KeepForever(Object());
    _onGui = std::move(onGui);
}

InAppReviewSystem_Dummy::InAppReviewSystem_Dummy()
    : _lastOfferResponse("IARSD_LOR", ReadResponse, WriteResponse, EOfferResponse::NULL_) {}

void InAppReviewSystem_Dummy::Initialize() {
    // Has to run before a request: without the provider nothing draws the offer, and no button can
    // answer it.
    _onGUIProvider = SceneObject::Make("InAppReviewSystem_Dummy_OnGUIProvider").Add<OnGUIProvider>();
    _onGUIProvider->Init(Callback<>::To<&InAppReviewSystem_Dummy::OnGUI>(*this));
}

void InAppReviewSystem_Dummy::CheckBeginReviewFlow(DOnReviewResult onResult) {
    // NEVER is looked at only here. BeginReviewFlow called directly shows the offer regardless.
    if (_lastOfferResponse._pValue() == EOfferResponse::NEVER) return onResult(EReviewResult::OK_REVIEW_DENIED);
    BeginReviewFlow(std::move(onResult));
}

void InAppReviewSystem_Dummy::BeginReviewFlow(DOnReviewResult onResult) {
    // One flow at a time. The second request is refused through its own callback, so the stored
    // callback of the first is not overwritten.
    if (_reviewFlowState != EReviewFlowState::NULL_) {
        Log::Error(fmt::format("{}BeginReviewFlow: Already reviewing", LOG_TAG));
        return onResult(EReviewResult::ERROR_REVIEW_SYSTEM);
    }
    _onReviewResult = std::move(onResult);
    _reviewFlowState = EReviewFlowState::OFFER;
}

void InAppReviewSystem_Dummy::EndReviewFlow(EReviewResult result) {
    if (_reviewFlowState == EReviewFlowState::NULL_)
        return Log::Error(fmt::format("{}EndReviewFlow: Not reviewing", LOG_TAG));
    // Reset before the callback runs, so that the callback can begin a new flow without being
    // refused as already reviewing.
    _reviewFlowState = EReviewFlowState::NULL_;
    _onReviewResult.CallOnce(result);
}

void InAppReviewSystem_Dummy::OnGUI() {
    if (_reviewFlowState == EReviewFlowState::OFFER) {
        DrawOffer();
    } else if (_reviewFlowState == EReviewFlowState::REVIEW) {
        DrawTitle("DUMMY REVIEW");
        if (DrawButton("END", 0, 1)) EndReviewFlow(EReviewResult::OK_REVIEW_COMPLETE);
    }
}

void InAppReviewSystem_Dummy::DrawOffer() {
    constexpr std::array RESPONSES{EOfferResponse::YES, EOfferResponse::NO, EOfferResponse::NEVER};
    DrawTitle("REVIEW APP?");
    int index = 0;
    for (const EOfferResponse response : RESPONSES) {
        if (DrawButton(EnumText(response), index++, std::ssize(RESPONSES))) OnOfferAnswered(response);
    }
}

void InAppReviewSystem_Dummy::OnOfferAnswered(EOfferResponse response) {
    _lastOfferResponse._pValue(response);
    if (response == EOfferResponse::YES) {
        _reviewFlowState = EReviewFlowState::REVIEW;
    } else {
        EndReviewFlow(EReviewResult::OK_REVIEW_DENIED);
    }
}

void InAppReviewSystem_Dummy::DrawTitle(std::string_view title) {
    const Vec2 screen = Screen::Size();
    // On a screen 1000 high the title starts at 100 and is 200 high, which ends it above the
    // buttons at 400.
    const float top = screen.y * TITLEBAR_HEIGHT_RELTO_SCREEN * TITLEBAR_OFFSET_RELTO_HEIGHT;
    Gui::Label({0, top, screen.x, screen.y * BUTTON_SIZE_RELTO_SCREEN}, title, Gui::BUTTON);
}

bool InAppReviewSystem_Dummy::DrawButton(std::string_view label, int index, int count) {
    const Vec2 size = Screen::Size() * BUTTON_SIZE_RELTO_SCREEN;
    const Vec2 middlePlace = (Screen::Size() - size) / 2.0f;
    // Centres the row: three buttons get -1, 0 and 1, a single one gets 0. On a screen 1000 wide a
    // button is 200 wide and the middle place starts at 400. With the spacing a step is 240, so
    // three buttons start at 160, 400 and 640.
    const float placesFromMiddle = static_cast<float>(index) - static_cast<float>(count - 1) / 2;
    const float left = middlePlace.x + placesFromMiddle * size.x * (1 + BUTTON_SPACING_RELTO_SIZE);
    return Gui::Button({left, middlePlace.y, size.x, size.y}, label);
}

std::shared_ptr<TovixDebugMenu> InAppReviewSystem_Dummy::CreateDebugMenu() {
    // The page's functions hold this pointer, so the system lives at least as long as they do. It
    // must already be held by a shared pointer when this is called.
    const auto self = std::static_pointer_cast<InAppReviewSystem_Dummy>(shared_from_this());
    auto page = std::make_shared<TovixDebugMenu>("DUMMY IN-APP REVIEW");
    page->AddInfoTextFunction([self] { return "Offer Response: " + EnumText(self->_lastOfferResponse._pValue()); },
                              true);
    page->AddButton("Reset Offer Response", [self] { self->ResetLastOfferResponse(); });
    return page;
}

}  // namespace TovixEngine::InAppReview
