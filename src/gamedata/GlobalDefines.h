/*
 * Gathers shared constants and stateless helpers in one class whose members are all static, so
 * nothing needs an instance. Saved-value keys, names, limits and "none" values are fixed at
 * compile time, while the animator ids come from calls to Condition::Id and the two amount tables
 * are filled in the source file. The low-memory flag is the only member that changes at run time.
 * The label functions work on those tables and on the unit keys declared here, and each "none"
 * value for a number or text is paired with its own check.
 */
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "core/helpers/InvalidValues.h"
#include "gamedata/GameDefines.h"
#include "platform/animation/Condition.h"
#include "platform/base/Colour.h"
#include "platform/base/Enum.h"
#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/io/DateTime.h"
#include "platform/io/Text.h"

namespace GameDefines {

/// The constants that all of the game shares, and the labels for amounts and durations.
class GlobalDefines {
public:
    // ---- keys of saved values. Their owners join many of them with a café's name or an index.

    static constexpr char SK_MONEY[] = "MONEY";
    // The text, not the constant's name, identifies a saved value. A constant can be renamed
    // freely, but a changed text no longer finds what existing saves hold under the old one. Each
    // text must also stay distinct from the others, or two values would share one entry.
    static constexpr char SK_MONEY_HASH[] = "MH";
    static constexpr char SK_GOLD[] = "GOLD";
    static constexpr char SK_GOLD_HASH[] = "GH";
    // The underscore at the end separates the key from whatever is joined to it: with the index 2
    // this one would read "EXPANSION_2". Dropping it would change every joined key.
    static constexpr char SK_TABLE_ZONE[] = "EXPANSION_";
    static constexpr char SK_CAFE_LAST_SESSION[] = "CAFE_LAST_SESSION_";
    static constexpr char SK_EVENT_TIMERS[] = "EVENT_TIMERS_";
    static constexpr char SK_LAST_SESSION_TIME[] = "LAST_SESSION_TIME";
    static constexpr char SK_INTERSTITIAL_AD[] = "INTERSTITIAL_AD_";
    // The spelling of the text is part of the key, so it has to stay exactly as it is.
    static constexpr char SK_BUFF_MODIFERS[] = "BUFF_MODIFERS_";
    static constexpr char SK_UNLOCK_CAFES[] = "UNLOCK_CAFES_";
    static constexpr char SK_CAFE_EXIT_TIMESTAMPS[] = "CAFE_EXIT_TIMES_";
    static constexpr char SK_HAS_DONE_CAFE_FIRST_VISIT[] = "DONE_CAFE_FIRST_VISIT_";
    static constexpr char SK_LAST_BUTTON_AD_TIME[] = "LAST_BUTTON_AD_TIME";
    static constexpr char SK_BUTTON_ADS_WATCHED[] = "BUTTON_ADS_WATCHED";
    static constexpr char SK_NUM_SESSIONS[] = "NUM_SESSIONS";
    static constexpr char SK_EXPIRED_BUNDLES[] = "EXPIRED_BUNDLES";
    static constexpr char SK_DUE_EXPANSION_OFFER[] = "DUE_EXPANSION_OFFER";
    static constexpr char SK_TOTAL_INTERSTITIALS_SEEN[] = "TOTAL_INTERSTITIALS";
    static constexpr char SK_MONEY_BAGS[] = "MONEY_BAGS_";
    static constexpr char SK_COLLECTION_POINT_MONEY[] = "SK_CPM";
    static constexpr char SK_FOOD_STORE_ITEMS[] = "STORE_FOOD_ITEMS_";
    static constexpr char SK_DRINK_STORE_ITEMS[] = "STORE_DRINK_ITEMS_";
    static constexpr char SK_AREA_ITEM_LEVEL[] = "AREA_ITEM_LEVEL_";
    // Name and text differ widely here and in the next key: the saved entries start with
    // "TILE_UPGRADE_TIER_" and "AREA_ITEM_BOOST_". Search for the text, not the name, when tracing
    // an entry in a save.
    static constexpr char SK_TILE_PURCHASED_ORDER[] = "TILE_UPGRADE_TIER_";
    static constexpr char SK_AREA_BOOST_TIMER[] = "AREA_ITEM_BOOST_";
    static constexpr char SK_COMPLETED_FTUE_MODULES[] = "COMPLETED_MODULES";
    static constexpr char SK_INVENTORY_ITEMS[] = "_RMI_";
    static constexpr char SK_HAS_BOOSTED_CASH[] = "HBC";
    static constexpr char SK_CURRENT_NUM_RESEARCHES[] = "CNR";
    static constexpr char SK_CURRENT_RESEARCHED_ITEM[] = "CRI";
    static constexpr char SK_TOTAL_NUM_TABLES[] = "TNT";
    static constexpr char SK_SERVED_MENU_ITEMS[] = "SMI";
    static constexpr char SK_BUILD_VERSION[] = "BV";
    static constexpr char SK_HAPPINESS_STAGE[] = "HCHS";
    static constexpr char SK_HAPPINESS_VALUE[] = "HCHV";
    static constexpr char SK_HAPPINESS_CLAIMED[] = "HCCR";
    // This text is the previous key's text plus a V. If the two are ever joined with a suffix, a
    // suffix for the shorter one must not begin with V: "HCCR" with "V1" and "HCCRV" with "1"
    // would be the same entry.
    static constexpr char SK_HAPPINESS_CLAIMED_VIP[] = "HCCRV";
    static constexpr char SK_HAPPINESS_VIP_FINAL_REWARD[] = "HCVFR";
    static constexpr char SK_HAPPINESS_CAFE_WAITING_TO_UNLOCK[] = "HCCWTU";
    static constexpr char SK_CARPET_LEVEL[] = "CCL";
    static constexpr char SK_FLOORING_LEVEL[] = "CFL";
    static constexpr char SK_WALLPAPER_LEVEL[] = "CWPL";
    static constexpr char SK_CAFE_NAME[] = "SKCN";
    static constexpr char SK_OFFLINE_EARN_MAX[] = "SKOEM";
    static constexpr char SK_HAS_DONE_RESEARCH[] = "SKHDR";
    static constexpr char SK_SHOW_LAPLAND_EARNINGS[] = "SK_LC_SLE";
    static constexpr char SK_SHOW_LAPLAND_EXPIRED[] = "SK_LC_EXP";
    static constexpr char SK_LAPLAND_EXPIRED_DATE[] = "SK_LC_EXP_D";
    static constexpr char SK_INTERIOR_DESIGN_NEXT_ITEM[] = "SK_ID_NI";
    static constexpr char SK_INTERIOR_DESIGN_CURRENT_ITEM[] = "SK_ID_CI";
    static constexpr char SK_INTERIOR_DESIGN_LEVEL[] = "SK_ID_L";
    static constexpr char SK_CAFE_IDLE_INCOME[] = "SK_CI_I";
    static constexpr char SK_GOAL_DATA[] = "SK_GC_CG";

