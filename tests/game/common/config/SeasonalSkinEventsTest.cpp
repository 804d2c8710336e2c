#include <gtest/gtest.h>

#include "base/Log.h"
#include "game/common/Game.h"
#include "game/common/config/VTL_SeasonalSkinEvents.h"

namespace game {
using enum VortelEventType;

TEST(SeasonalSkinEvents, FollowTheCalendar) {
  const struct {
    const char* now;
    VortelEventType active;
  } cases[] = {
      {"2026-10-31 05:59:59", Unknown}, {"2026-10-31 06:00", Halloween},    {"2026-11-07 06:00", Halloween},
      {"2026-11-07 06:00:01", Unknown}, {"2026-11-28 12:00", Thanksgiving}, {"2026-12-30 00:00", Christmas},
      {"2027-01-01 06:00", Christmas},  {"2027-01-05 12:00", Unknown},
  };
  const VTL_SeasonalSkinEvents events;
  for (const auto& test : cases) EXPECT_EQ(events.GetActiveEvent(Date::Parse(test.now)), test.active) << test.now;
  EXPECT_EQ(events.GetEventKey(Christmas, Date::Parse("2027-01-01 00:00")), "Christmas_2026");
  EXPECT_EQ(events.GetStartDate(Christmas, Date::Parse("2027-01-01 00:00")).ToText(), "2026-12-25 06:00:00");
}

TEST(SeasonalSkinEvents, ReadTheStartDateFromText) {
  const struct {
    const char *text, *start;
  } cases[] = {
      {"October 31, 6:00:00 AM", "2026-10-31 06:00:00"},
      {"Oct 31, 12:05 am ", "2026-10-31 00:05:00"},
      {"october 31 18:30", "2026-10-31 18:30:00"},
      {"October 31", "2026-10-31 00:00:00"},
      {"October 31, 6 AM", "2026-10-31 06:00:00"},
      {"October 5 PM", "0001-01-01 00:00:00"},
      {"October 31, 0:30:00 AM", "2026-10-31 00:30:00"},
      {"October 31, 12:30:00 PM", "2026-10-31 12:30:00"},
      {"October 31, 18:00 PM", "2026-10-31 18:00:00"},
      {"October 31, 18:00 AM", "0001-01-01 00:00:00"},
      {"October 31, 25:00", "0001-01-01 00:00:00"},
      {"October 32", "0001-01-01 00:00:00"},
      {"Ok 31", "0001-01-01 00:00:00"},
      {"October 31, early", "0001-01-01 00:00:00"},
      {"", "0001-01-01 00:00:00"},
  };
  VTL_SeasonalSkinEvents events;
  for (const auto& [text, start] : cases) {
    events.halloweenStartDate = text;
    EXPECT_EQ(events.GetStartDate(Halloween, Date::Parse("2026-11-01 00:00")).ToText(), start) << text;
  }
}

TEST(SeasonalSkinEvents, SkipAndLogAnInvalidStartDate) {
  VTL_SeasonalSkinEvents events;
  events.halloweenStartDate = "Octember 31, 6:00:00 AM";
  events.thanksgivingStartDate = "October 30, 12:30:00 PM";
  const LogCapture log;
  EXPECT_EQ(events.GetActiveEvent(Date::Parse("2026-11-01 00:00")), Thanksgiving);
  EXPECT_TRUE(log.Has("Failed to parse event start date '2026 Octember 31, 6:00:00 AM'"));
  EXPECT_EQ(events.GetStartDate(Thanksgiving, Date::Parse("2026-11-01 00:00")).ToText(), "2026-10-30 12:30:00");
}

TEST(SeasonalSkinEvents, PreferTheFirstOfTwoOverlappingEvents) {
  VTL_SeasonalSkinEvents events;
  events.thanksgivingStartDate = events.halloweenStartDate;
  EXPECT_EQ(events.GetActiveEvent(Date::Parse("2026-11-01 00:00")), Halloween);
}

}  // namespace game
