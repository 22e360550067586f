#pragma once

#include "platform/base/Colour.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class Button;
class ClipPlayer;
class Image;
class RichText;
class TableItem;
class Tile;

/// One style in the list of ScreenOverlayAssignTable. A press puts it on the café's current table.
class TableAssignButton final : public Component {
public:
    static inline PerRun<Event<>> _OnAssigned;

    Ref<Button> _pButton() const;
    void Setup(Ref<TableItem> item);
    void BtnOnPressed();

private:
    /// These two mark the style that the table has, _useObj the others.
    Ref<SceneObject> _assignObj, _tickObj, _useObj;
    Ref<Image> _image, _buttonImage, _backgroundImg;
    Ref<RichText> _name;
    Ref<ClipPlayer> _animation;
    Colour _defaultSlotColour, _selectedSlotColour;

    Ref<TableItem> _tableData;
    Ref<Tile> _tile;

    FIELDS(Component, _assignObj, _tickObj, _useObj, _image, _buttonImage, _backgroundImg, _name, _animation,
           _defaultSlotColour, _selectedSlotColour)
    HANDLERS(BtnOnPressed)
};