    // ---- keys that are no longer read or written. A new key must not take one of these texts.

    static constexpr char SK_CAFE_NUM_TABLES[] = "CAFE_NUM_TABLES_";
    // A save may still hold values under these texts, and a new key with the same text would read
    // such a leftover as its own value. The rule covers joined keys too: what counts is the full
    // text after joining, so a new prefix must not be able to grow into one of these.
    static constexpr char SK_IDLE_INCOME_PER_SEC[] = "IDLE_INCOME_PER_SEC_";
    static constexpr char SK_HIGHEST_DRINK_ITEM_SEEN[] = "HIGHEST_DRINK_SEEN_";
    static constexpr char SK_HIGHEST_FOOD_ITEM_SEEN[] = "HIGHEST_FOOD_SEEN_";
    static constexpr char SK_MENU_ITEM_LEVEL[] = "FOOD_ITEM_LEVEL_";
    static constexpr char SK_MEGA_UPGRADE_LEVEL[] = "MEGA_UPGRADE_LEVEL_";
    static constexpr char SK_CAFE_STAFF_IDLE_MONEY_LEVELS[] = "STAFF_IDLE_MONEY_LEVELS_";
    static constexpr char SK_CAFE_STAFF_MOVE_SPEED_LEVELS[] = "STAFF_SPEED_LEVELS_";
    static constexpr char SK_CAFE_STAFF_JOB_SPEED_LEVELS[] = "STAFF_JOB_LEVELS_";
    static constexpr char SK_CAFE_STAFF_AMOUNT_LEVELS[] = "STAFF_AMOUNT_LEVELS_";
    static constexpr char SK_CAFE_STAFF_AMOUNTS[] = "STAFF_AMOUNTS_";
    static constexpr char SK_CAFE_STAFF_CARRY_CAPACITY[] = "STAFF_CARRY_CAPACITY_LEVELS_";
    static constexpr char SK_FTUE_STEP_INDEX[] = "FTUE_STAGE";
    static constexpr char SK_CAFE_DECOR_LEVEL[] = "CAFE_DECOR_LEVEL";
    static constexpr char SK_AB_EXPERIMENT_INDEX[] = "AB_EXPERIMENT_ID_";
    static constexpr char SK_RESTORE_CUSTOMERS_ORDERING[] = "RESTORE_CUSTOMER_ORDER_";
    static constexpr char SK_ADS_REMOVED[] = "IS_ADS_REMOVED";
    static constexpr char SK_FTUE_MODULE[] = "FTUE_MODULE_";
    static constexpr char SK_SAVE_DATA_ID[] = "SAVE_DATA_ID";
    // Easily mistaken for the key of the store's items, which is among the keys in use further up.
    // Check which of the two lists a constant stands in before using it.
    static constexpr char SK_FOOD_STORE_LEVEL[] = "STORE_FOOD_LEVEL_";
    static constexpr char SK_DRINK_STORE_LEVEL[] = "STORE_DRINK_LEVEL_";
    static constexpr char SK_COLLECTED_TABLE_ITEM[] = "_RTI_";
    static constexpr char SK_COLLECTED_FLOOR_ITEM[] = "_RFI_";
    static constexpr char SK_COLLECTED_WALLPAPER_ITEM[] = "_RWPI_";
    static constexpr char SK_ACHIEVEMENT[] = "ACH_";
    static constexpr char SK_DAILY_GOAL_DATE[] = "DAILY_GOAL_DATE";
    static constexpr char SK_CURRENT_DAILY_ACHIEVEMENTS[] = "CDA";
    static constexpr char SK_CURRENT_DAILY_ACHIEVEMENTS_TIMESTAMP[] = "CDATS";

