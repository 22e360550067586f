#pragma once

#include "gamedata/GameDefines.h"
#include "platform/object/Component.h"

/// Opens the café that was last played, as soon as it is created.
class FrontEndController final : public Component {
public:
    void OnCreate() override;

private:
    GameDefines::ECafe ChooseCafe() const;

    /// For whoever has never played.
    GameDefines::ECafe _firstPlayCafe = GameDefines::ECafe::VARI_REREDAR;

    FIELDS(Component, _firstPlayCafe)
};
