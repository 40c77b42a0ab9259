#include "engine/core/Format.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/StableHash.h"
#include "engine/core/Text.h"
#include "engine/maths/Vector.h"

#include <gtest/gtest.h>

#include <limits>

using namespace engine;

GAME_ENUM(Fuel, int, Diesel, Gas = 5)

TEST(Format, PrintsNumbersByPattern) {
    const struct {
        double value;
        const char* pattern;
        const char* text;
    } cases[] = {
        {12500, "N0", "12,500"},
        {1234567.891, "N2", "1,234,567.89"},
        {-0.4, "N0", "0"},
        {0.15, "F1", "0.2"},
        {2.5, "F0", "3"},
        {-2.5, "F0", "-3"},
        {999.96, "F1", "1000.0"},
        {0.5, "0.##", "0.5"},
        {3, "0.##", "3"},
        {0.004, "0.00", "0.00"},
        {7, "00", "07"},
        {7, "00s", "07s"},
        {2.25, "+0.#;-0.#", "+2.3"},
        {-2.25, "+0.#;-0.#", "-2.3"},
        {0, "+#,##0;-#,##0;0", "0"},
        {-1250, "+#,##0;-#,##0;0", "-1,250"},
        {0.25, "P0", "25%"},
        {0.1234, "P1", "12.3%"},
        {0.256, "0%", "26%"},
        {65, "0:00", "0:65"},
        {5, "#,##0.0 'km'", "5.0 km"},
        {1e21, "F0", "1000000000000000000000"},
        {-0.04, "+0.#;-0.#", "+0"},
        {0, "#,###", ""},
        {-3, "0 'a;b'; 0 'under'", " 3 under"},
    };
    for (const auto& [value, pattern, text] : cases) {
        EXPECT_EQ(FormatNumber(value, pattern), text) << value << " as " << pattern;
    }
    EXPECT_EQ(FormatNumber(std::int64_t(255), "X4"), "00FF");
    EXPECT_EQ(FormatNumber(std::int64_t(-7), "D2"), "-07");
}

TEST(Format, PrintsTheShortestTextThatReadsBack) {
    EXPECT_EQ(ShortestText(0.1f), "0.1");
    EXPECT_EQ(ShortestText(0.1), "0.1");
    EXPECT_EQ(ShortestText(1.0f), "1");
    EXPECT_EQ(ShortestText(1234567.0f), "1234567");
    EXPECT_EQ(ShortestText(1e20), "1E+20");
    EXPECT_EQ(ShortestText(0.000012f), "1.2E-05");
    EXPECT_EQ(ShortestText(-std::numeric_limits<double>::infinity()), "-Infinity");
}

TEST(Format, FillsPlaces) {
    EXPECT_EQ(Format("{0} of {1:N0} km", 3, 12500), "3 of 12,500 km");
    EXPECT_EQ(Format("{0,-6}|{1,6:F1}|", "fuel", 7.25), "fuel  |   7.3|");
    EXPECT_EQ(Format("{{{0}}} {1} {2} {3}", true, Fuel::Gas, static_cast<Fuel>(3), 0.5f), "{True} Gas 3 0.5");
    EXPECT_EQ(Format("{0} {1} {1:F0}", 'x', Vector3(1, 0.5f, -20)), "x (1.00, 0.50, -20.00) (1, 1, -20)");
    EXPECT_EQ(FormatNumber(0.45f, "F1"), Format("{0:F1}", 0.45));
    for (const char* wrong : {"{1}", "{", "}", "{x}", "{0", "{0}}"}) {
        EXPECT_THROW(Format(wrong, 1), std::invalid_argument) << wrong;
    }
}

TEST(Text, ReadsOnlyNumbersAsNumbers) {
    EXPECT_EQ(ParseNumber<float>("-2.5"), -2.5f);
    EXPECT_EQ(ParseNumber<int>("12"), 12);
    for (const char* word : {"", "12a", " 12", "nan", "inf", "-infinity", "1e99"}) {
        EXPECT_FALSE(ParseNumber<float>(word)) << word;
        EXPECT_FALSE(ParseNumber<int>(word)) << word;
    }
}