    // ---- scenes, screens and sound groups

    static constexpr char NAME_SCENE_FRONTEND[] = "FrontEnd";
    static constexpr char NAME_SCENE_PROTOTYPE[] = "Game";
    static constexpr char NAME_SCENE_MAP[] = "Map";
    static constexpr char NAME_SCENE_EMPTY[] = "Empty";
    static constexpr char NAME_SCREEN_LOAD_GENERIC[] = "ScreenLoadingGeneric";
    static constexpr char NAME_SCREEN_IN_LEVEL[] = "ScreenInLevel";

    static constexpr char AUDIOGROUP_MUSIC_CAFE[] = "MUSIC_CAFE";
    static constexpr char AUDIOGROUP_SFX_INTERACT[] = "INTERACT";
    static constexpr char AUDIOGROUP_SFX_CASH[] = "CASH";
    static constexpr char AUDIOGROUP_SFX_REWARD[] = "REWARD";
    static constexpr char AUDIOGROUP_SFX_POP[] = "POP";
    static constexpr char AUDIOGROUP_SFX_REVEAL[] = "REVEAL";
    static constexpr char AUDIOGROUP_SFX_ADVISOR[] = "ADVISOR";
    static constexpr char AUDIOGROUP_FIREWORKS[] = "FIREWORKS";
    static constexpr char AUDIOGROUP_SFX_GOAL[] = "GOAL";
    static constexpr char AUDIOGROUP_MEGA_UPGRADE[] = "MEGA_UPGRADE";
    // The text does not follow the constant's name, and it is close to the one for the table's
    // visual upgrade below. Code that passes a group on by its text has to use the constant to
    // avoid mixing them up.
    static constexpr char AUDIOGROUP_AREA_UPGRADE[] = "TABLE_SEAT_UPGRADE";
    static constexpr char AUDIOGROUP_SFX_NOTIFICATION[] = "NOTIFICATION";
    static constexpr char AUDIOGROUP_SFX_MANAGER[] = "MANAGER_NOTIFICATION";
    static constexpr char AUDIOGROUP_SFX_MANAGER_CLOSE[] = "MANAGER_CLOSE";
    static constexpr char AUDIOGROUP_SFX_EXPANSION_UNLOCK[] = "EXPANSION_UNLOCK";
    static constexpr char AUDIOGROUP_TABLE_VISUAL_UPGRADE[] = "TABLE_VISUAL_UPGRADE";

