/*
 * Holds the prize list's parts for both orientations and the rule by which its rows are used
 * again. Content, Spinner and the row template follow the orientation of the last Show, so the
 * answer to a request lands in the layout that is on screen then. GetItem is a template that works
 * on what it is given and touches no member of the popup.
 */
#pragma once

#include <optional>
#include <string>

#include "platform/object/SceneObject.h"
#include "platform/ui/ColourGradient.h"
#include "promo/OstrevoConnect.h"
#include "promo/popups/OstrevoPopup.h"
#include "promo/popups/OstrevoSpinner.h"

class Image;
class ScrollView;

namespace KorvaneOstrevoSDK {

class OstrevoHistoryItem;

/// Lists the player's prizes, fetched anew at each opening. Its rows are kept and used again.
class OstrevoHistoryPopup final : public OstrevoPopup {
public:
    using OstrevoPopup::Show;
    void Show(const OstrevoConnect::UserID& userID, OnPopupClosed onClosed);

    /// The row for a place in the list: an inactive one from there on, or else a new one.
    template <class Row>
    static Row& GetItem(int itemIndex, const Row& rowTemplate, SceneObject& parentContainer) {
        Ref<Row> row;
        // Places before itemIndex are already taken by this listing. With three hidden rows,
        // indexes 0 to 2 each take the child at their own place; for index 3 the loop does not run
        // and a copy is made.
        for (int i = itemIndex; i < parentContainer.ChildCount() && !row; ++i) {
            if (!parentContainer.Child(i).IsActive()) row = parentContainer.Child(i).template Get<Row>();
        }
        if (!row) {
            row = SceneObject::CopyOf(rowTemplate, &parentContainer);
            row->Object().SetLocalPosition(Vec3(0));
            row->Object().SetLocalScale(Vec3(1));
        }
        // Puts the row at its place, so that the search for the next index, which starts one
        // further on, passes it by. A row used again is still inactive when returned, and the
        // caller has to activate it.
        if (itemIndex < parentContainer.ChildCount()) row->Object().SetSiblingIndex(itemIndex);
        return *row;
    }

protected:
    void OnUpdate() override;

private:
    void OnHistoryArrived(std::optional<OstrevoConnect::History> history, OstrevoConnect::OstrevoConnectError error,
                          const std::string& message);
    void ListRows(const OstrevoConnect::History& history);
    SceneObject& Content() const { return *ForOrientation(landscapeHistoryContent, portraitHistoryContent); }
    Image& Spinner() const;

    Ref<OstrevoHistoryItem> landscapeHistoryItem, portraitHistoryItem;
    Ref<ScrollView> landscapeHistoryScroll, portraitHistoryScroll;
    Ref<SceneObject> landscapeHistoryContent, portraitHistoryContent;
    Ref<Image> landscapeSpinner, portraitSpinner;
    ColourGradient spinnerGradient;
    float spinRate = 0;
    float colourChangeRate = 0;

    // True from the request to its answer, even if the popup is closed and opened again in
    // between.
    bool _fetchingHistory = false;
    OstrevoSpinner _spinner;

    FIELDS(OstrevoPopup, landscapeHistoryItem, portraitHistoryItem, landscapeHistoryScroll, portraitHistoryScroll,
           landscapeHistoryContent, portraitHistoryContent, landscapeSpinner, portraitSpinner, spinnerGradient,
           spinRate, colourChangeRate)
};

}  // namespace KorvaneOstrevoSDK
