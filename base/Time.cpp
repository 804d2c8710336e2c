#include "base/Time.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <ctime>
#include <optional>
#include <stdexcept>

#include "base/DeviceClock.h"
#include "base/Text.h"
#include "base/detail/Workers.h"

namespace base {
namespace {
using namespace std::chrono;
constexpr std::int64_t ticksPerDay = 86400 * Date::TicksPerSecond;
constexpr std::int64_t unixStart = 719162 * ticksPerDay;  // days from the year 1 to 1970

std::optional<Date> pretended;

year_month_day DayOf(std::int64_t ticks) { return sys_days(days(ticks / ticksPerDay - 719162)); }
std::int64_t StartOf(year_month_day day) {
  return (sys_days(day).time_since_epoch().count() + std::int64_t{719162}) * ticksPerDay;
}
}  // namespace

double Uptime() { return detail::WorkClock(); }

Date Date::FromTicks(std::int64_t ticks) { return {ticks, Zone::Unknown}; }
Date Date::FromUnixSeconds(std::int64_t seconds) {
  // the beginning of the year 1 and the end of the year 9999
  constexpr std::int64_t first = -unixStart / TicksPerSecond, last = 253'402'300'799;
  return {unixStart + std::clamp(seconds, first, last) * TicksPerSecond, Zone::Utc};
}
std::int64_t Date::UnixSeconds() const {
  const std::int64_t ticks = ticks_ - unixStart;
  return ticks / TicksPerSecond - (ticks % TicksPerSecond < 0);
}

static std::int64_t DeviceTicks() {
  if (pretended) return pretended->Ticks();
  return unixStart + duration_cast<nanoseconds>(system_clock::now().time_since_epoch()).count() / 100;
}

// A clock that continues while the device sleeps, and is not changed with the device's date. Use only differences.
static std::int64_t SteadyTicks() {
  if (pretended) return pretended->Ticks();
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return time.tv_sec * Date::TicksPerSecond + time.tv_nsec / 100;
}

// The difference between SteadyTicks and the time that continues from an earlier start. 0 without an earlier start.
static std::atomic<std::int64_t> missing = 0;
static std::int64_t ContinuedTicks() { return SteadyTicks() + missing; }

void Date::Pretend(Date now) {
  if (!pretended) missing = 0;  // the value belonged to the device's own clock
  pretended = now;
}

void DeviceClock::GoOnFrom(Date latest) { missing = latest.Ticks() - SteadyTicks(); }
void DeviceClock::Correct(Date now) {
  if (now.Ticks() < ContinuedTicks()) GoOnFrom(now);
}

Date Date::UtcNow() { return {std::max(DeviceTicks(), ContinuedTicks()), Zone::Utc}; }

constexpr int firstYear = 2025;  // the game did not exist before
bool Date::IsKnown() { return UtcNow().Year() >= firstYear; }
bool DeviceClock::IsExact() {
  constexpr std::int64_t slack =
      60 * Date::TicksPerSecond;  // devices correct their clocks by some seconds now and then
  const std::int64_t device = DeviceTicks();
  return device + slack >= ContinuedTicks() && DayOf(device).year() >= year(firstYear);
}

Date Date::Now() { return UtcNow().ToLocal(); }

Date Date::ToLocal() const {
  if (pretended) return {ticks_, Zone::Local};
  const auto seconds = static_cast<std::time_t>(UnixSeconds());
  std::tm local{};
  localtime_r(&seconds, &local);
  return {ticks_ + local.tm_gmtoff * TicksPerSecond, Zone::Local};
}

Date Date::FromLocal() const {
  if (pretended) return {ticks_, Zone::Utc};
  std::tm local{};
  const auto second = static_cast<int>(ticks_ % ticksPerDay / TicksPerSecond);
  local.tm_year = Year() - 1900;
  local.tm_mon = Month() - 1;
  local.tm_mday = Day();
  local.tm_hour = second / 3600;  // not all in tm_sec: the offset of midnight is wrong on days when the clocks change
  local.tm_min = second / 60 % 60;
  local.tm_sec = second % 60;
  local.tm_isdst = -1;
  return FromUnixSeconds(std::mktime(&local)).AddSeconds(static_cast<double>(ticks_ % TicksPerSecond) / TicksPerSecond);
}

namespace {
struct IsoSigns {
  std::int64_t fraction = 0;  // in ticks
  int offset = 0;             // seconds by which the text's time zone is ahead of UTC
  Date::Zone zone = Date::Zone::Unknown;
};
}  // namespace

// Splits "T10:00:00.25+02:00" into " 10:00:00", a fraction and an offset. A text without "Z" and offset is UTC.
static std::string WithoutIsoSigns(std::string_view text, IsoSigns& signs) {
  std::string plain(text);
  if (plain.size() < 16 || plain[10] != 'T') return plain;
  plain[10] = ' ';
  signs.zone = Date::Zone::Utc;
  if (plain.back() == 'Z') {
    plain.pop_back();
  } else if (const std::size_t sign = plain.find_first_of("+-", 13); sign != plain.npos) {
    int hours = 0, minutes = 0, end = 0;
    std::sscanf(plain.c_str() + sign + 1, "%2d:%2d%n", &hours, &minutes, &end);
    if (end != 5 || sign + 6 != plain.size()) return plain;
    signs.offset = (plain[sign] == '+' ? 1 : -1) * (hours * 60 + minutes) * 60;
    plain.resize(sign);
  }
  const std::size_t point = plain.find('.');
  if (point == plain.npos) return plain;
  std::string digits = plain.substr(point + 1);
  if (digits.find_first_not_of("0123456789") != digits.npos) return plain;
  digits.resize(7, '0');  // a server may send more digits
  signs.fraction = std::stoll(digits);
  return plain.substr(0, point);
}

Date Date::Parse(std::string_view text) {
  IsoSigns signs;
  int year = 0, month = 0, day = 0, hour = 0, minute = 0, second = 0, end = 0;
  const std::string copy = WithoutIsoSigns(text, signs);
  int fields = std::sscanf(copy.c_str(), "%4d-%2d-%2d%n %2d:%2d%n:%2d%n", &year, &month, &day, &end, &hour, &minute,
                           &end, &second, &end);
  const year_month_day date(std::chrono::year(year), std::chrono::month(static_cast<unsigned>(month)),
                            std::chrono::day(static_cast<unsigned>(day)));
  const bool whole = fields == 3 || fields >= 5;
  const bool fits = hour >= 0 && hour < 24 && minute >= 0 && minute < 60 && second >= 0 && second < 60;
  if (!whole || !fits || year < 1 || !date.ok() || end != static_cast<int>(copy.size())) {
    throw std::invalid_argument("'" + copy + "' is not a valid date");
  }
  const std::int64_t seconds = hour * 3600 + minute * 60 + second - signs.offset;
  return {std::max<std::int64_t>(StartOf(date) + seconds * TicksPerSecond + signs.fraction, 0), signs.zone};
}

Date Date::AddSeconds(double seconds) const {
  constexpr double most = 3e18;  // ticks in 9,500 years; larger numbers would overflow to an earlier date
  return {ticks_ + std::llround(std::clamp(seconds * static_cast<double>(TicksPerSecond), -most, most)), zone_};
}
Date Date::AddMonths(int months) const {
  const year_month_day day = DayOf(ticks_);
  year_month_day moved = day + std::chrono::months(months);
  if (!moved.ok()) moved = moved.year() / moved.month() / last;
  return {StartOf(moved) + ticks_ % ticksPerDay, zone_};
}
double Date::SecondsSince(Date earlier) const {
  return static_cast<double>(ticks_ - earlier.ticks_) / static_cast<double>(TicksPerSecond);
}
Date Date::AsStartOfWait(Date now) const {
  constexpr double slack = 3600, halfADay = 12 * 3600;  // seconds; smaller corrections of a clock are usual
  if (*this <= now) return *this;
  return SecondsSince(now) > slack ? now.AddSeconds(-halfADay) : now;
}
int Date::Year() const { return static_cast<int>(DayOf(ticks_).year()); }
int Date::Month() const { return static_cast<int>(static_cast<unsigned>(DayOf(ticks_).month())); }
int Date::Day() const { return static_cast<int>(static_cast<unsigned>(DayOf(ticks_).day())); }
int Date::DayOfYear() const {
  const year_month_day first = DayOf(ticks_).year() / January / 1;
  return static_cast<int>((ticks_ - StartOf(first)) / ticksPerDay) + 1;
}
int Date::DayOfWeek() const { return static_cast<int>((ticks_ / ticksPerDay + 1) % 7); }
Date Date::Midnight() const { return {ticks_ - ticks_ % ticksPerDay, zone_}; }
std::string Date::ToText() const {
  const std::int64_t seconds = ticks_ % ticksPerDay / TicksPerSecond;
  return Format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", Year(), Month(), Day(), seconds / 3600, seconds / 60 % 60,
                seconds % 60);
}
std::string Date::ToIso() const {
  std::string text = ToText();
  text[10] = 'T';
  return Format("{}.{:07}Z", text, ticks_ % TicksPerSecond);
}

}  // namespace base
