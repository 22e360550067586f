#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "platform/frame/Routine.h"
#include "platform/ui/Sprite.h"
#include "screens/ScreenBaseProject.h"

class CafeItemCard;
class ClipPlayer;
class Image;
class RichText;
class ScreenInOutAnimation;
class ScrollView;
class Slider;

/// The café's menu: a card for every dish and drink, face down until it is discovered, and the stars that they earn.
class ScreenOverlayCafeMenu final : public WithInstance<ScreenOverlayCafeMenu, ScreenBaseProject> {
public:
    Ref<Button> _pCloseButton() const { return _closeButton; }

    void OnBtnClose();
    void CloseScreen();

    /// The stars are filled one by one, after a moment.
    void SetStarRating();
    void SetNextStarProgress();
    void SetIncomeBonusText();

    void OnCreate() override;

private:
    /// So many are made with the screen. A longer menu gets more when it is shown.
    static constexpr std::size_t MAX_CARDS = 40;
    static constexpr std::string_view ANIM_IN = "ScreenInBottom";
    static constexpr std::string_view ANIM_OUT = "ScreenOutBottom";
    static constexpr char LOCALISED_NODE_UNLOCKED_DISH[] = "CAFE_MENU_UNLOCKED_TITLE";
    static constexpr char LOCALISED_NODE_NEXT_STAR[] = "CAFE_MENU_NEXT_EARNINGS_DESC";
    static constexpr char LOCALISED_NODE_NEXT_STAR_SINGLE[] = "CAFE_MENU_NEXT_EARNINGS_DESC_SINGLE";
    static constexpr char LOCALISED_NODE_ALL_DISH_UNLOCK[] = "CAFE_MENU_ALL_UNLOCKED";
    static constexpr char LOCALISED_NODE_EARNINGS[] = "SHARED_EARNINGS";

    void OnShowScreen() override;
    void MakeCards(std::size_t count);
    void ShowDishes();
    Routine FillStars(int rating);

    Ref<ClipPlayer> _anim;
    Ref<RichText> _txtRestaurant, _txtUnlockedDishes;
    Ref<Image> _imgRestaurantFlag, _imgRestaurant;
    Ref<SceneObject> _transContent;
    Ref<SceneObject> _prefabCafeItemCard;
    Ref<ScrollView> _scrollRect;
    Ref<UiRect> _contentRect;
    std::vector<Ref<Image>> _stars;
    Sprite _starFullSprite, _starEmptySprite;
    Ref<RichText> _txtStarProgress;
    Ref<Slider> _starProgressBar;
    Ref<RichText> _txtCurrentIncomeBonus, _txtNextIncomeBonus;
    Ref<Button> _closeButton;

    std::vector<Ref<CafeItemCard>> _cafeItemCards;
    Ref<ScreenInOutAnimation> _screenAnimation;
    bool _isComplete = false;

    FIELDS(ScreenBaseProject, _anim, _txtRestaurant, _txtUnlockedDishes, _imgRestaurantFlag, _imgRestaurant,
           _transContent, _prefabCafeItemCard, _scrollRect, _contentRect, _stars, _starFullSprite, _starEmptySprite,
           _txtStarProgress, _starProgressBar, _txtCurrentIncomeBonus, _txtNextIncomeBonus, _closeButton)
    HANDLERS(OnBtnClose)
};
