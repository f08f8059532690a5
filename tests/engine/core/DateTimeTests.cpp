/*
 * Tests dates, which are counted in ticks of 100 nanoseconds, with their kinds, their binary and
 * text forms, and the Clock that supplies the time zone and the current date. The fixture resets
 * the Clock before and after each test and sets a zone of +05:30, so the results don't depend on
 * the device. One test drops that zone to follow the TZ variable, which it must put back for the
 * tests after it.
 */
#include "engine/core/DateTime.h"

#include <gtest/gtest.h>

#include <ctime>

#include "engine/core/Clock.h"

namespace {

using Kind = DateTime::Kind;

class DateTimeTest : public testing::Test {
protected:
    DateTimeTest() {
        Clock::Reset();
        // The half hour exposes conversions that handle whole hours only.
        Clock::SetTimeZone(TimeSpan::FromMinutes(330));
    }
    ~DateTimeTest() override { Clock::Reset(); }
};

TEST_F(DateTimeTest, CountsTicksFromYearOne) {
    DateTime date(2026, 5, 1, 12, 34, 56, Kind::Universal);
    EXPECT_EQ(date.Ticks(), 639132356960000000);
    // The date has 639132356960000000 ticks, and 1970 begins at 621355968000000000. The
    // difference, divided by 10000000 ticks per second, is 1777638896.
    EXPECT_EQ(date.UnixSeconds(), 1777638896);
    EXPECT_EQ(DateTime::FromUnixSeconds(1777638896), date);
    EXPECT_EQ(DateTime(1, 1, 1).Ticks(), 0);
    EXPECT_EQ(DateTime(9999, 12, 31).DayOfYear(), 365);
    EXPECT_EQ(DateTime(2024, 12, 31, 23, 59, 59).DayOfYear(), 366);
    EXPECT_EQ((DateTime(2024, 2, 28) + TimeSpan::FromDays(1)).ToText("dd.MM."), "29.02.");
    EXPECT_THROW(DateTime(2025, 2, 29), std::out_of_range);
}

TEST_F(DateTimeTest, KeepsItsKindInTheBinaryForm) {
    DateTime unspecified(2026, 5, 1, 12);
    EXPECT_EQ(unspecified.ToBinary(), 639132336000000000);
    // The top two bits hold the kind: bit 62 marks a universal date, bit 63 a local one. The
    // 198000000000 ticks subtracted for the local date are the zone's 330 minutes.
    EXPECT_EQ(DateTime(unspecified.Ticks(), Kind::Universal).ToBinary(),
              639132336000000000 | 0x4000000000000000);
    // A local date is stored as the universal one with the highest bit set.
    EXPECT_EQ(DateTime(unspecified.Ticks(), Kind::Local).ToBinary(),
              std::int64_t((639132336000000000u - 198000000000u) | 0x8000000000000000));

    // The first date is the hard case when local: 5.5 hours earlier lies before the range, yet its
    // ticks must come back exactly.
    for (Kind kind : {Kind::Unspecified, Kind::Universal, Kind::Local})
        for (DateTime date : {unspecified, DateTime(), DateTime(9999, 12, 31, 23, 59, 59)}) {
            auto back = DateTime::FromBinary(DateTime(date.Ticks(), kind).ToBinary());
            ASSERT_TRUE(back);
            EXPECT_EQ(back->Ticks(), date.Ticks());
            EXPECT_EQ(back->GetKind(), kind);
        }
    // Both numbers hold more ticks than the year 9999 reaches, the first without kind bits, the
    // second with the local bit.
    EXPECT_FALSE(DateTime::FromBinary(0x3FFFFFFFFFFFFFFF));
    EXPECT_FALSE(DateTime::FromBinary(std::int64_t(0xB000000000000000)));
}

TEST_F(DateTimeTest, ConvertsBetweenLocalAndUniversal) {
    DateTime universal(2026, 5, 1, 20, 0, 0, Kind::Universal);
    DateTime local = universal.ToLocal();
    // 20:00 plus 5:30 passes midnight, so the day changes too.
    EXPECT_EQ(local.ToText("yyyy-MM-dd HH:mm"), "2026-05-02 01:30");
    EXPECT_EQ(local.GetKind(), Kind::Local);
    EXPECT_EQ(local.ToLocal(), local);
    EXPECT_EQ(local.ToUniversal(), universal);
    EXPECT_EQ(DateTime().ToUniversal().Ticks(), 0);  // clamped to the first date
    // A span far beyond the range of ticks ends at the last year instead of overflowing.
    EXPECT_EQ((universal + TimeSpan::FromSeconds(1e300)).Year(), 9999);
}

TEST_F(DateTimeTest, FollowsTheDevicesZoneAndItsSummerTime) {
    // Drops the fixture's fixed zone so that the device's zone applies.
    Clock::Reset();
    std::string before = getenv("TZ") ? getenv("TZ") : "";
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    // This zone is one hour ahead in winter and two from the end of March to the end of October,
    // so noon becomes 13:00 in January and 14:00 in July.
    for (auto [month, hour] : {std::pair(1, 13), {7, 14}}) {
        DateTime noon(2026, month, 1, 12, 0, 0, Kind::Universal);
        EXPECT_EQ(noon.ToLocal().Hour(), hour);
        EXPECT_EQ(noon.ToLocal().ToUniversal(), noon);
    }
    before.empty() ? unsetenv("TZ") : setenv("TZ", before.c_str(), 1);
    // The C library keeps the previous zone until tzset reads TZ again.
    tzset();
}

TEST_F(DateTimeTest, WritesAndReadsPatterns) {
    // 1230000 ticks are 123 milliseconds.
    DateTime date = DateTime(2026, 5, 1, 7, 8, 9) + TimeSpan(123'0000);
    EXPECT_EQ(date.ToText("yyyy-MM-ddTHH:mm:ss.fffZ"), "2026-05-01T07:08:09.123Z");
    // Quoted letters are copied as they are, so the first mm stays text while the second gives the
    // minutes.
    EXPECT_EQ(date.ToText("dd/MM/yy 'mm' HHmm"), "01/05/26 mm 0708");
    EXPECT_EQ(DateTime::Parse("2026-05-01T07:08:09.123Z", "yyyy-MM-ddTHH:mm:ss.fffZ"), date);
    // Reading is strict: parts that are missing, out of range, too short or left over all make it
    // fail.
    for (const char* bad :
         {"2026-05-01", "2026-13-01 00", "2026-05-01 24", "2026-05-01 07x", "2026-5-01 07", ""})
        EXPECT_FALSE(DateTime::Parse(bad, "yyyy-MM-dd HH")) << bad;
}

TEST_F(DateTimeTest, ReadsAndWritesIsoTexts) {
    DateTime date = DateTime(2026, 5, 1, 7, 8, 9) + TimeSpan(1234567);
    struct {
        Kind kind;
        const char* text;
    } cases[] = {{Kind::Unspecified, "2026-05-01T07:08:09.1234567"},
                 {Kind::Universal, "2026-05-01T07:08:09.1234567Z"},
                 {Kind::Local, "2026-05-01T07:08:09.1234567+05:30"}};
    for (const auto& [kind, text] : cases) {
        EXPECT_EQ(DateTime(date.Ticks(), kind).ToIso(), text);
        auto back = DateTime::ParseIso(text);
        ASSERT_TRUE(back);
        EXPECT_EQ(back->Ticks(), date.Ticks());
        EXPECT_EQ(back->GetKind(), kind);
    }
    // The text is two hours behind universal time, so 07 becomes 09.
    EXPECT_EQ(DateTime::ParseIso("2026-05-01T07:08:09-02:00")->ToUniversal().Hour(), 9);
    // The digits after the point are a fraction: .5 is 500 milliseconds, not 5.
    EXPECT_EQ(DateTime::ParseIso("2026-05-01T07:08:09.5Z")->Millisecond(), 500);
    EXPECT_EQ(DateTime::ParseIso("2026-05-01")->Day(), 1);
    for (const char* bad :
         {"", "2026-05-01T07:08:09.", "2026-05-01T07:08:09+99:00", "2026-05-01T07:08:09Zx", "2026"})
        EXPECT_FALSE(DateTime::ParseIso(bad)) << bad;
}

TEST_F(DateTimeTest, TheVirtualDateMovesWithRealTime) {
    Clock::SetDate(DateTime(2026, 5, 1, 23, 59, 59));
    // A scale of 0 halts the game time but not the date, which still moves by 1.5 seconds into the
    // next day.
    Clock::SetTimeScale(0);
    Clock::Advance(1.5);
    EXPECT_EQ(DateTime::UtcNow().ToIso(), "2026-05-02T00:00:00.5000000Z");
    EXPECT_EQ(DateTime::Now().ToIso(), "2026-05-02T05:30:00.5000000+05:30");
    EXPECT_EQ(Clock::GameTime(), 0);
    Clock::SetTimeScale(2);
    Clock::Advance(0.5);
    // The scaled step is 0.5 * 2, while the unscaled one stays 0.5.
    EXPECT_EQ(Clock::DeltaTime(), 1);
    EXPECT_EQ(Clock::UnscaledDeltaTime(), 0.5f);
}

TEST_F(DateTimeTest, SpansHaveWholeParts) {
    TimeSpan span = TimeSpan::FromDays(1) + TimeSpan::FromSeconds(2 * 3600 + 3 * 60 + 4.9);
    // Packs the parts into one number: 1 day, 02, 03 and 04 give 1020304. The 4.9 seconds count as
    // 4 whole ones.
    EXPECT_EQ(span.Days() * 1000000 + span.Hours() * 10000 + span.Minutes() * 100 + span.Seconds(), 1020304);
    EXPECT_EQ(TimeSpan::FromSeconds(0.1).Ticks(), 1'000'000);
}

}  // namespace