    // ---- resources, countdowns and texts

    static constexpr char PURCHASE_FACADE_BRIDGE_OBJECT_NAME[] = "PurchaseFacadeBridge";
    static constexpr char RESOURCE_FOLDER_ACHIEVEMENTS[] = "Achievements";
    static constexpr char RESOURCE_FOLDER_DAILY_ACHIEVEMENTS[] = "DailyAchievements";
    static constexpr char AUTO_QUEUE_EVENT_ID[] = "AUTO_QUEUE";
    static constexpr char LAPLAND_CAFE_EVENT_ID[] = "LAPLAND_CAFE";
    // This and the next three are lookup keys, not text to show. The duration labels hand them to
    // LocalisationFacade::GetString and put the result straight after the number, so any space
    // between number and unit has to come from the translation.
    static constexpr char LOCALISED_NODE_DAY[] = "SHARED_DAY";
    static constexpr char LOCALISED_NODE_HR[] = "SHARED_HOUR";
    static constexpr char LOCALISED_NODE_MIN_SIN[] = "SHARED_MIN_SINGLE";
    static constexpr char LOCALISED_NODE_SEC_SIN[] = "SHARED_SEC_SINGLE";
    static constexpr char DEFAULT_LANGUAGE[] = "EN";
    static constexpr char EMPTY_STRING[] = "";
    // A reference, so this is the same object as the one in InvalidValues and cannot drift from
    // it. It must stay above the members that are initialised from it further down, because a
    // constexpr static member can use only what is declared before it.
    static constexpr const auto& INVALID_STRING = InvalidValues::INVALID_STRING;
    static constexpr char CLONE_NAME_SUFFIX[] = "(Clone)";
    // Day and month are equal, so the text means the same date whichever of them is read first.
    // Another date would depend on the order that the parser expects.
    static constexpr char XMAS_EXPIRE_DATE[] = "01/01/2021";

    // ---- parameters of the characters' animators

    static inline const int SPEED_STRINGTOHASH = Condition::Id("Speed_f");
    // The id is worked out from the parameter's name once, during static initialisation, and
    // inline makes all files share that one value. The text has to match the parameter in the
    // animator exactly, so renaming a parameter there means changing it here.
    static inline const int EATING_STRINGTOHASH = Condition::Id("IsEating_b");
    static inline const int PAYING_STRINGTOHASH = Condition::Id("IsPaying_b");
    static inline const int SITTING_STRINGTOHASH = Condition::Id("IsSitting_b");
    // The state called working here is driven by the parameter "IsCooking_b".
    static inline const int WORKING_STRINGTOHASH = Condition::Id("IsCooking_b");
    static inline const int ANGRY_STRINGTOHASH = Condition::Id("IsAngry_b");
    static inline const int JUMP_STRINGTOHASH = Condition::Id("Jump_t");
    static inline const int SITTING_ANGRY_INDEX_STRINGTOHASH = Condition::Id("SittingIdleAngerIndex");

