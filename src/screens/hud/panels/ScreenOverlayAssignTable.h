#pragma once

#include <vector>

#include "core/singletons/WithInstance.h"
#include "screens/ScreenBaseProject.h"

class RichText;
class ScrollView;
class TableAssignButton;
class Tile;

/// Lists the table styles that the café owns, over the page of the table that is to wear one.
class ScreenOverlayAssignTable final : public WithInstance<ScreenOverlayAssignTable, ScreenBaseProject> {
public:
    Ref<Button> _pBtnClose() const { return _btnClose; }
    /// That of the newest style. Every Refresh makes the buttons anew.
    Ref<TableAssignButton> GetFtueMenuAssignButton() const;

    void Refresh();
    void BtnOnClose();
    /// Closes the table's page as well.
    void BtnOnCloseScreenOverlayArea();

protected:
    void OnShowScreen() override;

private:
    Ref<RichText> _headerText;
    Ref<UiRect> _content;
    Ref<ScrollView> _scrollView;
    Ref<Button> _btnClose;

    Ref<Tile> _tile;
    /// Lent by their pool until the next Refresh.
    std::vector<Ref<SceneObject>> _items;

    FIELDS(ScreenBaseProject, _headerText, _content, _scrollView, _btnClose)
    HANDLERS(BtnOnClose, BtnOnCloseScreenOverlayArea)
};
