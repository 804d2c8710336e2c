/*
 * Checks how the connection gate notices a lost and a returned connection, tells the registered
 * callbacks, and handles its popup and its pause. The tests switch the connection of a pretended
 * device and let time pass, as the gate looks at the connection at intervals. Callbacks add words
 * to one string, so a single comparison covers their order and their number. The device state
 * outlives the gate, so each test ends with the device online.
 */
#include <fstream>

#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rect.h"
#include "game/run/adverts/PlaneModeController.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/facade/RemoteTuning.h"
#include "tests/game/common/helpers/KitTest.h"
#include "tests/game/parts/AnalyticsEvents.h"

namespace game {
namespace {

TEST_F(KitTest, TheEndOfAConnectionLossIsReportedImmediatelyAndOnce) {
  const AnalyticsEvents analytics;
  const auto countEnds = [&] {
    const std::string all = analytics.SoFar();
    int count = 0;
    // Moving on by one character after a match lets the search find the next one instead of the
    // same one again.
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
  // A retry while still offline must neither report an end nor repeat the loss.
  gate.ManualRetryConnection();
  EXPECT_EQ(told, "gone ");
  Device::Pretend("en", true);
  gate.ManualRetryConnection();
  // Counted before any time passes, so the retry itself has to report the end. The regular check
  // during the 4 seconds below must not report it again.
  EXPECT_EQ(countEnds(), 1);
  Run(4);
  EXPECT_EQ(countEnds(), 1);
  EXPECT_EQ(told, "gone back ");
}

TEST_F(KitTest, AConnectionLossEndsWhileTheScreenRests) {
  sdk::AnalyticsStorageHelper::Instance().IncrementGameCount();
  Device::Pretend("en", true);
  AddObject("Gate").Add<PlaneModeController>();
  std::string told;
  PlaneModeController::RegisterToInGameDisconnection([&] { told += "gone "; }, [&] { told += "back "; });
  Run(1);
  Device::Pretend("en", false);
  Run(7.3f);
  Device::Pretend("en", true);
  // Two seconds pass without frames and only 0.1 with them, so the return is noticed in time only
  // if the gate follows the clock rather than the frames.
  Clock::StandStill(2);
  Run(0.1f);
  EXPECT_EQ(told, "gone back ");
}

// A level does this when it starts again after a connection loss.
TEST_F(KitTest, AConnectionCallbackMayRegisterNewCallbacks) {
  sdk::AnalyticsStorageHelper::Instance().IncrementGameCount();
  Device::Pretend("en", true);
  AddObject("Gate").Add<PlaneModeController>();
  std::string told;
  // A text of this length lies on the heap and the callback holds its own copy. If replacing the
  // callbacks destroyed the one that is running, adding the word afterwards would read freed
  // memory.
  const std::string word = "back, as a text that is too long to lie within the callback ";
  const auto again = [&told] { told += "again "; };
  PlaneModeController::RegisterToInGameDisconnection(nullptr, [&told, word, again] {
    PlaneModeController::UnregisterFromInGameDisconnection();
    PlaneModeController::RegisterToInGameDisconnection(nullptr, again);
    told += word;
  });
  // The first return calls the original callback, which replaces itself, and the second return
  // calls the replacement. Neither registration has a callback for the loss.
  for (int i = 0; i < 2; ++i) {
    Device::Pretend("en", false);
    Run(7);
    Device::Pretend("en", true);
    Run(4);
  }
  EXPECT_EQ(told, word + "again ");
}

TEST_F(KitTest, ThrowingConnectionCallbacksDoNotStopTheWatch) {
  sdk::AnalyticsStorageHelper::Instance().IncrementGameCount();
  Device::Pretend("en", true);
  PlaneModeController& gate = AddObject("Gate").Add<PlaneModeController>();
  gate.popUpBlocker = AddObject("Popup");
  std::string told;
  // Makes a callback that notes its word before it throws, so the string shows that it was called.
  const auto tell = [&told](const char* word) {
    return [&told, word] {
      told += word;
      throw std::runtime_error("damaged");
    };
  };
  PlaneModeController::RegisterToInGameDisconnection(tell("gone "), tell("back "));
  // The second round proves that the watch goes on after both callbacks have thrown, and the popup
  // must close each time.
  for (int i = 0; i < 2; ++i) {
    Device::Pretend("en", false);
    Run(7);
    Device::Pretend("en", true);
    Run(4);
    EXPECT_FALSE(gate.popUpBlocker->IsActive());
  }
  EXPECT_EQ(told, "gone back gone back ");
}

// The popup opens at once, and callbacks that are registered now are called only when the connection is back.
TEST_F(KitTest, CallbacksRegisteredOfflineAreCalledWhenTheConnectionReturns) {
  sdk::AnalyticsStorageHelper::Instance().IncrementGameCount();
  PlaneModeController& gate = AddObject("Gate").Add<PlaneModeController>();
  gate.popUpBlocker = AddObject("Popup");
  std::string told;
  // The callback for the loss removes its own registration, so each call of watch hears of at most
  // one loss.
  const auto watch = [&told] {
    PlaneModeController::RegisterToInGameDisconnection(
        [&told] {
          told += "gone ";
          PlaneModeController::UnregisterFromInGameDisconnection();
        },
        [&told] { told += "back "; });
  };
  Device::Pretend("en", false);
  watch();
  Run(4);
  EXPECT_EQ(told, "gone ");
  // The device is still offline, but with nobody registered the popup has to close.
  EXPECT_FALSE(gate.popUpBlocker->IsActive());
  watch();
  EXPECT_TRUE(gate.popUpBlocker->IsActive());
  Run(2);
  Device::Pretend("en", true);
  Run(1.1);
  // The second registration was made offline, so it is told only of the return; another "gone"
  // would be wrong here.
  EXPECT_EQ(told, "gone back ");
  EXPECT_FALSE(gate.popUpBlocker->IsActive());
}

TEST_F(KitTest, TheRetryButtonShakesAtItsPlaceInTheScene) {
  Device::Pretend("en", false);
  PlaneModeController& gate = AddObject("Gate").Add<PlaneModeController>();
  Rect& button = AddObject("Popup").Add<Canvas>().Area().AddPanel("TryAgain", {});
  gate.popupTryAgainButton = button;
  button.SetPosition({0, 72});
  // The second retry comes 0.1 seconds into the first shake, while the button is displaced. It
  // must still come to rest at the place set above, and its height must not change at all.
  for (int i = 0; i < 2; ++i) {
    gate.ManualRetryConnection();
    Run(0.1);
    EXPECT_NE(button.Position().x, 0);
    EXPECT_EQ(button.Position().y, 72);
  }
  Run(0.5);
  EXPECT_EQ(button.Position(), Vec2(0, 72));
  Device::Pretend("en", true);
}

TEST_F(KitTest, DestroyingTheConnectionGateEndsItsPause) {
  sdk::AnalyticsStorageHelper::Instance().IncrementGameCount();
  Device::Pretend("en", false);
  PlaneModeController& gate = AddObject("Gate").Add<PlaneModeController>();
  // As a child of the gate, the popup is destroyed together with it.
  gate.popUpBlocker = gate.Object().AddChild("Popup");
  PlaneModeController::TryStartGame(nullptr);
  // The pause must end with the first gate even though another one exists.
  AddObject("Second gate").Add<PlaneModeController>();
  Run(0.1);
  EXPECT_TRUE(Clock::IsPaused());
  gate.Object().Destroy();
  // No frame runs after Destroy, so the pause has to end within that call.
  EXPECT_FALSE(Clock::IsPaused());
  Device::Pretend("en", true);
}

// The tuning arrives late, and switches the requirement for a connection off.
TEST_F(KitTest, TheConnectionGateOpensWhenLateTuningDisablesIt) {
  const auto tune = [](const std::string& items) {
    const std::string file = testing::TempDir() + "gate.json";
    // The stream is a temporary that closes at the end of this statement, so the file is complete
    // before it is loaded.
    std::ofstream(file) << items;
    Files::SetTuningFile(file);
    sdk::RemoteTuning::Load();
  };
  tune(R"({"PlaneModeConfig": {"PlaneModeEnabled": false}})");
  sdk::AnalyticsStorageHelper::Instance().IncrementGameCount();
  Device::Pretend("en", false);
  PlaneModeController& gate = AddObject("Gate").Add<PlaneModeController>();
  gate.popUpBlocker = AddObject("Popup");
  int started = 0;
  PlaneModeController::TryStartGame([&] { ++started; });
  // The gate still blocks at first, although the tuning was requested before it was created. It
  // opens within the 3.1 seconds below while the device stays offline.
  EXPECT_TRUE(gate.popUpBlocker->IsActive());
  EXPECT_FALSE(gate.VSCompleted());
  Run(3.1);
  EXPECT_TRUE(gate.VSCompleted());
  EXPECT_FALSE(gate.popUpBlocker->IsActive());
  PlaneModeController::TryStartGame([&] { ++started; });
  // Two starts were requested, one before and one after the opening, and the game must start only
  // once.
  EXPECT_EQ(started, 1);
  Device::Pretend("en", true);
  // The tuning and its file path are shared by all tests, so both are put back.
  tune("{}");
  Files::SetTuningFile("assets/tuning/live.json");
}

}  // namespace
}  // namespace game