TEST(DateTime, KnowsTheCalendar) {
    const DateTime leap = DateTime::FromDate(2024, 2, 29, 13, 4, 5);
    EXPECT_EQ(FormatDate(leap, "yyyyMMdd-HHmmss"), "20240229-130405");
    EXPECT_EQ(FormatDate(leap, "ddd d MMM, h:mm tt"), "Thu 29 Feb, 1:04 PM");
    EXPECT_EQ(leap.AddYears(1).GetDay(), 28);
    EXPECT_EQ(leap.AddMonths(-2).GetMonth(), 12);
    EXPECT_EQ(leap.GetDayOfYear(), 60);
    EXPECT_EQ(DateTime::FromDate(1, 1, 1).ticks, 0);
    EXPECT_EQ(DateTime::FromUnixSeconds(0).ticks, 621'355'968'000'000'000);
    EXPECT_EQ(DateTime::FromDate(9999, 12, 31).GetYear(), 9999);
    EXPECT_THROW(DateTime::FromDate(2023, 2, 29), std::out_of_range);
    EXPECT_THROW(DateTime() - TimeSpan::FromDays(1), std::out_of_range);
    const DateTime damaged{std::numeric_limits<std::int64_t>::min()}; // as a broken file may hold it
    EXPECT_EQ(FormatDate(damaged, "d MMM yyyy"), "1 Jan 0001");
    for (int day = 0; day < 800'000; day += 97) {
        const DateTime date{day * TimeSpan::ticksPerDay};
        EXPECT_EQ(DateTime::FromDate(date.GetYear(), date.GetMonth(), date.GetDay()), date);
    }
    EXPECT_EQ(FormatSpan(TimeSpan::FromSeconds(65), "mm\\:ss"), "01:05");
    EXPECT_EQ(FormatSpan({std::numeric_limits<std::int64_t>::min()}, ""), "-10675199.02:48:05");
}

TEST(DateTime, ReadsWhatItWrites) {
    const DateTime now{WallClock::GetUtcNow().ticks, ClockKind::Utc};
    for (const DateTime time : {now, now.ToLocal(), DateTime{now.ticks, ClockKind::Unspecified}}) {
        DateTime read;
        ASSERT_TRUE(DateTime::TryParse(time.ToIsoText(), read)) << time.ToIsoText();
        EXPECT_EQ(read, time);
        EXPECT_EQ(read.kind, time.kind);
    }
    constexpr std::int64_t endless = std::numeric_limits<std::int64_t>::max(); // as a damaged file may have it
    EXPECT_EQ(DateTime::FromUnixSeconds(endless).GetYear(), 9999);
    EXPECT_EQ((DateTime{-endless, ClockKind::Local}.ToUtc().GetYear()), 1);
    DateTime read;
    EXPECT_TRUE(DateTime::TryParse("2026-12-22", read));
    EXPECT_TRUE(DateTime::TryParse("2026-12-22 10:30", read));
    EXPECT_EQ(read, DateTime::FromDate(2026, 12, 22, 10, 30));
    EXPECT_TRUE(DateTime::TryParse("2026-12-22T04:00:00.5+05:30", read));
    EXPECT_EQ(read.ToUtc(), DateTime::FromDate(2026, 12, 21, 22, 30) + TimeSpan::FromSeconds(0.5));
    for (const char* wrong : {"", "22.12.2026", "2026-13-01", "2026-12-22T25:00:00", "2026-12-22 10:00:00 soon",
                              "2026-12-22T", "2026-12-22T10:00+05", "2026--1-22"}) {
        EXPECT_FALSE(DateTime::TryParse(wrong, read)) << wrong;
    }
}

TEST(Text, NeverCutsACharacter) {
    const std::string name = "बस 42";
    EXPECT_EQ(FirstCharacters(name, 2), "बस");
    EXPECT_EQ(CountCharacters(name), 5u);
    EXPECT_EQ(FromUtf32(ToUtf32("\xE0\xA4")), "\xEF\xBF\xBD");
    EXPECT_EQ(ToUpper("größe, żółw"), "GRÖßE, ŻÓŁW");
    EXPECT_TRUE(EqualsIgnoringCase("Čačak", "čAČAK"));
    EXPECT_FALSE(EqualsIgnoringCase("stop", "stops"));
    EXPECT_EQ(ToUtf16("😀").size(), 2u);
}

TEST(Text, HashesTheSameForEver) {
    EXPECT_EQ(StableHash(""), 2166136261u);
    EXPECT_EQ(StableHash("abc"), 0x1a47e90bu);
    EXPECT_EQ(StableHash("é"), 0x6C0B6C44u);
}

TEST(Text, Base64GoesBothWays) {
    std::string bytes;
    for (const std::string& text :
         {std::string(), std::string("a"), std::string("ab"), std::string("abc"), std::string("\0\xFF", 2)}) {
        ASSERT_TRUE(TryFromBase64(ToBase64(text), bytes));
        EXPECT_EQ(bytes, text);
    }
    EXPECT_TRUE(TryFromBase64("ab cd+/=", bytes)); // a blank was a plus on its way through an address
    for (const char* wrong : {"a", "ab=c", "a*bc", "abcde"}) {
        EXPECT_FALSE(TryFromBase64(wrong, bytes)) << wrong;
    }
}
