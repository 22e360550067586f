/*
 * Checks a group of saved values that keeps a list of its own keys and their types in the store,
 * under SDGKLK. The list lets a group delete its values without touching foreign ones, and it is
 * read when a backend is set. Recorder notes writes in the order they reach the store, so the
 * tests can tell when the list is rewritten and when only a value is. Other tests cover damaged
 * lists, a group without a backend, and carrying all values as text.
 */
#include "persistence/SaveDataGroup.h"

#include "StoreTest.h"
#include "persistence/SaveDataBackend_DevicePrefs.h"
#include "platform/base/Random.h"

namespace {
using namespace TovixEngine::SaveData;
using testing::ElementsAre;
using testing::IsEmpty;

/// Notes what reaches the store.
class Recorder : public SaveDataBackend_DevicePrefs {
public:
    void SetInt(std::string_view key, int value) override {
        // Noted before it is passed on, so the notes follow the order of the calls.
        _writes.push_back(fmt::format("{}={}", key, value));
        SaveDataBackend_DevicePrefs::SetInt(key, value);
    }
    void SetString(std::string_view key, std::string_view value) override {
        _writes.push_back(fmt::format("{}={}", key, value));
        SaveDataBackend_DevicePrefs::SetString(key, value);
    }
    bool Save() override {
        // Noted only; the values themselves have already been passed on.
        _writes.push_back("saved");
        return true;
    }

    // Empties the notes as well, so each check sees only what was written since the last one.
    std::vector<std::string> TakeWrites() { return std::exchange(_writes, {}); }

private:
    std::vector<std::string> _writes;
};

class SaveDataGroupTest : public StoreTest {
protected:
    /// A group as the next start of the app makes it.
    SaveDataGroup& StartWith(std::string_view keyList) {
        // Goes straight to Preferences, past the Recorder, so preparing a test leaves no notes.
        Preferences::DeleteKey("SDGKLK");
        if (!keyList.empty()) Preferences::SetText("SDGKLK", keyList);
        _group = std::make_unique<SaveDataGroup>();
        // Reads the stored list, which must therefore be in place before this call.
        _group->SetBackend(_store);
        return *_group;
    }
    std::vector<std::string> Writes() { return _store->TakeWrites(); }

