#include "game/world/state/WorldV3PersistenceController.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

// Must be the only test of this program that sets the date: a pretended date ignores time zones.
TEST_F(KitTest, ALocalDateIsStoredAsTheSameMoment) {
  setenv("TZ", "JST-9", 1);
  tzset();
  WorldV3PersistenceController world;
  const Date moment = Date::FromUnixSeconds(1'800'000'000);
  for (const Date& date : {moment, moment.ToLocal()}) {
    world.SetLastClaimDate(date);
    EXPECT_EQ(world.LastClaimDate(), moment);
  }
  unsetenv("TZ");
  tzset();
}

}  // namespace
}  // namespace game
