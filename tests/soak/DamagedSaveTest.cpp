/*
 * Damages one saved value at a time and checks that the game still opens, plays on and loses
 * little else. The fixture makes a rich save and keeps it in memory; PutOnDisk writes it out again
 * with one value removed or replaced. A child process then opens the game, compares its findings
 * with those of an undamaged start in the same café, and lets a robot play. The undamaged findings
 * are made in the parent before the fork, so the child has them in its copy of the memory.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <map>
#include <regex>
#include <stdexcept>
#include <string>
#include <vector>

#include "gamedata/GlobalDefines.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "services/purchasing/ProjectPurchaseFacade.h"
#include "tests/robot/Robot.h"
#include "tests/soak/Belongings.h"
#include "tests/soak/CarelessHand.h"
#include "tests/soak/ChildProcess.h"
#include "tests/soak/Damages.h"
#include "tests/soak/RichSave.h"
#include "tests/soak/Trial.h"
#include "tests/support/GameRun.h"

namespace {
using Product = PurchaseFacadeBridge::EPurchaseItemId;

/// A saved value, and those that are worked out from it. Patterns for whole keys.
constexpr std::pair<const char*, const char*> FOLLOWS_FROM[] = {
    {".*", "SDGKLK|StoreIAPManager|.*SK_CI_I|UNCLAIMED_OFFLINE.*"},
    {".*STORE_ROOM|LAST_SESSION_TIME", "EVENT_TIMERS_"},
    {"EVENT_TIMERS_|LAST_SESSION_TIME", "CASH_BOOST_AT_EXIT_.*"},
    {"BUFF_MODIFERS_", "MOD_.*"},
    {"EXPANSION_.*", ".* table .*"},
    {"UNLOCK_CAFES_", ".* unlocked.*"},
    {"PENDING_BUNDLES", "GOLD"},
    {"sfv_1", "SOUND_MV"},
    {"SSF_ACT", "ADF_NIT|NUM_SESSIONS|PANF_TSP|SSF_.*"},
};

class DamagedSaveTest : public testing::Test {
protected:
    /// What a run finds as its café opens.
    struct Findings {
        // As read back from the file after a save, not as the game holds it in memory.
        PreferenceMap saved;
        Belongings::Counts belongings;
    };

    DamagedSaveTest() {
        RichSave::MakeOn(device);
        richDisk = device.ReadDisk();
        richSave = ReadSave();
        // All starts take place at this same moment, so that values which depend on the time can
        // be compared between runs.
        startTime = device.now + TimeSpan::FromSeconds(30);
    }

    Files::Path SaveFile() const { return device.folder / "preferences.txt"; }

    PreferenceMap ReadSave() const {
        PreferenceMap saved;
        PreferencesText::Read(*Files::Read(SaveFile()), saved);
        return saved;
    }

    /// A café's values are read as it opens.
    static std::string CafeOf(const Damage& damage) {
        // The description is searched and not only the key, so a café that is named in the damaged
        // field counts too.
        for (const GameDefines::ECafe cafe : GlobalDefines::CAFES) {
            if (damage.description.find(EnumText(cafe)) != std::string::npos) return EnumText(cafe);
        }
        // A value that names no café is tried in this one.
        return EnumText(GameDefines::ECafe::VARI_REREDAR);
    }

    // Begins with the rich save again, so that damages do not add up from run to run. Without a
    // damage only the café is set. A damage without a value leaves its key erased.
    void PutOnDisk(const std::string& cafe, const Damage* damage) {
        PreferenceMap save = richSave;
        save[GlobalDefines::SK_CAFE_LAST_SESSION] = cafe;
        if (damage) save.erase(damage->key);
        if (damage && damage->value) save[damage->key] = *damage->value;
        TestDevice::Disk disk = richDisk;
        disk[SaveFile()] = PreferencesText::Write(save);
        device.WriteDisk(disk);
        device.now = startTime;
    }

    Findings Open(GameRun& game) const {
        if (!game.app.RunUntil([] { return Trial::IsCafeOpen() && Belongings::AreLoaded(); }))
            throw std::runtime_error("the game does not start");
        // Until the store has answered.
        game.app.RunFor(1);
        // ReadSave looks at the file, so what the game holds must be written first.
        OnApplicationPauseManager::SaveNow();
        Findings findings{ReadSave(), Belongings::Things()};
        findings.belongings.merge(Belongings::Balances());
        for (const auto& [name, value] : TableOf<Product>().Members()) {
            const auto product = static_cast<Product>(value);
            if (product != Product::NULL_)
                findings.belongings["bought " + std::string(name)] = ProjectPurchaseFacade::HasPurchased(product);
        }
        return findings;
    }

    // Starts the game once for each café and keeps the result. That game is gone at the end of the
    // block, as none may be running when a child is forked. The reference stays valid while other
    // cafés are added, since a map does not move its entries.
    const Findings& SoundFindingsIn(const std::string& cafe) {
        if (!soundFindings.contains(cafe)) {
            PutOnDisk(cafe, nullptr);
            GameRun game(device, {540, 960}, &RichSave::SetSeason);
            soundFindings[cafe] = Open(game);
        }
        return soundFindings[cafe];
    }

    // ---- in the child

    static bool Follows(const std::string& key, const Damage& damage) {
        // Both patterns must match from end to end: damage to sfv_1 excuses a change of SOUND_MV,
        // but not of a longer key that begins with it. Descriptions of changed belongings are
        // tested in the same way as keys.
        return std::ranges::any_of(FOLLOWS_FROM, [&](const auto& rule) {
            return std::regex_match(damage.key, std::regex(rule.first)) &&
                   std::regex_match(key, std::regex(rule.second));
        });
    }

    // Looks in the saved text for the sound entries, wherever they now stand. One may be gone, the
    // damaged one. If b in a~b~c was replaced by -7, then a~-7~c passes with one entry lost, while
    // a alone is a fault, because b and c are both lost.
    static void CheckOtherEntries(const Preference& sound, const PreferenceMap& saved, const Damage& damage) {
        const auto now = saved.find(damage.key);
        const std::string text = now == saved.end() ? "" : std::get<std::string>(now->second);
        std::vector<std::string_view> lost = Damage::EntriesOf(std::get<std::string>(sound));
        std::erase_if(lost, [&](std::string_view entry) { return text.find(entry) != text.npos; });
        if (lost.size() > 1) ChildProcess::TellFault(fmt::format("{} entries are lost: {:.200}", lost.size(), text));
    }

    // Goes through the keys of the sound save, so a key that is new in the damaged run is not a
    // fault. The damaged key is left out, except that the neighbours of a single damaged field are
    // checked.
    static void CheckLosses(const Findings& sound, const Findings& found, const Damage& damage) {
        for (const auto& [key, value] : sound.saved) {
            if (key == damage.key) {
                if (damage.isOfOneField) CheckOtherEntries(value, found.saved, damage);
            } else if ((!found.saved.contains(key) || found.saved.at(key) != value) && !Follows(key, damage)) {
                ChildProcess::TellFault(key + " has changed with it");
            }
        }
        std::vector<std::string> changes = Belongings::Differences(sound.belongings, found.belongings);
        std::erase_if(changes, [&](const std::string& change) { return Follows(change, damage); });
        // One change that no rule excuses is let through, as the damaged value may itself be a
        // belonging. A second one is a fault.
        if (changes.size() > 1)
            ChildProcess::TellFault(
                fmt::format("{} belongings have changed, such as {}", changes.size(), changes.back()));
    }

    static void CheckBalances() {
        for (const auto& [name, count] : Belongings::Balances()) {
            // NaN fails the comparison with 0 and is told as well, like an infinite or a negative
            // count.
            if (!(count >= 0 && std::isfinite(count))) ChildProcess::TellFault(fmt::format("{} is {}", name, count));
        }
    }

    // Runs in the child. The losses are compared directly after the opening, before the robot
    // changes what the player has.
    void StartAndPlay(const Damage& damage, const Findings& sound) {
        GameRun game(device, {540, 960}, &RichSave::SetSeason);
        CheckLosses(sound, Open(game), damage);
        CheckBalances();
        // The damage may be reported as it is found.
        for (const std::string& error : Trial::TakeErrors(game)) {
            if (!error.starts_with("error")) ChildProcess::TellFault(error);
        }

        Robot robot(game, {.watchesAdverts = true});
        if (!robot.Play(15)) ChildProcess::TellFault(robot.Trouble());
        if (const std::string harm = CarelessHand(game, 1).FindDamage(); !harm.empty()) ChildProcess::TellFault(harm);
        game.StayAway(600);
        game.app.RunFor(0.5);
        // Checked again, since a bad value may only do harm once the robot has played and time has
        // passed away from the game.
        CheckBalances();
        // Here no error is excused, not even one that begins with "error".
        const std::vector<std::string> errors = Trial::TakeErrors(game);
        if (!errors.empty()) ChildProcess::TellFault(errors.front());
        game.AllowErrors();
    }

    TestDevice device;
    TestDevice::Disk richDisk;
    PreferenceMap richSave;
    DateTime startTime;
    std::map<std::string, Findings> soundFindings;
};

TEST_F(DamagedSaveTest, TheGameStartsAndPlaysAndOnlyThatValueIsLost) {
    const char* only = std::getenv("SOAK_ONLY");
    // An empty pattern is found in all descriptions, so without SOAK_ONLY nothing is left out.
    const std::regex wanted(only ? only : "");
    std::vector<Damage> damages;
    for (const auto& [key, value] : richSave) {
        for (const Damage& damage : Damage::AllOf(key, value)) {
            if (std::regex_search(damage.description, wanted)) damages.push_back(damage);
        }
    }

    // By default this gives about three runs spread over the list: 100 damages make a stride of
    // 100 / 3 + 1 = 34, and so the indices 0, 34 and 68. The added 1 keeps the stride above zero
    // for a short list. FIRST counts from 1.
    const std::size_t stride = Trial::Setting("STRIDE", static_cast<int>(damages.size() / 3) + 1);
    int runs = 0;
    for (std::size_t i = Trial::Setting("FIRST", 1) - 1; i < damages.size(); i += stride, ++runs) {
        const Damage& damage = damages[i];
        const Findings& sound = SoundFindingsIn(CafeOf(damage));
        // Must follow SoundFindingsIn, which may have put an undamaged save on the disk and opened
        // a game on it.
        PutOnDisk(CafeOf(damage), &damage);
        EXPECT_THAT(ChildProcess::Run([&] { StartAndPlay(damage, sound); }).faults, testing::IsEmpty())
            << damage.description;
    }
    Trial::Report(fmt::format("values: {} of the {} damages to {} values", runs, damages.size(), richSave.size()));
}

TEST_F(DamagedSaveTest, NothingIsLostWhenOnlyTheSpareCopyIsThere) {
    const std::string cafe = EnumText(GameDefines::ECafe::VARI_REREDAR);
    const Findings& sound = SoundFindingsIn(cafe);
    PutOnDisk(cafe, nullptr);
    // Replaces a spare copy if the disk has one, so the spare holds the chosen café too.
    std::filesystem::rename(SaveFile(), device.folder / "preferences.spare.txt");
    // An empty damage has an empty key, which only the first rule in FOLLOWS_FROM matches. So just
    // the values that may differ after any damage are excused.
    EXPECT_THAT(ChildProcess::Run([&] { StartAndPlay({}, sound); }).faults, testing::IsEmpty());
}

}  // namespace