    // ---- levels and counts. MAX_TABLE_LEVEL and its like count levels: the highest level is one less.

    static constexpr int MEGA_UPGRADE_STEP = 25;
    // With 475 levels the valid ones run from 0 to 474, so a loop or a bounds check has to use
    // "less than", and a table with one entry per level needs 475 entries. In steps of 25 that
    // makes 19 whole steps.
    static constexpr int MAX_TABLE_LEVEL = 475;
    static constexpr int MAX_BAR_LEVEL = 100;
    static constexpr int MAX_KITCHEN_LEVEL = 100;
    static constexpr int MAX_MANAGEMENT_LEVEL = 100;
    static constexpr int MAX_FRONTOFHOUSE_LEVEL = 100;
    static constexpr int MAX_TABLES_IN_CAFE = 15;
    static constexpr int NUM_DAILY_GOALS = 3;
    static constexpr int RATE_APP_NUM_RESEARCH = 2;
    static constexpr int DECOR_FLOOR_UPGRADE_LEVEL = 1;
    static constexpr int DECOR_WALL_UPGRADE_LEVEL = 2;
    static constexpr int DECOR_PROPS_UPGRADE_LEVEL = 3;
    static constexpr int MAX_DECOR_UPGRADE_LEVEL = 5;
    static constexpr int MAX_STAFF_UPGRADE_LEVEL = 5;
    static constexpr int MAX_STORE_ROOM_LEVEL = 5;
    // The length of both amount tables. It has to equal the number of suffixes that the source
    // file generates, 4 + 4 x 25 = 104: a smaller value would make the fill loop write past the
    // end, and a larger one would leave empty suffixes at the end. Thresholds beyond 1e306 are
    // already infinite, so a larger value would not extend the range of amounts either.
    static constexpr int POWER_MAX = 104;
    static constexpr int DEBUG_TEXT_HIEGHT = 25;

    /// Seconds.
    static constexpr float LAPLAND_FTUE_DELAY = 120;
    /// Degrees a second.
    static constexpr float SPEED_SPIN_LOADERS = 270;
    static constexpr float QUARTER = 0.25f;
    static constexpr float HALF = 0.5f;
    static constexpr float THREE_QUARTERS = 0.75f;
    // The float literal matters: with two integers the division would give 0.
    static constexpr float THIRD = 1.0f / 3;
    static constexpr float TWO_THIRDS = 2.0f / 3;
    // A factor to multiply by: 2500 milliseconds x 0.001 = 2.5 seconds.
    static constexpr float SECONDS_MILI_TO_WHOLE = 0.001f;

    /// The order of every loop over the cafés.
    static constexpr std::array CAFES{ECafe::VARI_REREDAR, ECafe::GOLDEN_DRAGON, ECafe::MEXICAN, ECafe::LAPLAND};

    // ---- values that stand for "none"

    static constexpr int INVALID_INT = InvalidValues::INVALID_INT;
    static constexpr unsigned INVALID_UID = InvalidValues::INVALID_UID;
    // Ids and indexes use -1, while INVALID_INT has its value from InvalidValues. Test each kind
    // with its own check rather than with IsValidInt.
    static constexpr int INVALID_ID = -1;
    static constexpr int INVALID_INDEX = -1;
    static constexpr float INVALID_FLOAT = InvalidValues::INVALID_FLOAT;
    // An ordinary finite position, so arithmetic on it raises no alarm. Compare with the constant
    // before using a vector that may be unset.
    static constexpr Vec2 INVALID_VECTOR_2{9.666f, 9.666f};
    static constexpr Vec3 INVALID_VECTOR_3{9.666f, 9.666f, 9.666f};

