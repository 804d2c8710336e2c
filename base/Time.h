#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace base {

// Returns the seconds on the clock by which base::Delay and base::Pause wait. It also runs in the background and while
// the screen rests, but not while the device sleeps. It never goes back; only differences are meaningful. In driven
// runs and tests, StepTasks advances the clock instead.
double Uptime();

// A date with time, for offers, lives and daily rewards. For the clocks of frames see engine/platform/Clock.h.
class Date {
 public:
  static constexpr std::int64_t TicksPerSecond = 10'000'000;
  Date() = default;

  static Date Now();  // in the device's time zone
  static Date UtcNow();
  // False while the game knows no valid date: after an empty battery, a device may begin in 1970 until it is online.
  // Once the game has seen a valid date, UtcNow continues from there. Do not start or end offers while IsKnown is
  // false.
  static bool IsKnown();
  // Stops the clock of dates: both Now and UtcNow return `now` until the next call. For driven runs and tests.
  static void Pretend(Date now);

  // Reads "2026-03-01 10:00:00", also without seconds or time. Reads ISO dates as well, whose result is UTC. Throws if
  // the text is no date.
  static Date Parse(std::string_view text);
  static Date FromTicks(std::int64_t ticks);
  std::int64_t Ticks() const { return ticks_; }  // 100 ns each, since the year 1
  static Date FromUnixSeconds(std::int64_t seconds);
  std::int64_t UnixSeconds() const;
  Date ToLocal() const;    // from UTC to the device's time zone
  Date FromLocal() const;  // from the device's time zone to UTC

  // The time zone of the date. Unknown for dates from FromTicks, and from texts that are not ISO dates. Comparisons
  // ignore it.
  enum class Zone : std::uint8_t { Unknown, Utc, Local };
  Zone In() const { return zone_; }

  Date AddSeconds(double seconds) const;
  Date AddMonths(int months) const;  // gives the last day if that month is too short
  double SecondsSince(Date earlier) const;
  // Use it for the stored start of a wait, such as that for the next energy. Returns this date, unless it is later than
  // `now`, since the clock was ahead when the date was stored. If it was far ahead, the true start is unknown, and half
  // a day counts as waited.
  Date AsStartOfWait(Date now) const;
  int Year() const;
  int Month() const;           // 1 to 12
  int Day() const;             // of the month
  int DayOfYear() const;       // the first day is 1
  int DayOfWeek() const;       // 0 is Sunday
  Date Midnight() const;       // the start of its day
  std::string ToText() const;  // "2026-03-01 10:00:00"
  std::string ToIso() const;   // for a UTC date, without rounding: "2026-03-01T10:00:00.0000000Z"
  auto operator<=>(const Date& other) const { return ticks_ <=> other.ticks_; }
  bool operator==(const Date& other) const { return ticks_ == other.ticks_; }

 private:
  Date(std::int64_t ticks, Zone zone) : ticks_(ticks), zone_(zone) {}
  std::int64_t ticks_ = 0;
  Zone zone_ = Zone::Unknown;
};

}  // namespace base
