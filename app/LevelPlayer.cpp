#include "app/LevelPlayer.h"

#include <functional>
#include <stdexcept>

#include "app/IslandPlayer.h"
#include "app/Seen.h"
#include "engine/platform/Autoplay.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/island/rounds/VortelMasterCore.h"
#include "game/levels/nextlevel/LevelChoice.h"

namespace app {
using namespace engine;

std::string Phase() {
  const Thing phase("state", "phase");
  try {
    return phase.Present();
  } catch (const std::exception&) {
    return "";
  }
}

void ComeToLevel(const DrivenGame& game, int level) {
  using Keys = game::PlayerPrefsKeys;
  constexpr int never = 1'000'000;
  if (game.HasStarted())
    throw std::runtime_error("this command is only allowed before the first frame, and the game already runs");
  if (level < 1) throw std::runtime_error("the first level is 1");
  const int won = level - 1;
  game::LevelChoice::Choose(game::LevelType::NORMAL);
  Keys::VORTEL_CURRENT_LEVEL.Set(won);
  for (const char* reached :
       {Keys::VORTEL_CURRENT_MAX_LEVEL, Keys::VORTEL_CURRENT_MAX_OPENNED_CHEST, Keys::EXOTIC_SHOWED_POPUP}) {
    Preferences::Set(reached, won);
  }
  for (const char* known : {Keys::MASTER_POPUP_SHOWED, Keys::MISSION_ONBOARDED, Keys::WORLD_NEWS_SHOWED}) {
    Preferences::Set(known, 1);
  }
  Preferences::Set(Keys::RACE_NEXT_TIME_TO_ASK, never);
  constexpr int placeWithoutNews = 190;  // the next wins do not show the league
  if (!Preferences::Has(Keys::LEAGUE_RANK)) Preferences::Set(Keys::LEAGUE_RANK, placeWithoutNews);
}

void GoToLevel(DrivenGame& game, int level) {
  constexpr double patience = 20, settled = 0.5;  // seconds; the home screen opens with a delay
  ComeToLevel(game, level);
  const base::Date start = game.date;
  for (int ready = 0; ready < game.FramesIn(settled); ready = Phase() == "MAIN_MENU" ? ready + 1 : 0) {
    if (game.date.SecondsSince(start) > patience)
      throw std::runtime_error("the driven run found no way into the level");
    if (!TapOneOf(game, {"Close", "Play"})) game.RunFrame();
  }
}

std::optional<engine::Interface::Seen> LookFor(DrivenGame& game, const std::string& name) {
  constexpr double patience = 3;
  std::optional<Interface::Seen> seen;
  game.RunFrames(patience, [&] {
    seen = FindSeen(name);
    return !seen || !seen->isHeldBack;
  });
  return seen;
}

bool TapOneOf(DrivenGame& game, std::initializer_list<const char*> names) {
  for (const char* name : names) {
    const auto seen = LookFor(game, name);
    if (!seen || !seen->takesTaps) continue;
    game.Tap(MiddleOf(*seen));
    return true;
  }
  return false;
}

bool TapWhatLeadsOn(DrivenGame& game) {
  return TapOneOf(game, {"Pick 1",        "Pick 2",       "Pick 3",   "CloseAdvert", "Close",
                         "Back",          "TryAgain",     "Resume",   "No thanks",   "Maybe later",
                         "Skip",          "Claim",        "Continue", "Next",        "Go on",
                         "Open chest",    "Play",         "Again",    "Try again",   "Back to my level",
                         "Open missions", "Start mission"});
}

void LeaveWin(DrivenGame& game, double seconds) {
  const base::Date start = game.date;
  for (std::string phase = Phase(); phase == "SUCCESS"; phase = Phase()) {
    if (game.date.SecondsSince(start) > seconds) throw std::runtime_error("the won level does not end");
    const bool hasTapped = TapOneOf(game, {"Next", "Go on"});
    game.RunFrames(hasTapped ? 0.5 : 0.05);
  }
}

void WinLevel(DrivenGame& game, double seconds) {
  base::Date start = game.date;
  const auto goOnUntil = [&](const char* step, const std::function<bool(const std::string&)>& isReached) {
    while (!isReached(Phase())) {
      if (First<game::VortelMasterCore>()) {  // new players cannot leave the second mode before its lessons end
        LeaveTheIsland(game, 1200);
        start = game.date;
      }
      Autoplay::isOn = true;
      if (game.date.SecondsSince(start) > seconds)
        throw std::runtime_error(std::string("the driven run found no way ") + step);
      if (!TapWhatLeadsOn(game)) game.Tap({0.5f, 0.5f});
      game.RunFrames(0.5);
    }
  };
  goOnUntil("into a level", [](const std::string& phase) { return phase == "GAME"; });
  goOnUntil("to a win", [](const std::string& phase) { return phase == "SUCCESS"; });
  goOnUntil("out of a won level", [](const std::string& phase) { return phase == "END" || phase == "MAIN_MENU"; });
  goOnUntil("into the next level", [](const std::string& phase) { return phase == "GAME"; });
  Autoplay::isOn = false;
}

}  // namespace app