    // Compares the characters, not the address, so a copy of INVALID_STRING is recognised as well.
    static bool IsValidString(std::string_view text) { return text != INVALID_STRING; }
    static bool IsValidInt(int n) { return n != INVALID_INT; }
    static bool IsValidId(int n) { return n != INVALID_ID; }
    // Only -1 is turned down. Other negative numbers and indexes past the end pass, so this does
    // not replace a bounds check.
    static bool IsValidIndex(int n) { return n != INVALID_INDEX; }
    // An exact comparison: the marker must be stored and passed on unchanged, since a value that
    // went through arithmetic may no longer equal it. NaN counts as valid, because it is unequal
    // to everything.
    static bool IsValidFloat(float f) { return f != INVALID_FLOAT; }

    // ---- labels

    static constexpr Colour NUMBERSUFFIXCOLOR{0.953f, 0.816f, 0.412f, 1};
    /// From a million on, one for every three digits: M, B, T, Q, then AA to DZ without a W.
    static const std::array<std::string, POWER_MAX> MONEY_SUFFIX;

    /// "999,999", and from a million on "1.00M" as rich text, with the suffix in the given colour.
    static std::string DoubleToFormattedString(double value, Colour valueColour, bool useShortFormat = false,
                                               bool useDecimalUnderThousand = false, int decimalPlaces = 2);
    /// The amount that DoubleToFormattedString's figures stand for.
    static double RoundAsShown(double value);
    /// The largest three units at most: "1d 0h 05m ", "2h 05m 09s", "5m 09s", "09s".
    static std::string TimeSpanToFormattedString(TimeSpan timeSpan);
    /// Hours and minutes only, each where it is not 0.
    static std::string TimeSpanToFormattedStringStripped(TimeSpan timeSpan);
    static std::string GetAdButtonText();

    // ---- switches and small helpers

    static constexpr bool _killSwitchRaised = false;
    // A compile-time constant like the one above, so nothing can raise either at run time, and a
    // branch that tests one is decided when the program is built.
    static constexpr bool _minVersionWrong = false;
    // This and the next two hold the "none" text, so IsValidString answers false for them. Check
    // them with it before opening or showing one.
    static constexpr std::string_view _urlPrivacy = INVALID_STRING;
    static constexpr std::string_view _urlCookies = INVALID_STRING;
    static constexpr std::string_view _exitAppMessage = INVALID_STRING;

    static bool _pUseLowMemGameplay() { return _lowMemGameplay; }
    // Shares its name with the getter: a call with an argument writes, one without reads. The flag
    // is static, so a change applies to the whole game at once.
    static void _pUseLowMemGameplay(bool value) { _lowMemGameplay = value; }
    static constexpr bool _pProjectHasMpSupport() { return false; }

    // Takes a copy, so the caller's string stays as it was. Only the space character goes; tabs
    // and line breaks remain.
    static std::string RemoveSpaces(std::string text);
    // The tolerance is absolute and does not grow with the values. From 131,072 up, neighbouring
    // floats lie more than 0.01 apart, so with the default only equal values pass there.
    static bool IsApproximately(float a, float b, float tolerance = 0.01f);
    // Tests each axis by itself, not the distance: points that differ by 0.009 on all three axes
    // pass with the default, although they are about 0.0156 apart.
    static bool IsApproximately(Vec3 a, Vec3 b, float tolerance = 0.01f);
    /// In any mix of cases. The value 0 for a text that names no member.
    template <NamedEnum T>
    static T ParseEnum(std::string_view text) {
        // The first match in table order wins.
        for (const EnumTable::Member& member : TableOf<T>().Members()) {
            if (Text::IsSameWord(member.text, text)) return static_cast<T>(member.value);
        }
        // The caller cannot tell this from a text that names the member with the value 0. Where
        // the difference matters, look the text up in the table first.
        return T{};
    }

private:
    /// 1e3, 1e6, 1e9 and so on; the last ones are infinite.
    static const std::array<double, POWER_MAX> _moneyThresholdValues;
    static inline PerRun<bool> _lowMemGameplay;
};

}  // namespace GameDefines

using GameDefines::GlobalDefines;
