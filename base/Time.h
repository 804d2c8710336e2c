#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace base {

// Seconds that only ever grow, on the clock of Delay and Pause: real time, or what StepTasks has made of it. Only
// differences count.
double Uptime();

// A moment of the calendar, for offers, lives and daily things. The frame's clocks are in engine/platform/Clock.h.
class Date {
 public:
  static constexpr std::int64_t TicksPerSecond = 10'000'000;
  Date() = default;

  static Date Now();  // in the device's time zone
  static Date UtcNow();
  // False after an empty battery: the device begins in 1970, or when its system was built, until it is online. Nothing
  // is concluded from that.
  static bool IsKnown();
  static void HasBeen(Date moment);  // an earlier one is none
  // From now on the device's clock is the given one in both time zones. For driven runs and tests.
  static void Pretend(Date now);

  // "2026-03-01 10:00:00", also without seconds or time, and as others write ISO dates, which then are UTC;
  // throws when it is none.
  static Date Parse(std::string_view text);
  static Date FromTicks(std::int64_t ticks);
  std::int64_t Ticks() const { return ticks_; }  // of 100 ns, from the year 1
  static Date FromUnixSeconds(std::int64_t seconds);
  std::int64_t UnixSeconds() const;
  Date ToLocal() const;    // a UTC date on the device's clock
  Date FromLocal() const;  // and back

  // Which clock it shows, where that is known: a date that was read may be on either. Dates compare without it.
  enum class Zone : std::uint8_t { Unknown, Utc, Local };
  Zone In() const { return zone_; }

  Date AddSeconds(double seconds) const;
  Date AddMonths(int months) const;  // the last day of a shorter month
  double SecondsSince(Date earlier) const;
  int Year() const;
  int Month() const;           // 1 to 12
  int Day() const;             // of the month
  int DayOfYear() const;       // from 1
  int DayOfWeek() const;       // 0 is Sunday
  Date Midnight() const;       // the start of its day
  std::string ToText() const;  // "2026-03-01 10:00:00"
  std::string ToIso() const;   // of a UTC date, exactly: "2026-03-01T10:00:00.0000000Z"
  auto operator<=>(const Date& other) const { return ticks_ <=> other.ticks_; }
  bool operator==(const Date& other) const { return ticks_ == other.ticks_; }

 private:
  Date(std::int64_t ticks, Zone zone) : ticks_(ticks), zone_(zone) {}
  std::int64_t ticks_ = 0;
  Zone zone_ = Zone::Unknown;
};

}  // namespace base
