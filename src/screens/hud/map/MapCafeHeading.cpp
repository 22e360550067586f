#include "screens/hud/map/MapCafeHeading.h"

#include "flow/map/CafeOnMap.h"
#include "flow/map/MapController.h"
#include "gamedata/CafeData.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "screens/CafeAwnings.h"
#include "screens/Elements.h"
#include "ui/PlainText.h"

REGISTER(MapCafeHeading)

void MapCafeHeading::OnEnable() {
    Component::OnEnable();
    const Ref<CafeOnMap> marker = MapController::_pFocusedCafe();
    const Ref<CafeData> data = marker ? CafeData::LoadCafeData(marker->_pCafe()) : Ref<CafeData>();
    if (!data) return;
    _picture->SetSprite(data->_pCafeRender());
    _nameText->SetText(AsPlainText(data->_pName()));
    _mottoText->SetText(Elements::Localised(data->_pNameNode() + "_MOTTO"));
    CafeAwnings::Use(data->_pCafe());
}
