#pragma once
#include <array>
#include <string>

#include "base/Record.h"
#include "base/Time.h"
#include "game/common/config/Config.h"

namespace game {

enum class VortelEventType { Unknown = 0, Halloween = 1, Thanksgiving = 2, Christmas = 3 };
const base::EnumNames& NamesOf(VortelEventType);

// The calendar of the seasonal skins. Each event comes once a year and lasts some days; its first and its last moment
// belong to it. `now` is local time.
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

  // True while a tester forces an event, whatever the calendar says. Always false, since no cheat does this yet.
  bool IsDebugForced(base::Date now) const;

  std::string GetStartDateRaw(VortelEventType type) const;
  int GetDuration(VortelEventType type) const;
  // Returns the latest start that is not after `now`. If the start date cannot be read, logs an error and returns the
  // year 1.
  base::Date GetStartDate(VortelEventType type, base::Date now = base::Date::Now()) const;
  base::Date GetEndDate(VortelEventType type, base::Date now = base::Date::Now()) const;
  // Returns Unknown if no event is on. If two events overlap, returns the first in `Events`. Ignores `isEnabled`.
  VortelEventType GetActiveEvent(base::Date now = base::Date::Now()) const;
  std::string GetEventKey(VortelEventType type, base::Date now) const;  // identifies one year's event: "Halloween_2026"
  // True if the event with this key starts after `now`. A stored key can do so if the clock was set back.
  bool IsStillToCome(const std::string& eventKey, base::Date now) const;

  static const base::Record& Fields();

  // ---- for callers outside this game ----
  bool IsDebugWindow(VortelEventType type, base::Date now) const;
  bool TryGetDebugWindow(base::Date now, VortelEventType& type, base::Date& start) const;
};

}  // namespace game
