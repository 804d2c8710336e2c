#include "debugger/DebugCommands.h"
#include "game/run/tower/AutoPlayer.h"
#include "tests/game/common/helpers/KitTest.h"

namespace debugger {
namespace {
using CheatsTest = game::KitTest;

// The autoplayer would also hide the tab bar.
TEST_F(CheatsTest, AutoPlayStaysOffOnTheMap) {
  const auto& player = AddObject("Waits for the next level").Add<game::AutoPlayer>();
  DebugCommands::AutoPlay();
  EXPECT_FALSE(player.autoPlayActive);
}

}  // namespace
}  // namespace debugger
