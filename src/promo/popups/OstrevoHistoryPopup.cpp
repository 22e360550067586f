/*
 * Opens the prize list, asks the connection for the history and fills the rows when it arrives.
 * Show hides the old rows and starts the spinner; OnHistoryArrived stops it, lists the entries and
 * scrolls to the top. The flag _fetchingHistory spans the time between them, keeps a second
 * request from starting and lets the spinner turn.
 */
#include "promo/popups/OstrevoHistoryPopup.h"

#include <utility>

#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/ScrollView.h"
#include "promo/popups/OstrevoHistoryItem.h"

REGISTER(KorvaneOstrevoSDK::OstrevoHistoryPopup)

namespace KorvaneOstrevoSDK {

void OstrevoHistoryPopup::Show(const OstrevoConnect::UserID& userID, OnPopupClosed onClosed) {
    OstrevoPopup::Show(std::move(onClosed));
    // Also during a fetch, which may have begun in the other orientation.
    Spinner().SetEnabled(true);
    // Hiding the rows also frees them, as GetItem looks for inactive ones.
    for (SceneObject* row : Content().Children()) row->SetActive(false);
    // If a request is already running, its answer will fill this opening too.
    if (std::exchange(_fetchingHistory, true)) return;
    using OnArrived = OstrevoConnect::OnRequestCampaignHistoryCompleted;
    (*OstrevoConnect::instance)
        ->RequestCampaignHistory(userID, OnArrived::To<&OstrevoHistoryPopup::OnHistoryArrived>(*this));
}

void OstrevoHistoryPopup::OnHistoryArrived(std::optional<OstrevoConnect::History> history,
                                           OstrevoConnect::OstrevoConnectError error, const std::string&) {
    // Cleared before the error is looked at, so that the next Show can ask again after a failure.
    _fetchingHistory = false;
    Spinner().SetEnabled(false);
    if (error != OstrevoConnect::OstrevoConnectError::NoError) return;
    if (history) ListRows(*history);
    ForOrientation(landscapeHistoryScroll, portraitHistoryScroll)->SetVerticalPosition(0);
}

void OstrevoHistoryPopup::ListRows(const OstrevoConnect::History& history) {
    const OstrevoHistoryItem& rowTemplate = *ForOrientation(landscapeHistoryItem, portraitHistoryItem);
    int index = 0;
    for (const auto& entry : history) {
        OstrevoHistoryItem& row = GetItem(index++, rowTemplate, Content());
        row.Object().SetActive(true);
        row.Configure(entry, IsPortrait());
    }
}

void OstrevoHistoryPopup::OnUpdate() {
    OstrevoPopup::OnUpdate();
    if (_fetchingHistory) _spinner.Advance(Spinner(), spinnerGradient, spinRate, colourChangeRate);
}

Image& OstrevoHistoryPopup::Spinner() const { return *ForOrientation(landscapeSpinner, portraitSpinner); }

}  // namespace KorvaneOstrevoSDK
