/*
 * Turns Unix seconds into two text forms for preferences and back, one a readable local time, the
 * other a tick count with flag bits. Both readers end in IsMoment, so a date before 1970 gives
 * nothing, just as unreadable text does. The writers check no range.
 */
#include "game/save/PrefsDates.h"

#include <cstdio>
#include <exception>

#include "base/ParseNumber.h"
#include "base/Text.h"
#include "base/Time.h"
#include "engine/platform/Preferences.h"
#include "game/save/sections/PrefsIO.h"

namespace game {
using base::Date;
using engine::Preferences;

static constexpr std::uint64_t wasLocal = 1ull << 63, isUtc = 1ull << 62, ticksOnly = isUtc - 1;
static constexpr std::int64_t lastTicks = 3'155'378'975'999'999'999;  // the end of the year 9999

bool PrefsDates::IsMoment(std::int64_t seconds) {
  constexpr std::int64_t year10000 = 253'402'300'800;
  return seconds >= 0 && seconds < year10000;
}

std::optional<std::int64_t> PrefsDates::ReadTimer(const std::string& key) {
  const std::string text = Preferences::GetText(key);
  int month = 0, day = 0, year = 0, hours = 0, minutes = 0, seconds = 0, end = 0;
  // `end` stays 0 unless all six numbers were read, since %n comes last. The space before it skips
  // trailing blanks; anything after them makes the text invalid.
  std::sscanf(text.c_str(), "%2d/%2d/%4d %2d:%2d:%2d %n", &month, &day, &year, &hours, &minutes, &seconds, &end);
  if (end == 0 || text[static_cast<std::size_t>(end)]) return {};
  try {
    const Date local =
        Date::Parse(base::Format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", year, month, day, hours, minutes, seconds));
    const std::int64_t moment = local.FromLocal().UnixSeconds();
    return IsMoment(moment) ? std::optional(moment) : std::nullopt;
  } catch (const std::exception&) {
    return {};
  }
}

static std::string TimerText(std::int64_t seconds) {
  const Date local = Date::FromUnixSeconds(seconds).ToLocal();
  // Seconds since local midnight: 18:05:09 is 65109, which splits into 65109 / 3600 = 18, 1085 %
  // 60 = 5 and 65109 % 60 = 9.
  const int second = static_cast<int>(local.SecondsSince(local.Midnight()));
  return base::Format("{:02}/{:02}/{:04} {:02}:{:02}:{:02}", local.Month(), local.Day(), local.Year(), second / 3600,
                      second / 60 % 60, second % 60);
}
void PrefsDates::WriteTimer(const std::string& key, std::int64_t seconds) { Preferences::Set(key, TimerText(seconds)); }

bool PrefsDates::PullTimer(const std::string& key, std::int64_t& seconds) {
  if (Preferences::GetText(key) == TimerText(seconds)) return false;
  // A missing or unreadable preference falls back to `seconds` itself, so nothing changes and the
  // result is false.
  return PrefsIO::Take(ReadTimer(key).value_or(seconds), seconds);
}

std::optional<std::int64_t> PrefsDates::ReadBinary(const std::string& key) {
  const auto value = base::ParseWhole(Preferences::GetText(key));
  if (!value) return {};
  const auto bits = static_cast<std::uint64_t>(*value);
  const auto ticks = static_cast<std::int64_t>(bits & ticksOnly);
  // The 62 bits left by the mask can hold more than the year 9999 needs, so this comes before
  // FromTicks.
  if (ticks > lastTicks) return {};
  const Date date = Date::FromTicks(ticks);
  const std::int64_t moment = ((bits & (wasLocal | isUtc)) ? date : date.FromLocal()).UnixSeconds();
  return IsMoment(moment) ? std::optional(moment) : std::nullopt;
}

void PrefsDates::WriteBinary(const std::string& key, std::int64_t seconds) {
  const auto ticks = static_cast<std::uint64_t>(Date::FromUnixSeconds(seconds).Ticks());
  // The highest bit makes the stored number negative: second 0 is written as -8602016068854775808.
  Preferences::Set(key, std::to_string(static_cast<std::int64_t>(ticks | wasLocal)));
}

}  // namespace game
