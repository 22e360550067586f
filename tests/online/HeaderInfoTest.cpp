/*
 * Checks that response headers written out as text come back unchanged, and that a cache lifetime
 * and a download date can be worked out from them. The first test sends entries through ToText and
 * back through AddFrom; the second fills small header sets and reads the derived values.
 */
#include "online/HeaderInfo.h"

#include <gmock/gmock.h>

#include "platform/base/PerRun.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

HeaderInfo Reread(const HeaderInfo& info) {
    HeaderInfo read;
    read.AddFrom(info.ToText());
    return read;
}

TEST(HeaderInfoTest, ComesBackFromItsFile) {
    HeaderInfo info;
    EXPECT_EQ(info.ToText(), "\r\n}");
    EXPECT_THAT(Reread(info).Entries(), IsEmpty());

    info.Add("DATE", "Tue, 15 Nov 1994 08:12:31 GMT");
    // The inner quotes are written without escapes, so the reader has to get past quotes, a comma
    // and braces inside a value.
    info.Add("ALT-SVC", R"(h3=":443"; ma=86400, {"a":"b"})");
    info.Add("EMPTY", "");
    info.Add("CACHE-CONTROL", "max-age=300");
    // The first value under a name stays, so this one is missing from the expected text.
    info.Add("DATE", "a second one");
    EXPECT_EQ(
        info.ToText(),
        "{\r\n\t\"DATE\":\"Tue, 15 Nov 1994 08:12:31 GMT\",\r\n\t\"ALT-SVC\":\"h3=\":443\"; ma=86400, {\"a\":\"b\"}\","
        "\r\n\t\"EMPTY\":\"\",\r\n\t\"CACHE-CONTROL\":\"max-age=300\"\r\n}");
    EXPECT_EQ(Reread(info).Entries(), info.Entries());

    HeaderInfo oneLine;
    oneLine.Add("DATE", "known");
    // DATE is already known and keeps its value. The empty name is passed over, so B becomes the
    // next name with 2 as its value, and the unfinished C is dropped.
    oneLine.AddFrom(R"({"DATE":"other", "A" : "1","":"B","2","C)");
    EXPECT_THAT(oneLine.Entries(),
                ElementsAre(HttpHeader{"DATE", "known"}, HttpHeader{"A", "1"}, HttpHeader{"B", "2"}));
}

TEST(HeaderInfoTest, TellsHowLongACopyIsGoodFor) {
    const struct {
        const char* control;
        double seconds;
    } cases[] = {
        {"max-age=300", 300},
        {"public, max-age= 3000000000 ", 3e9},
        {"max-age=300, no-cache", -1},
        {"no-store, max-age=300", 300},
        {"max-age=0", -1},
        {"max-age=abc", -1},
        {"max-age", -1},
        {"public", -1},
        {"max-age=-20", -20},
    };
    // no-cache gives -1 even beside max-age=300, while no-store leaves the 300 in force. Zero,
    // text that is no number and a missing max-age also give -1.
    for (const auto& [control, seconds] : cases) {
        HeaderInfo info;
        info.Add("CACHE-CONTROL", control);
        EXPECT_EQ(info.CacheTimeout().value().TotalSeconds(), seconds) << control;
    }
    // Without the header there is no value at all, which differs from the -1 above.
    EXPECT_FALSE(HeaderInfo().CacheTimeout());

    const DateTime now = DateTime::Of(2026, 3, 1, 12);
    DateTime::UseClock([now] { return now; });
    const auto dateOf = [](const char* date) {
        HeaderInfo info;
        info.Add("DATE", date);
        return info.DownloadDate();
    };
    EXPECT_EQ(dateOf("Tue, 15 Nov 1994 08:12:31 GMT"), DateTime::Of(1994, 11, 15, 8, 12, 31).ToLocal());
    // An unreadable date gives none, but a missing header gives the present time.
    EXPECT_TRUE(dateOf("yesterday").IsNone());
    EXPECT_EQ(HeaderInfo().DownloadDate(), now.ToLocal());
    Run::End();
}

}  // namespace
