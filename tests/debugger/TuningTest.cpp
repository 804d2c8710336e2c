// The panel that tunes the second mode's towers must write back what it shows.
#include <gtest/gtest.h>

#include "debugger/PanelDebugController.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextField.h"
#include "game/island/rounds/ChunkSetting.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/parts/islanddata/PlayerInfo.h"

namespace debugger {
namespace {

void Write(const std::string& field, const std::string& text) {
  for (const Ref<engine::TextField>& it : All<engine::TextField>()) {
    if (it->Object().Name() == field) it->SetText(text);
  }
}
void Save() { GSEvents::Tower().TriggerEvent("UI", "SET_DATA", "SAVE"); }

TEST(Tuning, SavesTheFieldsBeforeTheFirstInvalidOne) {
  Files::SetPlayerFolder(testing::TempDir() + "tuning");
  Preferences::DeleteAll();
  PanelDebugController::AddTemplate();
  GameObject& canvas = Scenes::Active().AddObject("Canvas");
  canvas.Add<engine::Canvas>();
  canvas.Add<GSUIEventHandler>();
  PanelDebugController::Open();
  ASSERT_TRUE(First<PanelDebugController>());

  const ChunkSetting before = ChunkSetting::Instance();
  PlayerInfo& player = PlayerInfo::Instance();
  const int energy = player.energyResource.amount;
  player.lastEnergyUpdate = Date::UtcNow().AddSeconds(-3 * 24 * 3600);
  Write("Disk gap", " 17.5");
  Write("Cash", "0 ");  // with a space, as some keyboards add it
  Save();
  EXPECT_EQ(ChunkSetting::Instance().diskGap, 17.5f);
  EXPECT_EQ(ChunkSetting::Instance().minRotation, before.minRotation);
  EXPECT_EQ(player.cashResource.amount, 0);
  EXPECT_EQ(player.energyResource.amount, energy);

  Write("Disk gap", "12");
  Write("Energy", "many");
  Write("Cash", "500");
  Save();
  EXPECT_EQ(ChunkSetting::Instance().diskGap, 12);
  EXPECT_EQ(player.cashResource.amount, 0);

  Write("Energy", "7");
  Write("Tokens", "3");
  Write("Chunk gap", "inf");
  Save();
  EXPECT_EQ(ChunkSetting::Instance().chunkGap, before.chunkGap);
  EXPECT_NE(player.energyResource.amount, 7);
  Write("Chunk gap", "9");
  All<engine::Toggle>().front()->SetOn(!before.IsFinishDiskLuck);
  Write("Tokens", "?");
  Save();
  EXPECT_EQ(ChunkSetting::Instance().IsFinishDiskLuck, !before.IsFinishDiskLuck);  // is saved before the tokens
  EXPECT_EQ(player.energyResource.amount, 7);
  player.GetRemainingTime();
  EXPECT_EQ(player.energyResource.amount, 7);  // the days with full energy add nothing
  ChunkSetting::Instance() = before;
  Loop::Quit();
}

}  // namespace
}  // namespace debugger