    std::shared_ptr<Recorder> _store = std::make_shared<Recorder>();
    std::unique_ptr<SaveDataGroup> _group;
};

TEST_F(SaveDataGroupTest, WritesTheKeyListBeforeNewValues) {
    StartWith("");
    EXPECT_THAT(Writes(), IsEmpty());
    _group->SetInt("A", 5);
    // The list's own key is registered while the list is first written, which gives two writes:
    // first the longer text, then the shorter, which is what the store keeps. The value comes
    // last, so a key is listed before it has a value.
    EXPECT_THAT(Writes(), ElementsAre("SDGKLK=A:INT;SDGKLK:STRING", "SDGKLK=A:INT", "A=5"));
    _group->SetString("B", "x");
    // The list's own key is known by now, so one write is enough.
    EXPECT_THAT(Writes(), ElementsAre("SDGKLK=A:INT;SDGKLK:STRING;B:STRING", "B=x"));
    _group->SetInt("A", 6);
    // A known key of the same type leaves the list alone.
    EXPECT_THAT(Writes(), ElementsAre("A=6"));
    EXPECT_FALSE(_group->HasKey("C"));
    EXPECT_THAT(Writes(), IsEmpty());
}

TEST_F(SaveDataGroupTest, AdoptsTheStoredListAtTheStart) {
    Preferences::SetInt("A", 1);
    StartWith("A:INT;SDGKLK:STRING");
    EXPECT_THAT(Writes(), ElementsAre("SDGKLK=A:INT;SDGKLK:STRING"));
    StartWith("A:INT;SDGKLK:STRING;B:INT");
    // B is listed but has no value in the store, and the text written last no longer names it.
    EXPECT_THAT(Writes(), ElementsAre("SDGKLK=A:INT;SDGKLK:STRING;B:INT", "SDGKLK=A:INT;SDGKLK:STRING"));
    StartWith("A:INT");
    // The list's own key is in the store but not in the list, so it is taken in with the type
    // UNKNOWN until it is written again.
    EXPECT_THAT(Writes(), ElementsAre("SDGKLK=A:INT;SDGKLK:UNKNOWN", "SDGKLK=A:INT"));
    _group->SetInt("B", 2);
    EXPECT_THAT(Writes(), ElementsAre("SDGKLK=A:INT;SDGKLK:STRING;B:INT", "B=2"));
}

TEST_F(SaveDataGroupTest, AdoptsKeysThatAreInTheStoreWithoutBeingListed) {
    Preferences::SetInt("A", 1);
    Preferences::SetText("Z", "text");
    StartWith("A:INT;SDGKLK:STRING");
    Writes();
    // Even a read takes in a key that the store has and the list lacks. Its type can't be told, so
    // it is listed as UNKNOWN.
    EXPECT_EQ(_group->GetString("Z", "d"), "text");
    EXPECT_THAT(Writes(), ElementsAre("SDGKLK=A:INT;SDGKLK:STRING;Z:UNKNOWN"));
    _group->SetInt("Z", 3);
    // UNKNOWN goes with the new type: no complaint and no new list.
    EXPECT_THAT(Writes(), ElementsAre("Z=3"));
    EXPECT_EQ(_log.Problems(), "");
}

TEST_F(SaveDataGroupTest, RegistersAChangedTypeAnew) {
    Preferences::SetInt("A", 1);
    Preferences::SetInt("B", 1);
    StartWith("A:INT;SDGKLK:STRING;B:INT");
    Writes();
    _group->SetString("A", "now text");
    EXPECT_THAT(Writes(),
                ElementsAre("SDGKLK=SDGKLK:STRING;B:INT", "SDGKLK=SDGKLK:STRING;B:INT;A:STRING", "A=now text"));
    EXPECT_EQ(_log.Problems(), "[SaveDataGroup()] EnsureKeyData: Value type mismatch for key: A(INT != STRING)\n");
    EXPECT_EQ(_group->GetString("A", ""), "now text");
}

TEST_F(SaveDataGroupTest, DeletesWhatIsItsOwnAndNothingElse) {
    Preferences::SetInt("foreign", 1);
    StartWith("");
    _group->SetInt("A", 1);
    _group->SetInt("B", 2);
    _group->DeleteKey("A");
    EXPECT_FALSE(_group->HasKey("A"));
    EXPECT_EQ(Preferences::GetText("SDGKLK"), "SDGKLK:STRING;B:INT");
    Writes();
    _group->DeleteAll();
    // The list is not rewritten key by key; it goes together with the values.
    EXPECT_THAT(Writes(), IsEmpty());
    EXPECT_FALSE(_group->HasKey("B"));
    EXPECT_FALSE(Preferences::HasKey("SDGKLK"));
    EXPECT_TRUE(Preferences::HasKey("foreign"));
    _group->SetInt("B", 3);
    EXPECT_EQ(_group->GetInt("B", 0), 3);
}

TEST_F(SaveDataGroupTest, PrefixesTheKeysOfAPlayer) {
    SaveDataGroup player("user3", true);
    player.SetBool("K", true);
    // The prefix and an underscore are put before the key in the store, while the list holds the
    // bare key. No SetBackend is needed with this constructor.
    EXPECT_EQ(Preferences::GetInt("user3_K"), 1);
    EXPECT_EQ(Preferences::GetText("user3_SDGKLK"), "K:BOOL");
    EXPECT_TRUE(player.GetBool("K", false));
    EXPECT_FALSE(Preferences::HasKey("K"));
}

TEST_F(SaveDataGroupTest, DamageToTheListCostsTheDamagedEntryAlone) {
    for (const char* key : {"A", "B", "C", "D"}) Preferences::SetInt(key, 1);
    StartWith("A:INT;B;C:WORD;X:null;;D:INT");
    EXPECT_EQ(Preferences::GetText("SDGKLK"), "A:INT;D:INT");
    // The four are "B" without a type, the unknown types WORD and null, and the empty entry
    // between the two semicolons.
    EXPECT_EQ(_log.Count(Log::Level::ERROR), 4) << _log.Problems();
    EXPECT_EQ(_log.Count(Log::Level::ERROR, "deserialized value type: WORD"), 1);
    EXPECT_EQ(_group->GetInt("B", 0) + _group->GetInt("C", 0), 2) << "the values themselves are there";

    // A fixed seed makes the same 2000 lists in every run, so a failure can be repeated.
    RandomGenerator random(7);
    const std::string good = "A:INT;SDGKLK:STRING;B:INT;C:INT;D:INT";
    for (int trial = 0; trial < 2000; ++trial) {
        std::string list = good;
        // Counts down to and including 0, so a list gets one to five changes.
        for (int changes = random.Below(5); changes >= 0; --changes) {
            const auto at = static_cast<std::size_t>(random.Below(static_cast<int>(list.size())));
            // Either replaces one character by one of these thirteen, the zero character among
            // them, or removes up to four. The final 0 only gives the second branch a value.
            random.Below(2) ? list[at] = ";:ASDGKLINT\0\n"[random.Below(13)] : (list.erase(at, 1 + random.Below(4)), 0);
            // An empty list has no position left to draw.
            if (list.empty()) break;
        }
        StartWith(list);
        // Whatever the list has become, the values must stay readable, since they are stored apart
        // from it.
        for (const char* key : {"A", "B", "C", "D"}) ASSERT_EQ(_group->GetInt(key, 0), 1) << list;
        _group->SetInt("A", 1);
        ASSERT_TRUE(Preferences::HasKey("SDGKLK")) << list;
        _log.Clear();
    }
}

TEST_F(SaveDataGroupTest, WithoutABackendItKeepsNothing) {
    SaveDataGroup& group = StartWith("");
    group.SetInt("A", 1);
    group.SetBackend(nullptr);
    EXPECT_EQ(group.GetInt("A", 7), 7);
    group.SetInt("A", 2);
    group.SetDateTime("B", {});
    group.DeleteKey("A");
    // Deleting and saving without a backend do nothing and log nothing; only the two setters
    // complain.
    group.DeleteAll();
    group.Save();
    EXPECT_EQ(_log.Problems(),
              "[SaveDataGroup()] SetInt( A ): No backend\n[SaveDataGroup()] SetDateTime( B ): No backend\n");
    // The value from before the backend was taken away is untouched.
    EXPECT_EQ(Preferences::GetInt("A"), 1);
}

TEST_F(SaveDataGroupTest, LetsOthersSetTheirValuesBeforeItSaves) {
    SaveDataGroup& group = StartWith("");
    // A value set in this event still comes before "saved" and so is part of the same save.
    group._OnPreSave.Add(Owner(), [&] { group.SetInt("LATE", 1); });
    group.Save();
    EXPECT_THAT(Writes(), ElementsAre("SDGKLK=LATE:INT;SDGKLK:STRING", "SDGKLK=LATE:INT", "LATE=1", "saved"));
}

TEST_F(SaveDataGroupTest, CarriesAllValuesAsText) {
    // Each line is key, type and value. Only the first two bars separate, so the value of S is
    // "x|y".
    const std::string text =
        "I|INT|-12\nF|FLOAT|0.1\nS|STRING|x|y\nB|BOOL|True\nL|LONG|9223372036854775807\nD|DOUBLE|1E+15\n"
        "T|DATE_TIME|12/18/2026 14:05:09\n";
    StartWith("").Deserialize(text);
    EXPECT_EQ(_group->GetString("S", ""), "x|y");
    EXPECT_EQ(_group->GetLong("L", 0), std::numeric_limits<long long>::max());
    _group->DeleteKey("SDGKLK");  // it comes back as the last one
    EXPECT_THAT(_group->Serialize(), testing::StartsWith(text));
    EXPECT_EQ(_log.Problems(), "");

    // The first four lines are faulty: no type, no key, an unknown type, and a value that is no
    // number. None stops the reading, so the fifth still sets A to 12.
    _group->Deserialize("A||12\n|INT|1\nA|WORD|1\nA|INT|x\nA|INT|12");
    EXPECT_EQ(_group->GetInt("A", 0), 12);
    EXPECT_EQ(_log.Count(Log::Level::ERROR, "[SaveDataGroup()] Deserialize: Failed to deserialize entry: "), 4);
    EXPECT_EQ(_log.Count(Log::Level::ERROR, "[SaveDataGroup()] DeserializeEntry: Failed to deserialize entry: "), 3);
    for (const char* line : {"[SaveDataGroup] DeserializeEntry: Failed to find value type string in entry: A||12",
                             "[SaveDataGroup] DeserializeEntry: Failed to find key string in entry: |INT|1",
                             "[SaveDataGroup] DeserializeEntry: Failed to find value type: 'WORD' for entry 'A|WORD|1'",
                             "[SaveDataGroup()] SetValue: Failed to parse value as int: x"}) {
        EXPECT_EQ(_log.Count(Log::Level::ERROR, line), 1) << line;
    }
}
}  // namespace
