/*
 * Checks that listeners hear once that the connection is gone and once that it is back, and that a
 * successful manual retry writes the closing analytics event immediately and just once.
 */
#include "../kits/KitTest.h"
#include "AnalyticsEvents.h"
#include "engine/platform/Device.h"
#include "game/flow/PlaneModeController.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"

namespace game {
namespace {

TEST_F(KitTest, TheEndOfAnInterruptionIsToldOnceAndAtOnce) {
  const AnalyticsEvents analytics;
  const auto countEnds = [&] {
    const std::string all = analytics.SoFar();
    int count = 0;
    // The search resumes one character after each match, so it ends when no further match is left.
    for (std::size_t at = 0; (at = all.find("offline_mode_ingame_popup_off", at)) != std::string::npos; ++at) ++count;
    return count;
  };
  sdk::AnalyticsStorageHelper::Instance().IncrementGameCount();
  Device::Pretend("en", true);
  PlaneModeController& gate = AddObject("Gate").Add<PlaneModeController>();
  std::string told;
  PlaneModeController::RegisterToInGameDisconnection([&] { told += "gone "; }, [&] { told += "back "; });
  Run(1);
  Device::Pretend("en", false);
  Run(7);
  EXPECT_EQ(told, "gone ");
  // The device is still offline, so this retry must change nothing.
  gate.ManualRetryConnection();
  EXPECT_EQ(told, "gone ");
  Device::Pretend("en", true);
  gate.ManualRetryConnection();
  EXPECT_EQ(countEnds(), 1);
  Run(4);
  EXPECT_EQ(countEnds(), 1);
  EXPECT_EQ(told, "gone back ");
}

}  // namespace
}  // namespace game
