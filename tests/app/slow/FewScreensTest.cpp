// Between two levels, the player has to get through few screens only.
#include <gtest/gtest.h>

#include "Journey.h"
#include "app/LevelPlayer.h"
#include "app/Program.h"
#include "app/Seen.h"
#include "engine/platform/Autoplay.h"
#include "engine/platform/Preferences.h"
#include "game/flow/IWorldMap.h"
#include "game/ui/popups/PopupManager.h"

namespace {

// Describes what is on show as one text. The order of the parts is fixed, so Play can notice a
// change by comparing two texts.
std::string Screen() {
  std::string now;
  if (const auto popups = game::PopupManager::Instance()) {
    for (const auto& popup : popups->ActivePopups()) now += popup->Id + " ";
  }
  const auto world = game::IWorldMap::Instance();
  if (world && world->IsWorldMap()) now += "WORLD ";
  if (world && world->IsHomeVisible()) now += "HOME ";
  for (const char* name : {"Play", "Tap to continue", "Pick 1", "New island"}) {
    if (app::FindSeen(name)) now += std::string("'") + name + "' ";
  }
  return now;
}

// Returns a record with a heading for each level reached and an entry for each change of screen.
std::string Play(app::DrivenGame& game) {
  std::string all, before;
  double idle = 0;
  int last = -1;
  game.player.reset();
  engine::Autoplay::isOn = true;
  while (true) {
    game.RunFrames(0.1);
    const int level = engine::Preferences::GetInt("currentMaxLevel");
    if (level >= 60) break;
    const std::string phase = app::Phase();
    // Starting from -1, this writes a heading even for level 0.
    if (level != last) all += "\n== won " + std::to_string(last = level) + ":";
    const std::string now = Screen() + (phase == "GAME" ? "GAME" : "");
    if (now != before) {
      all += " | " + now;
      idle = 0;
    }
    before = now;
    idle += 0.1;
    // Counts from the last change of the text; a minute without one ends the run with a
    // description of the interface.
    if (idle > 60) return all + app::DescribeInterface();
    // Leaves a new screen alone for half a second, then taps about every half second.
    if (idle < 0.5 || static_cast<int>(idle * 10) % 5 != 0) continue;
    if (phase == "GAME" || phase == "BONUSEND") {
      app::TapOneOf(game, {"No thanks", "Open chest"});
    } else if (!app::TapWhatLeadsOn(game)) {
      game.Tap({0.5f, 0.45f});
    }
  }
  return all;
}

// The record is printed for reading and not compared with a limit.
TEST(FewScreens, BetweenTwoLevels) {
  const std::string said = Player("screens", 0.2f, 8, Play).Result();
  std::fputs(said.c_str(), stdout);
}

}  // namespace
