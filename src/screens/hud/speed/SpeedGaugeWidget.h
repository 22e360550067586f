#pragma once

#include <array>
#include <optional>
#include <string_view>
#include <vector>

#include "gamedata/GameDefines.h"
#include "platform/object/Component.h"
#include "platform/ui/RichText.h"

class Animator;

/// What the two faces of the café's speed gauge share: the level as a text, and the pulse during rush hour.
class SpeedGaugeWidget : public Component {
public:
    void OnCreate() override;

protected:
    /// No lesson forbids it, and it is not rush hour.
    static bool CanBeCharged();
    /// The gauge's level. None without the text, without a gauge, or for a level that has no text.
    static std::optional<std::size_t> ShowableLevel(const Ref<RichText>& levelText);
    /// False, and nothing changes, when this level shows already.
    bool ChangeLevel(std::size_t level, RichText& levelText);
    void AnimateTap();

private:
    static const int ANIMATOR_ID_TAP_HASH, ANIMATOR_ID_TAP_PULSE;
    static constexpr std::array<std::string_view, 5> _speedTextLookup{"x1", "x2", "x3", "x4", "x5"};

    void OnRushHourModifier(bool isRushHour);
    void OnExitCafe(GameDefines::ECafe) { OnRushHourModifier(false); }

    /// By level.
    std::vector<TextMaterial> _textMaterials;
    Ref<Animator> _animator;
    std::size_t _currentLevel = 0;

    FIELDS(Component, _textMaterials, _animator)
};
