#include "game/meta/worldmap/rules/WorldV3PersistenceController.h"
#include "tests/game/kits/KitTest.h"

namespace game {
namespace {

// No other test of this program may pretend a time: a pretended one is the same in all zones.
TEST_F(KitTest, KeepTheMomentOfADateOnTheDevicesClock) {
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
