// Who waits for the chest room hears of it once, unless he has left the level.
#include "game/meta/rewards/chests/ChestRoomKeysManager.h"
#include "game/ui/popups/ScenePopupBindings.h"
#include "tests/game/ui/PopupTest.h"

namespace game {
namespace {

TEST_F(PopupTest, TheChestRoomLeadsOnUnlessTheLevelIsLeft) {
  AddManager({.popups = {Row("offline", 1), Row(ChestRoomKeysManager::popup)}});
  GameObject& scene = AddObject("Scene");
  scene.Add<ScenePopupBindings>().Add(ChestRoomKeysManager::popup);
  ChestRoomKeysManager& keys = scene.Add<ChestRoomKeysManager>();
  int calls = 0;
  const auto count = [&calls] { ++calls; };
  keys.TryOpenChestRoom(count);
  EXPECT_EQ(calls, 1) << "there are no keys";
  EXPECT_NO_THROW(keys.TryOpenChestRoom({})) << "nobody has to wait";
  ChestRoomKeysManager::SetKeysCount(3);
  manager->Enqueue("offline");
  keys.TryOpenChestRoom(count);
  EXPECT_EQ(calls, 1);
  Run(4);
  EXPECT_EQ(calls, 2) << "another popup stays open";
  keys.TryOpenChestRoom(count);
  manager->Suspend();
  EXPECT_EQ(calls, 2) << "the player is on his way to another scene";
}

}  // namespace
}  // namespace game
