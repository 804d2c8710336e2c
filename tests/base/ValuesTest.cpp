#include <gtest/gtest.h>

#include <limits>

#include "base/DeviceClock.h"
#include "base/Maths.h"
#include "base/ParseNumber.h"
#include "base/Random.h"
#include "base/Text.h"
#include "base/Time.h"

using namespace base;

static void ExpectNear(Vec3 a, Vec3 b) { EXPECT_LT((a - b).Length(), 1e-4f) << a.x << " " << a.y << " " << a.z; }

TEST(Rotation, PositiveAnglesTurnInTheKnownDirection) {
  ExpectNear(Rotation::Yaw(90) * Vec3::Right, -Vec3::Forward);
  ExpectNear(Rotation::Euler(90, 0, 0) * Vec3::Forward, -Vec3::Up);
  ExpectNear(Rotation::Euler(0, 0, 90) * Vec3::Right, Vec3::Up);
  ExpectNear(Rotation::Euler(30, 40, 50) * Rotation::Euler(30, 40, 50).Inverse() * Vec3{1, 2, 3}, {1, 2, 3});
}

TEST(Rotation, EulerAnglesAndDirectionsCanBeReadBack) {
  for (const Vec3 angles : {Vec3{30, 40, 50}, {330, 200, 10}, {0, 359, 0}, {60, 0, 300}}) {
    ExpectNear(Rotation::Euler(angles.x, angles.y, angles.z).ToEuler(), angles);
  }
  for (const Vec3 direction : {Vec3{1, 2, 3}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, -1}}) {
    ExpectNear(Rotation::Looking(direction) * Vec3::Forward, direction.Normalized());
  }
  const Rotation tilted = Rotation::Looking({1, 0, 1}, {1, 1, -1});
  EXPECT_GT(Dot(tilted * Vec3::Up, {1, 1, -1}), 1.7f);
  ExpectNear(Rotation::Looking({0, 0, 0}) * Vec3::Right, Vec3::Right);
}

TEST(Random, GivesTheKnownSequences) {
  const struct {
    int seed, first, second;
  } known[] = {{0, 1559595546, 1755192844},
               {1, 534011718, 237820880},
               {42, 1434747710, 302596119},
               {39625, 1780946874, 1138268050}};
  for (const auto& row : known) {
    Random random(row.seed);
    EXPECT_EQ(random.Next(), row.first);
    EXPECT_EQ(random.Next(), row.second);
  }
}

TEST(Random, StaysInItsRangeWithAnySeed) {
  Random seeds(1);
  for (int i = 0; i < 2000; ++i) {
    const int seed = i == 0 ? std::numeric_limits<int>::min() : 2147483647 - 100 * i * seeds.Below(10000);
    Random random(seed);
    for (int number = 0; number < 100; ++number) {
      const int any = random.Next();
      ASSERT_TRUE(any >= 0 && any < 2147483647) << any << " of seed " << seed;
    }
  }
}

// Includes the hours after the change, whose offset differs from that of the preceding midnight.
TEST(Date, LocalTimeConvertsBackOnDaysWhenTheClocksChange) {
  const char* const before = std::getenv("TZ");
  const std::string zone = before ? before : "";
  setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
  tzset();
  for (const char* text : {"2025-03-30 00:30:15", "2025-03-30 12:44:47", "2025-10-25 22:30", "2025-10-26 12:44:47"}) {
    const Date date = Date::Parse(text);
    EXPECT_EQ(date.ToLocal().FromLocal(), date) << text;
  }
  before ? setenv("TZ", zone.c_str(), 1) : unsetenv("TZ");
  tzset();
}

