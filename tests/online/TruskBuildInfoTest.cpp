/*
 * Checks how build information is read from lines of KEY=value and how BootParams turns a
 * percent-encoded address or file name into a full address. The first test reads what the build
 * itself supplied, the second passes its own text to Initialize.
 */
#include "online/TruskBuildInfo.h"

#include <gmock/gmock.h>

#include "online/BootParams.h"
#include "platform/base/PerRun.h"
#include "platform/input/Screen.h"
#include "platform/io/Files.h"
#include "platform/io/NumberText.h"

namespace {

class TruskBuildInfoTest : public testing::Test {
protected:
    // googletest makes a new fixture for each test, so the run ends after every one, passed or
    // failed.
    ~TruskBuildInfoTest() override { Run::End(); }
};

TEST_F(TruskBuildInfoTest, ReadsWhatTheBuildWrote) {
    EXPECT_GT(NumberText::ToInt(TruskBuildInfo::_pVersion()).value_or(0), 0);
    EXPECT_THAT(TruskBuildInfo::_pBundleVersion(), testing::MatchesRegex(R"([0-9]+\.[0-9]+\.[0-9]+)"));
    EXPECT_TRUE(NumberText::ToInt(TruskBuildInfo::_pBambooVersion()));
    EXPECT_THAT(TruskBuildInfo::_pBuildDate(), testing::StartsWith("20"));
}

TEST_F(TruskBuildInfoTest, ReadsLinesOfKeysAndValues) {
    Screen::Set({540, 960});
    // The first entry of a key wins, even an empty one: VERSION stays 12 and BUNDLE_ID stays
    // empty. Keys are case-sensitive. WIDTH is no number, so the screen's 540 is used, while
    // HEIGHT gives 720.
    TruskBuildInfo::Initialize(
        "VERSION=12\r\nBAMBOO_VERSION=345\nTITLE=a=b\nversion=9\nVERSION=13\nBUNDLE_ID=\nBUNDLE_ID=late\n"
        "SPLIT_APK= TRUE \nEXPORT_FORMAT=AAB\nWIDTH=wide\nHEIGHT=720\nDEFINES=A LANG_EN B");
    EXPECT_EQ(TruskBuildInfo::_pVersion(), "12");
    EXPECT_EQ(TruskBuildInfo::_pBambooVersion(), "345");
    EXPECT_EQ(TruskBuildInfo::_pTitle(), "a");
    EXPECT_EQ(TruskBuildInfo::_pBundleId(), "");
    EXPECT_EQ(TruskBuildInfo::_pPlatform(), "Web");
    EXPECT_TRUE(TruskBuildInfo::_pSplitApk());
    EXPECT_TRUE(TruskBuildInfo::_pWantAab());
    EXPECT_FALSE(TruskBuildInfo::_pWantBitcode());
    EXPECT_EQ(TruskBuildInfo::_pWidth(), 540);
    EXPECT_EQ(TruskBuildInfo::_pHeight(), 720);
    EXPECT_EQ(TruskBuildInfo::GetDefine("LANG_", "x"), "EN");
    EXPECT_EQ(TruskBuildInfo::GetDefine("OTHER_", "x"), "x");
}

TEST_F(TruskBuildInfoTest, MakesAddressesOfFiles) {
    EXPECT_EQ(BootParams::ValidateURL("http%3A%2F%2Fhost%2Fa%20b"), "http://host/a b");
    EXPECT_EQ(BootParams::ValidateURL("a%20b.txt"), "file:///" + Files::DataFolder().string() + "/a b.txt");
}

}  // namespace
