/*
 * Works out which seasonal event is on at a given time. The configured start dates have no year,
 * so GetStartDate puts the year of `now` in front, parses the text and goes back a year if the
 * result is still ahead. The end, the active event and the event key are all derived from that
 * start, so they agree with each other even across New Year.
 */
#include "game/common/config/VTL_SeasonalSkinEvents.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <set>
#include <stdexcept>

#include "base/Letters.h"
#include "base/Log.h"
#include "game/common/Game.h"

namespace game {
// GetEventKey builds its keys from these names, so renaming an enumerator would orphan keys that
// are already stored.
ENUM_NAMES(VortelEventType, Unknown, Halloween, Thanksgiving, Christmas)
RECORD_FIELDS(VTL_SeasonalSkinEvents, isEnabled, unlockLevel, halloweenStartDate, halloweenDuration,
              thanksgivingStartDate, thanksgivingDuration, christmasStartDate, christmasDuration)

// Parses "2026 October 31, 6:00:00 AM", or shorter: "2026 Oct 31, 6 AM", "2026 October 31". Throws if the text is not a
// date.
static Date ParseStart(const std::string& text) {
  static constexpr std::array<std::string_view, 12> months{"JANUARY",   "FEBRUARY", "MARCH",    "APRIL",
                                                           "MAY",       "JUNE",     "JULY",     "AUGUST",
                                                           "SEPTEMBER", "OCTOBER",  "NOVEMBER", "DECEMBER"};
  std::string plain = base::ToUpper(std::string(base::Trim(text)));
  std::ranges::replace(plain, ',', ' ');
  const bool isMorning = plain.ends_with("AM"), isAfternoon = plain.ends_with("PM");
  if (isMorning || isAfternoon) {
    plain = std::string(base::Trim(plain.substr(0, plain.size() - 2)));
    // An hour alone gets minutes to fit the pattern below: "6 AM" becomes "6:00".
    if (plain.find(':') == plain.npos) plain += ":00";
  }

  int year = 0, day = 0, hour = 0, minute = 0, second = 0, end = 0;
  char name[16] = "";
  // Each %n records how far the text has matched, so the time and its seconds can be left out:
  // "2026 OCT 31  6:00" stops after the minutes with `end` at 17, its full length. The width 15
  // leaves room in `name` for the final zero.
  std::sscanf(plain.c_str(), "%4d %15s %2d %n%2d:%2d %n:%2d %n", &year, name, &day, &end, &hour, &minute, &end, &second,
              &end);
  const std::string_view month = name;
  const auto found = std::ranges::find_if(months, [&](std::string_view full) { return full.starts_with(month); });
  // Unmatched text leaves `end` short of the length. Three letters are the least that tell all
  // months apart, such as JUN and JUL.
  if (end != static_cast<int>(plain.size()) || month.size() < 3 || found == months.end() || (isMorning && hour > 12)) {
    throw std::invalid_argument(text);
  }
  // 12 AM is midnight, hour 0, while 12 PM stays 12 and 6 PM becomes 18.
  if (isMorning && hour == 12) hour = 0;
  if (isAfternoon && hour < 12) hour += 12;  // also accepts "18:00 PM"
  return Date::Parse(
      Format("{:04}-{:02}-{:02} {:02}:{:02}:{:02}", year, found - months.begin() + 1, day, hour, minute, second));
}

bool VTL_SeasonalSkinEvents::IsEnabledAt(Date) const { return isEnabled; }
bool VTL_SeasonalSkinEvents::IsDebugForced(Date) const { return false; }
bool VTL_SeasonalSkinEvents::IsDebugWindow(VortelEventType, Date) const { return false; }
bool VTL_SeasonalSkinEvents::TryGetDebugWindow(Date, VortelEventType& type, Date& start) const {
  type = VortelEventType::Unknown;
  start = {};
  return false;
}

std::string VTL_SeasonalSkinEvents::GetStartDateRaw(VortelEventType type) const {
  switch (type) {
    case VortelEventType::Halloween:
      return halloweenStartDate;
    case VortelEventType::Thanksgiving:
      return thanksgivingStartDate;
    case VortelEventType::Christmas:
      return christmasStartDate;
    default:
      return "";
  }
}

int VTL_SeasonalSkinEvents::GetDuration(VortelEventType type) const {
  switch (type) {
    case VortelEventType::Halloween:
      return halloweenDuration;
    case VortelEventType::Thanksgiving:
      return thanksgivingDuration;
    case VortelEventType::Christmas:
      return christmasDuration;
    default:
      return 0;
  }
}

Date VTL_SeasonalSkinEvents::GetStartDate(VortelEventType type, Date now) const {
  const std::string text = Format("{} {}", now.Year(), GetStartDateRaw(type));
  try {
    const Date start = ParseStart(text);
    // On January 1, 2026 at 3 AM, Christmas parses as December 25, 2026, which is ahead, so the
    // start becomes December 25, 2025. With 7 days it then lasts until January 1 at 6 AM.
    return start > now ? start.AddMonths(-12) : start;
  } catch (const std::invalid_argument&) {
    static std::set<std::string> told;  // logs each text once, since this function is called very often
    if (told.insert(text).second) LogError("Failed to parse event start date '{}'", text);
    return Date();
  }
}

Date VTL_SeasonalSkinEvents::GetEndDate(VortelEventType type, Date now) const {
  // The factor is a double, so a long duration cannot overflow an int.
  return GetStartDate(type, now).AddSeconds(86400.0 * GetDuration(type));
}

VortelEventType VTL_SeasonalSkinEvents::GetActiveEvent(Date now) const {
  for (const VortelEventType type : Events) {
    if (now >= GetStartDate(type, now) && now <= GetEndDate(type, now)) return type;
  }
  return VortelEventType::Unknown;
}

std::string VTL_SeasonalSkinEvents::GetEventKey(VortelEventType type, Date now) const {
  // Takes the year of the start, not of `now`: a Christmas event still running in January 2026
  // keeps the key "Christmas_2025".
  return Format("{}_{}", NameOf(type), GetStartDate(type, now).Year());
}

bool VTL_SeasonalSkinEvents::IsStillToCome(const std::string& eventKey, Date now) const {
  return std::ranges::any_of(Events, [&](VortelEventType type) {
    // Both keys begin with the same name, so the text comparison is decided by the year; an equal
    // key is not still to come.
    return eventKey.starts_with(NameOf(type)) && eventKey > GetEventKey(type, now);
  });
}

}  // namespace game
