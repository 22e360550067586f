/*
 * Checks that a text survives being scrambled and restored, both at once and spread over frames.
 * The immediate functions return their result and throw on damaged input. The shared instance
 * works on one text at a time, needs frames to go on and hands its result to a callback, also when
 * the input is damaged. A key is an alphabet of sixteen letters in which the scramble is written.
 */
#include "persistence/BasicEncryption.h"

#include <gmock/gmock.h>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/SceneObject.h"

namespace {
constexpr std::string_view ALPHABET = "abcdefghijklmnop";

TEST(BasicEncryptionTest, GivesEveryTextBack) {
    std::string all;
    for (char32_t c = 1; c < 0x11000; c += 977) all += c < 0xD800 || c > 0xDFFF ? std::string(1, 'x') : "";
    const std::string texts[] = {"", "a", "ab", "abc", "Caf\u00e9 \u20ac \U0001F370 \uFFFD", std::string(5000, '~'),
                                 all};
    for (const std::string& text : texts) {
        const std::string scramble = BasicEncryption::EncryptImmediateFast(text, ALPHABET);
        EXPECT_EQ(scramble.find_first_not_of(ALPHABET), std::string::npos);
        EXPECT_EQ(BasicEncryption::DecryptImmediateFast(scramble, ALPHABET), text);
        EXPECT_EQ(BasicEncryption::DecryptImmediateFast(BasicEncryption::EncryptImmediateFast(text)), text);
    }
    // Each UTF-16 unit gives four digits, and one filler is added for every three digits. One unit
    // gives 4 + 1 = 5 letters, two give 8 + 2 = 10. The accented letter is one unit and the emoji
    // two, so 12 + 4 = 16.
    EXPECT_EQ(BasicEncryption::EncryptImmediateFast("a").size(), 5u);
    EXPECT_EQ(BasicEncryption::EncryptImmediateFast("ab").size(), 10u);
    EXPECT_EQ(BasicEncryption::EncryptImmediateFast("\u00e9\U0001F370").size(), 16u);
    // The same text gives a different scramble each time, so scrambles can't be compared to find
    // out whether two texts are equal.
    EXPECT_NE(BasicEncryption::EncryptImmediateFast("bundle,gold"),
              BasicEncryption::EncryptImmediateFast("bundle,gold"));
    EXPECT_NE(BasicEncryption::DecryptImmediateFast(BasicEncryption::EncryptImmediateFast("gold", ALPHABET),
                                                    "ponmlkjihgfedcba"),
              "gold");
}

TEST(BasicEncryptionTest, RefusesWhatIsNoScramble) {
    // One unit gives five letters and two give ten, so a length of one, four or six can't come
    // from a text. The others also hold characters outside the alphabet.
    for (const std::string_view text : {"x", "aaaa", "aaaaaa", "gold,bundle", "\u00e9\u00e9\u00e9"}) {
        EXPECT_THROW(BasicEncryption::DecryptImmediateFast(text, ALPHABET), std::runtime_error) << text;
    }
}

TEST(BasicEncryptionTest, ChecksAlphabets) {
    EXPECT_TRUE(BasicEncryption::IsEncryptionKeyValid("zyxwvutsrqponmlk"));
    // A key needs exactly sixteen different lower-case letters, in any order. These are empty, too
    // short, too long, or have a repeated letter, a capital or a digit.
    for (const std::string_view key :
         {"", "abcdefghijklmno", "abcdefghijklmnopq", "abcdefghijklmnoa", "abcdefghijklmnoP", "abcdefghijklmno1"}) {
        EXPECT_FALSE(BasicEncryption::IsEncryptionKeyValid(key)) << key;
    }
}

class SlicedEncryptionTest : public testing::Test {
protected:
    /// Frames until the result came.
    int FramesUntil(const std::optional<std::string>& result) {
        int frames = 0;
        // The bound turns an answer that never comes into a failed check rather than an endless
        // loop.
        for (; !result && frames < 1000; ++frames) _app.Frame(0.01);
        return frames;
    }
    static BasicEncryption::ReturnFunction Into(std::optional<std::string>& result) {
        // Refers to the caller's optional, which must therefore live until the answer has come.
        return BasicEncryption::ReturnFunction::Unowned([&](std::string text) { result = std::move(text); });
    }

    App _app;
    LogCapture _log;
};

TEST_F(SlicedEncryptionTest, SpreadsTheWorkOverFrames) {
    const std::string text(450, 'x');
    std::optional<std::string> scramble, back;
    BasicEncryption::Instance()->encrypt(text, Into(scramble));
    // 450 characters, 1800 digits, and twice 2400 with the fillers: a wait at every 200th step, the first included.
    EXPECT_EQ(FramesUntil(scramble), 3 + 9 + 12 + 12);
    EXPECT_EQ(BasicEncryption::DecryptImmediateFast(*scramble), text);
    BasicEncryption::Instance()->decrypt(*scramble, Into(back));
    FramesUntil(back);
    EXPECT_EQ(back, text);
    EXPECT_EQ(_log.Problems(), "");
}

TEST_F(SlicedEncryptionTest, DoesOneTextAtATime) {
    std::optional<std::string> first, second, third;
    const Ref<BasicEncryption> shared = BasicEncryption::Instance();
    shared->decrypt(BasicEncryption::EncryptImmediateFast("gold"), Into(first));
    // While busy, the instance answers at once with the text unchanged and logs it; the work under
    // way goes on undisturbed.
    shared->encrypt("plain", Into(second));
    EXPECT_EQ(second, "plain");
    EXPECT_EQ(_log.Problems(), "[BasicEncryption] Can not encrypt because busy!\n");
    FramesUntil(first);
    EXPECT_EQ(first, "gold");

    // The next one may begin in the answer to the last.
    first.reset();
    // Works only if the instance stops being busy before it calls back; otherwise the inner
    // decrypt would be turned away.
    shared->encrypt("a", BasicEncryption::ReturnFunction::Unowned(
                             [&](std::string scramble) { shared->decrypt(scramble, Into(third)); }));
    FramesUntil(third);
    EXPECT_EQ(third, "a");
}

TEST_F(SlicedEncryptionTest, AnswersForDamagedTextToo) {
    std::optional<std::string> result;
    // The immediate function would throw for such a length; here the caller gets an empty text and
    // the log one error.
    BasicEncryption::Instance()->decrypt("qqqq", Into(result));
    FramesUntil(result);
    EXPECT_EQ(result, "");
    EXPECT_EQ(_log.Count(Log::Level::ERROR), 1);
    result.reset();
    BasicEncryption::Instance()->encrypt("", Into(result));
    // Nothing to scramble means an answer within the call, without a frame.
    EXPECT_EQ(result, "");
}

TEST_F(SlicedEncryptionTest, SurvivesSceneChangesAndIsMadeAgain) {
    // Makes scene 3 current before the instance is created, so that unloading it would take an
    // ordinary object along.
    ObjectRegistry::Current().SetCurrentScene(3);
    const Ref<BasicEncryption> shared = BasicEncryption::Instance();
    ObjectRegistry::Current().Unload(3);
    ASSERT_TRUE(shared);
    EXPECT_TRUE(BasicEncryption::Instance() == shared);
    SceneObject::Destroy(shared->Object());
    _app.Frame(0.01);
    // The old reference is still held, so this compares the destroyed instance with a newly made
    // one.
    EXPECT_FALSE(BasicEncryption::Instance() == shared);
    EXPECT_EQ(BasicEncryption::Instance()->Name(), "BasicEncryption");
}
}  // namespace
