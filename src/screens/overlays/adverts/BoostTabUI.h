#pragma once

#include "gamedata/GameDefines.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"

/// A tab at the HUD's edge that offers a boost for an advert.
class BoostTabUI final : public Component {
public:
    GameDefines::EBoostType _pType() const { return _type; }

    void Initialise() {}                              // TODO
    void Show() {}                                    // TODO
    void Hide(Callback<> /*onHideComplete*/ = {}) {}  // TODO

private:
    GameDefines::EBoostType _type = GameDefines::EBoostType::SPEED_BOOST;

    FIELDS(Component, _type)
};
