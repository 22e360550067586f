/*
 * Checks what the save code gives back once a run has ended and the next one reads the stored
 * preferences. The fixture gives each test an empty folder; a value goes in through SaveManager,
 * Restart flushes and ends the run, and the following load has to find it in the file. Where a
 * test calls Run::End directly, the flush is left out on purpose or was asked for by the save
 * itself. Other tests damage the file by hand, choose a backend through an asset, or use player
 * slots, which share one Preferences under prefixed keys.
 */
#include "persistence/SaveManager.h"

#include <limits>

#include "StoreTest.h"
#include "persistence/DevicePrefsUtils.h"
#include "persistence/ISaveDataFacadeSettings.h"
#include "persistence/SaveDataBackend_DevicePrefs.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"

namespace {
using TovixEngine::SaveData::SaveDataFacade;

class SaveManagerTest : public StoreTest {
protected:
    /// Saved, and read by the next run.
    template <class T>
    static T Returned(const T& value) {
        SaveManager::SaveField("K", value);
        Restart();
        const T result = SaveManager::LoadField<T>("K");
        // Forgets the type along with the value: the next caller may save another type under the
        // same key, and that would log a mismatch, which the test's last check on the log would
        // catch.
        SaveManager::DeleteKey("K");
        return result;
    }
    template <class T>
    static void ExpectReturned(std::initializer_list<T> values) {
        // Compared exactly, floating-point values too, so the stored text has to carry enough
        // digits to give the same number again.
        for (const T& value : values) EXPECT_EQ(Returned(value), value);
    }
    static constexpr DateTime LAST = DateTime(std::numeric_limits<long long>::max());
};

TEST_F(SaveManagerTest, GivesEveryValueBackInTheNextRun) {
    ExpectReturned<std::string>({"", "a;b:c|d=\n\"", "{\"a\":[1,2]}", " кафе 🍰 ", std::string(100000, 'x')});
    ExpectReturned<bool>({true, false});
    ExpectReturned<int>({std::numeric_limits<int>::min(), 0, std::numeric_limits<int>::max()});
    ExpectReturned<long long>({std::numeric_limits<long long>::min(), std::numeric_limits<long long>::max()});
    // 1e-45f becomes the smallest float above zero, and a third has no finite decimal form: both
    // are lost if the text is rounded too early.
    ExpectReturned<float>({0.1f, -1.0f / 3, 1e-45f, std::numeric_limits<float>::max()});
    ExpectReturned<double>({0.0, 12345678.9, -1e-300, 1.23456789012345e300, std::numeric_limits<double>::max(),
                            std::numeric_limits<double>::lowest()});
    // Doubles are not kept to the last bit: the sum is 0.30000000000000004 and returns as 0.3. The
    // largest and lowest double still have to come back exactly, although rounding them to 15
    // digits would carry them out of range.
    EXPECT_EQ(Returned(0.1 + 0.2), 0.3);
    ExpectReturned<DateTime>({DateTime(), DateTime::Of(2024, 2, 29, 23, 59, 59)});
    // The last possible time may lose a fraction of a second on its way, hence a difference and
    // not equality.
    EXPECT_LT(LAST - Returned(LAST), TimeSpan::FromSeconds(1));
    EXPECT_EQ(_log.Problems(), "");
}

TEST_F(SaveManagerTest, HasDefaultsForWhatIsMissing) {
    const DateTime now = DateTime::Of(2026, 12, 18, 14, 5, 9).ToUtc();
    // A missing date loads as the present moment, so the clock has to stand still for the
    // comparison. It gives UTC, while the loaded value is in local time.
    DateTime::UseClock([=] { return now; });
    EXPECT_EQ(SaveManager::LoadField<std::string>("K"), "");
    EXPECT_FALSE(SaveManager::LoadField<bool>("K"));
    EXPECT_EQ(SaveManager::LoadField<double>("K"), 0);
    EXPECT_EQ(SaveManager::LoadField<DateTime>("K"), now.ToLocal());
    // Loading a default must not create the key.
    EXPECT_FALSE(SaveManager::HasKey("K"));
}

TEST_F(SaveManagerTest, LastsFromTheFlushOn) {
    SaveManager::SaveField("A", 1);
    Run::End();  // without the flush of a pause
    EXPECT_EQ(SaveManager::LoadField<int>("A"), 0);
    SaveManager::SaveField("A", 1);
    // The third argument writes at once, and A, saved just before without it, goes along into the
    // file.
    SaveManager::SaveField("B", "forced", true);
    Run::End();
    EXPECT_EQ(SaveManager::LoadField<int>("A"), 1);
    EXPECT_EQ(SaveManager::LoadField<std::string>("B"), "forced");
}

TEST_F(SaveManagerTest, AnUnreadableEntryCostsThatEntryAlone) {
    for (int i = 0; i < 20; ++i) SaveManager::SaveField(fmt::format("COUNT_{}", i), i + 1);
    SaveManager::SaveField("MONEY", 1234.5);
    SaveManager::SaveAll();
    std::string text = *Files::Read(_folder / "preferences.txt");
    // The key also stands in the stored list of keys and types; with "int" in front, the search
    // finds the entry itself.
    text.replace(text.find("int COUNT_7"), 9, "\x01\xFF\0#=;:\n ");
    text.replace(text.find("1234.5"), 6, "12e,5x");
    Files::Write(_folder / "preferences.txt", text);
    // Without the spare copy, the damaged file is the one left to read.
    std::filesystem::remove(_folder / "preferences.spare.txt");
    Run::End();
    for (int i = 0; i < 20; ++i) {
        // COUNT_i holds i + 1 and so is never 0; a 0 can only be the default for the entry that
        // was spoilt.
        EXPECT_EQ(SaveManager::LoadField<int>(fmt::format("COUNT_{}", i)), i == 7 ? 0 : i + 1);
    }
    EXPECT_EQ(SaveManager::LoadField<double>("MONEY"), 0);
    SaveManager::SaveField("MONEY", 5.0);
    Restart();
    EXPECT_EQ(SaveManager::LoadField<double>("MONEY"), 5.0);
}

TEST_F(SaveManagerTest, TakesAnotherTypeWithOneError) {
    SaveManager::SaveField("K", 5);
    SaveManager::SaveField("K", "5");
    EXPECT_EQ(_log.Problems(),
              "[SaveDataGroup(global)] EnsureKeyData: Value type mismatch for key: K(INT != STRING)\n");
    // The list names itself first. K appears once, with its new type: the mismatch is logged, yet
    // the later value wins.
    EXPECT_EQ(Preferences::GetText("SDGKLK"), "SDGKLK:STRING;K:STRING");
    EXPECT_EQ(SaveManager::LoadField<std::string>("K"), "5");
}

TEST_F(SaveManagerTest, DeletesAllThatWasSavedThroughIt) {
    int calls = 0;
    // Adds 1 if the key is already gone when the event comes and 100 if it is still there, so a
    // total of 1 means one call, after the deletion.
    SaveManager::_OnDeleteSave->Add(Owner(), [&] { calls += SaveManager::HasKey("K") ? 100 : 1; });
    SaveManager::SaveField("K", 5);
    // Written past SaveManager, so the deletion has to spare it.
    TovixEngine::DevicePrefsUtils::SetBool("CONSENT", true);
    SaveManager::DeleteAllData();
    EXPECT_EQ(calls, 1);
    EXPECT_TRUE(Preferences::HasKey("CONSENT"));
}

struct RefusingBackend final : TovixEngine::SaveData::SaveDataBackend_DevicePrefs {
    bool Save() override { return false; }
};

class RefusingSettings final : public DataAsset, public TovixEngine::SaveData::ISaveDataFacadeSettings {
    std::shared_ptr<TovixEngine::ISaveDataBackend> _pDefaultBackend() const override {
        return std::make_shared<RefusingBackend>();
    }
    FIELDS(DataAsset)
};
REGISTER(RefusingSettings)

TEST_F(SaveManagerTest, SettingsChooseTheBackend) {
    Files::Write(_folder / "assets/SaveDataFacadeSettings.json", R"({"class": "RefusingSettings"})");
    Resources::AddFolder(_folder);
    // The false of RefusingBackend::Save has to come up through SaveAll, which shows that the
    // backend of the asset is in use. A refusal is not logged.
    EXPECT_FALSE(SaveManager::SaveAll());
    EXPECT_EQ(_log.Problems(), "");
}

TEST_F(SaveManagerTest, KeepsPlayersApart) {
    EXPECT_EQ(SaveDataFacade::_pActiveUserDataSlotIdx(), -1);
    // No slot is chosen yet and the index is -1, but the value lands in slot 0, under user0_K.
    SaveDataFacade::_pUserData()->SetInt("K", 1);
    SaveDataFacade::_pActiveUserDataSlotIdx(3);
    SaveDataFacade::_pUserData()->SetInt("K", 2);
    SaveManager::SaveField("K", 3);
    // Three stores hold the same key: 1 * 100 + 2 * 10 + 3 = 123.
    EXPECT_EQ(Preferences::GetInt("user0_K") * 100 + Preferences::GetInt("user3_K") * 10 + Preferences::GetInt("K"),
              123);

    // Removing a slot takes it out of the facade but leaves its stored values: once added again,
    // it is the active one at once and K is still 2.
    SaveDataFacade::RemoveUserDataSlot(3);
    EXPECT_FALSE(SaveDataFacade::HasUserDataInSlot(3));
    EXPECT_FALSE(SaveDataFacade::_pUserData());
    SaveDataFacade::AddUserDataSlot(3);
    EXPECT_EQ(SaveDataFacade::_pUserData()->GetInt("K", 0), 2);
    // A negative index means no player, and reads back as -1 whatever the number was.
    SaveDataFacade::SetActiveUserDataSlot(-7);
    EXPECT_FALSE(SaveDataFacade::_pUserData());
    EXPECT_EQ(SaveDataFacade::_pActiveUserDataSlotIdx(), -1);
}
}  // namespace