TEST(Date, CalculatesAndParsesCalendarDates) {
  const Date date = Date::Parse("2024-01-31 10:20:30");
  EXPECT_EQ(date.AddMonths(1).ToText(), "2024-02-29 10:20:30");
  EXPECT_EQ(date.AddSeconds(-40000).ToText(), "2024-01-30 23:13:50");
  EXPECT_GT(date.AddSeconds(86400.0 * std::numeric_limits<int>::max()), date);
  EXPECT_EQ(Date::Parse("2024-12-31").DayOfYear(), 366);
  EXPECT_EQ(Date::Parse("2026-12-22 23:00").DayOfWeek(), 2);
  EXPECT_EQ(Date::FromUnixSeconds(0).ToText(), "1970-01-01 00:00:00");
  EXPECT_EQ(Date::FromUnixSeconds(INT64_MAX).Year(), 9999) << "a date from outside may be far in the future";
  EXPECT_EQ(Date::FromUnixSeconds(INT64_MIN).Year(), 1);
  EXPECT_EQ(Date::Parse("2001-09-09 01:46:40").UnixSeconds(), 1'000'000'000);
  for (const auto& [iso, text] : {std::pair("2024-03-05T10:00:00Z", "2024-03-05 10:00:00"),
                                  {"2024-03-05T10:00:00", "2024-03-05 10:00:00"},
                                  {"2024-03-05T10:00+02:00", "2024-03-05 08:00:00"},
                                  {"2024-03-05T10:00:00.25-01:30", "2024-03-05 11:30:00"},
                                  {"2024-03-05T10:00:00.123456789Z", "2024-03-05 10:00:00"},
                                  {"0001-01-01T00:00:00+02:00", "0001-01-01 00:00:00"}}) {
    EXPECT_EQ(Date::Parse(iso).ToText(), text) << iso;
  }
  for (const char* wrong : {"", "soon", "2024-03-05T10:00+2", "2024-03-05T10:00:00.x", "2024-02-30", "2024-01-01 25:00",
                            "2024-01-01 10", "2024-01-01 10:00 x"}) {
    EXPECT_THROW(Date::Parse(wrong), std::invalid_argument) << wrong;
  }
}

TEST(Format, WritesFloatsWithoutSuperfluousDigits) {
  EXPECT_EQ(Format("{} {} {}", 0.3f, 0.3, -1.0f / 3), "0.3 0.3 -0.33333334");
  EXPECT_EQ(Format("{} {} {:.2f}", 1.0f, 123456792.0f, 0.125f), "1 123456792 0.12");
}

TEST(Format, WritesWholeNumbersExactly) {
  EXPECT_EQ(Format("{:x} {}", ~std::uint64_t{0}, ~std::uint64_t{0}), "ffffffffffffffff 18446744073709551615");
  EXPECT_EQ(Format("{} {:02} {}", -5, std::uint8_t{7}, true), "-5 07 1");
}

TEST(ParseNumber, AcceptsDecimalNumbersOnly) {
  for (const auto& [text, number] : std::initializer_list<std::pair<const char*, double>>{
           {"5", 5}, {" -2.5\t", -2.5}, {"+.5", 0.5}, {"1e3", 1000}, {"1E-400", 0}}) {
    EXPECT_EQ(ParseNumber(text), number) << text;
  }
  for (const char* wrong : {"", " ", "-", ".", "e5", "+-5", "5 6", "1,5", "1.5x", "0x10", "inf", "nan", "1e999"}) {
    EXPECT_EQ(ParseNumber(wrong), std::nullopt) << wrong;
  }
  EXPECT_EQ(ParseNumber(std::string_view("12.5%").substr(0, 4)), 12.5)
      << "characters behind the end of the text must not be read";
  EXPECT_EQ(ParseWhole(" +9223372036854775807 "), std::numeric_limits<std::int64_t>::max());
  for (const char* wrong : {"", "+-5", "1.0", "9223372036854775808"}) EXPECT_EQ(ParseWhole(wrong), std::nullopt);
}

TEST(Fingerprint, IsTheSameOnEveryDevice) {  // it identifies the device
  EXPECT_EQ(Fingerprint(""), "6c62272e07bb014262b821756295c58d");
  EXPECT_EQ(Fingerprint("foobar"), "343e1662793c64bf6f0d3597ba446f18");
}

// Must be the last test of dates: from here on the clock is simulated.
TEST(Date, ContinuesFromTheLatestTimeOfEarlierStartsIfTheClockIsBehind) {
  const Date latest = Date::Parse("2026-03-01 10:00");
  const auto start = [&](const char* device) {
    Date::Pretend(Date::Parse(device));
    DeviceClock::GoOnFrom(latest);
  };
  for (const char* empty : {"1970-01-01 00:00", "2025-11-20 08:00"}) {
    start(empty);
    EXPECT_EQ(Date::UtcNow(), latest);
    EXPECT_TRUE(Date::IsKnown() && !DeviceClock::IsExact());
    Date::Pretend(Date::Parse(empty).AddSeconds(3600));
    EXPECT_EQ(Date::UtcNow(), latest.AddSeconds(3600));
  }
  start("2026-03-02 10:00");
  EXPECT_EQ(Date::UtcNow().ToText(), "2026-03-02 10:00:00");
  EXPECT_TRUE(DeviceClock::IsExact());

  start("2026-02-01 10:00");  // the clock was ahead at the earlier start
  DeviceClock::Correct(latest.AddSeconds(60));
  EXPECT_EQ(Date::UtcNow(), latest) << "a server time in the future must not change the clock";
  DeviceClock::Correct(Date::Parse("2026-02-01 10:00"));
  EXPECT_EQ(Date::UtcNow().ToText(), "2026-02-01 10:00:00");
  DeviceClock::GoOnFrom({});
}
