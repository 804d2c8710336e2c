#pragma once
#include <array>
#include <string>

#include "base/Record.h"
#include "base/Time.h"
#include "game/config/Config.h"

namespace game {

enum class VortelEventType { Unknown = 0, Halloween = 1, Thanksgiving = 2, Christmas = 3 };
const base::EnumNames& NamesOf(VortelEventType);

// The calendar of the seasonal skins. Each event comes once a year and runs for some days; both ends of its time belong
// to it. `now` is local time.
struct VTL_SeasonalSkinEvents {
  static constexpr std::array Events{VortelEventType::Halloween, VortelEventType::Thanksgiving,
                                     VortelEventType::Christmas};

  bool isEnabled = false;
  int unlockLevel = 10;
  std::string halloweenStartDate = "October 31, 6:00:00 AM";
  int halloweenDuration = 7;  // days
  std::string thanksgivingStartDate = "November 28, 6:00:00 AM";
  int thanksgivingDuration = 7;
  std::string christmasStartDate = "December 25, 6:00:00 AM";
  int christmasDuration = 7;

  bool IsEnabledAt(base::Date now) const;

  // An event that is on for a test, whatever the calendar says. There has been none so far.
  bool IsDebugForced(base::Date now) const;

  std::string GetStartDateRaw(VortelEventType type) const;
  int GetDuration(VortelEventType type) const;
  // The latest start that is not after `now`. The year 1, with an error in the log, when the start cannot be read.
  base::Date GetStartDate(VortelEventType type, base::Date now = base::Date::Now()) const;
  base::Date GetEndDate(VortelEventType type, base::Date now = base::Date::Now()) const;
  VortelEventType GetActiveEvent(base::Date now = base::Date::Now()) const;  // of two at once, the first in `Events`
  std::string GetEventKey(VortelEventType type, base::Date now) const;       // "Halloween_2026": what the player got
  bool IsStillToCome(const std::string& eventKey, base::Date now) const;     // after its start the clock was set back

  static const base::Record& Fields();

  // ---- for callers outside this game ----
  bool IsDebugWindow(VortelEventType type, base::Date now) const;
  bool TryGetDebugWindow(base::Date now, VortelEventType& type, base::Date& start) const;
};

}  // namespace game
