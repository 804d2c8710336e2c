// The player sees only a few screens between two levels. The map and the country, which are home, do not count.
#include <gtest/gtest.h>

#include <set>

#include "app/DrivenGame.h"
#include "app/LevelPlayer.h"
#include "app/Program.h"
#include "app/Seen.h"
#include "engine/platform/Autoplay.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/popups/PopupManager.h"
#include "game/run/flow/IWorldMap.h"
#include "tests/engine/OwnProcess.h"

namespace {

using Screens = std::set<std::string>;

// Adds the name of everything on show at this moment. PlayTo calls this after each step of a tenth
// of a second, and the set keeps a name once however long the screen stays. Popups enter with
// their id; screens that are no popups are recognised by a control that can be seen on them. At
// home, nothing is added.
void AddVisible(Screens& screens) {
  if (const auto popups = game::PopupManager::Instance()) {
    for (const auto& popup : popups->ActivePopups()) screens.insert(popup->Id);
  }
  if (const auto world = game::IWorldMap::Instance(); world && world->IsWorldMap()) screens.insert("map of the world");
  const std::pair<const char*, const char*> others[] = {{"Tap to continue", "growing country"},
                                                        {"Pick 1", "choice of a country"},
                                                        {"YOUR OWN ISLAND!", "news of the island"},
                                                        {"Open missions", "news of the challenges"}};
  for (const auto& [control, name] : others) {
    if (app::FindSeen(control)) screens.insert(name);
  }
}

// Celebrations that come once in some days may take more room.
std::size_t MostScreens(const Screens& screens) {
  // Comes first, so a break with the league's reward may have six screens whatever else is in it.
  // Below, a chest counts as a season's prize only together with the growing country: both raise
  // the limit to 3, either one alone leaves it at 2.
  if (screens.contains("league-reward")) return 6;  // a promotion
  const bool hasSeasonPrize = screens.contains("growing country") && screens.contains("trophy-chest");
  return screens.contains("world-news") || screens.contains("choice of a country") || hasSeasonPrize ? 3 : 2;
}

std::string PlayTo(app::DrivenGame& game, int last) {
  using game::PlayerPrefsKeys;
  constexpr double step = 0.1, betweenTaps = 0.5, patience = 90;  // seconds
  std::string crowded;
  Screens screens;
  double waited = 0, untilTap = 0;
  bool wasRunning = false;
  // A round is one time step, not one level: the level is read from the preferences further down.
  // The break after the last level is not judged, because the loop ends as soon as that level is
  // reached.
  for (int level = 0; level < last; waited += step, untilTap -= step) {
    game.RunFrames(step);
    engine::Autoplay::isOn = true;
    const std::string phase = app::Phase();
    const bool isRunning = phase == "GAME";
    // The patience of 90 seconds applies to each level and to each break separately.
    if (isRunning != wasRunning) waited = 0;
    if (waited > patience)
      return "the game does not continue after level " + std::to_string(level) + app::DescribeInterface();
    // A break is judged when the next level begins. The set then holds all that was seen since the
    // level before began, including popups during that level.
    if (isRunning && !wasRunning) {
      if (screens.size() > MostScreens(screens)) {
        crowded += "\nafter level " + std::to_string(level) + ":";
        for (const std::string& screen : screens) crowded += " " + screen + ",";
      }
      screens.clear();
    }
    wasRunning = isRunning;
    level = engine::Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL);
    AddVisible(screens);
    // Frames and the record go on between taps, so short-lived screens are noticed too.
    if (untilTap > 0) continue;
    untilTap = betweenTaps;
    if (isRunning || phase == "BONUSEND") {
      app::TapOneOf(game, {"No thanks", "Open chest"});  // the room with the chests comes before the win is shown
    } else if (!app::TapWhatLeadsOn(game)) {
      game.Tap({0.5f, 0.45f});
    }
  }
  return crowded;
}

// Keeps only the pointer to the date, so the text must outlive the returned function, as a literal
// does.
std::function<std::string()> PlayFrom(const char* date) {
  return [date] {
    app::DrivenGame game(app::StartGame);
    game.date = base::Date::Parse(date);
    return PlayTo(game, 60);
  };
}

TEST(FewScreens, LieBetweenTwoLevels) {
  OwnProcess usual(OwnProcess::NewFolder("usual"), PlayFrom("2026-03-01 10:00"));
  OwnProcess inSeason(OwnProcess::NewFolder("season"), PlayFrom("2026-11-01 10:00"));
  EXPECT_EQ(usual.Result(), "");
  EXPECT_EQ(inSeason.Result(), "");
}

}  // namespace
