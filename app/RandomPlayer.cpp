#include "app/RandomPlayer.h"

#include <array>
#include <stdexcept>

#include "app/IslandPlayer.h"
#include "app/Seen.h"
#include "base/Random.h"
#include "engine/input/Input.h"
#include "engine/platform/Autoplay.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/levels/LevelChoice.h"
#include "game/master/run/VortelMasterCore.h"
#include "game/ui/LocalizationManager.h"
#include "sdk/ads/SimulatedAds.h"
#include "sdk/lyr/SimulatedLyr.h"

namespace app {
using namespace engine;

static base::Vec2 AnyPlace(base::Random& random) { return {random.Between(0.0f, 1.0f), random.Between(0.0f, 1.0f)}; }

static void TouchSomething(DrivenGame& game, base::Random& random) {
  const std::vector<Interface::Seen> seen = Interface::WhatIsSeen();
  if (const int choice = random.Below(3); choice == 0) {
    game.finger.Press(AnyPlace(random));
    game.Drag(AnyPlace(random), random.Between(0.1f, 0.6f));
    game.finger.Release();
  } else if (choice == 1 || seen.empty()) {
    game.Tap(AnyPlace(random));
  } else {
    game.Tap(MiddleOf(seen[static_cast<std::size_t>(random.Below(static_cast<int>(seen.size())))]));
  }
}

void TapRandomly(DrivenGame& game, double seconds) {
  base::Random random(game.seed);
  for (const base::Date start = game.date; game.date.SecondsSince(start) < seconds;) {
    TouchSomething(game, random);
    game.RunFrames(random.Between(0.0f, 0.3f));
  }
}

static std::string Phase() {
  const Thing phase("state", "phase");
  try {
    return phase.Present();
  } catch (const std::exception&) {
    return "";  // no level has been loaded yet
  }
}

static bool SeesReasonToWait() {
  const std::string pause = game::LocalizationManager::GetString("SHORT_BREAK");
  return std::ranges::any_of(std::array{"CloseAdvert", "Close", "TryAgain", "Resume", pause.c_str()},
                             [](const char* name) { return FindSeen(name).has_value(); });
}

// Time may stand still only as long as the player sees why.
static void ExpectTimeToGoOn(DrivenGame& game) {
  for (int frame = 0; Clock::FrameTime() == 0 && !SeesReasonToWait(); ++frame) {
    if (frame > 60) throw std::runtime_error("time stands still, and nothing says why");
    game.RunFrame();
  }
}

// Nothing may lock the player out for long. During a run he has the tower.
static void ExpectSomethingToDo(DrivenGame& game) {
  constexpr double patience = 10;
  const auto isThere = [] {
    const auto island = First<game::VortelMasterCore>();
    return Phase() == "GAME" || (island && island->IsRunning()) ||
           std::ranges::any_of(Interface::WhatIsSeen(), &Interface::Seen::takesTaps);
  };
  for (const base::Date start = game.date; !isThere(); game.RunFrame()) {
    if (game.date.SecondsSince(start) > patience) throw std::runtime_error("there is nothing to tap");
  }
}

// Whatever the advert networks can do wrong, one after the other.
static void ChangeAdverts() {
  using enum sdk::SimulatedLyr::Answers;
  bool& areSilent = sdk::SimulatedAds::Debug::neverAnswers;
  areSilent = !areSilent;
  static int faults = 0;
  sdk::SimulatedLyr::Debug::answers = areSilent ? std::array{Never, Late, Wrongly}[faults++ % 3] : Well;
}

void MakeTrouble(DrivenGame& game, double seconds) {
  base::Random random(game.seed);
  const bool& adsAreSilent = sdk::SimulatedAds::Debug::neverAnswers;
  for (int left = game.FramesIn(seconds); left > 0;) {
    const long long before = game.Frames();
    if (random.Below(game.online ? 50 : 8) == 0) game.SetOnline(!game.online);
    if (random.Below(adsAreSilent ? 15 : 30) == 0) ChangeAdverts();
    if (random.Below(15) == 0) Autoplay::isOn = !Autoplay::isOn;  // so that levels are won, too
    if (random.Below(20) == 0) Input::ReportBackKey();
    if (random.Below(30) == 0) {
      if (random.Below(2) == 0) game.finger.Press(AnyPlace(random));
      game.Leave(random.Between(0.0f, 100.0f));
      game.finger.Release();
    }
    TouchSomething(game, random);
    game.RunFrames(random.Between(0.0f, 0.6f));
    ExpectTimeToGoOn(game);
    ExpectSomethingToDo(game);
    left -= static_cast<int>(game.Frames() - before);
  }
  game.SetOnline(true);
  if (adsAreSilent) ChangeAdverts();
  Autoplay::isOn = false;
}

void GoToLevel(DrivenGame& game, int level) {
  using Keys = game::PlayerPrefsKeys;
  constexpr double patience = 20, settled = 0.5;  // the home screen opens over a level that is ready for a moment
  constexpr int never = 1'000'000;
  if (game.HasStarted()) throw std::runtime_error("comes too late: the game runs");
  if (level < 1) throw std::runtime_error("levels begin with 1");
  const int won = level - 1;
  game::LevelChoice::Choose(game::LevelType::NORMAL);
  Keys::VORTEL_CURRENT_LEVEL.Set(won);
  for (const char* reached :
       {Keys::VORTEL_CURRENT_MAX_LEVEL, Keys::VORTEL_CURRENT_MAX_OPENNED_CHEST, Keys::EXOTIC_SHOWED_POPUP}) {
    Preferences::Set(reached, won);
  }
  for (const char* known : {Keys::MASTER_POPUP_SHOWED, Keys::MISSION_ONBOARDED}) Preferences::Set(known, 1);
  Preferences::Set(Keys::RACE_NEXT_TIME_TO_ASK, never);

  const base::Date start = game.date;
  for (int ready = 0; ready < game.FramesIn(settled); ready = Phase() == "MAIN_MENU" ? ready + 1 : 0) {
    if (game.date.SecondsSince(start) > patience) throw std::runtime_error("there is no way into the level");
    if (!TapOneOf(game, {"Play"})) game.RunFrame();
  }
}

bool TapOneOf(DrivenGame& game, std::initializer_list<const char*> names) {
  for (const char* name : names) {
    const auto seen = FindSeen(name);
    if (!seen || !seen->takesTaps) continue;
    game.Tap(MiddleOf(*seen));
    return true;
  }
  return false;
}

bool TapWhatLeadsOn(DrivenGame& game) {
  return TapOneOf(
      game, {"Pick 1", "CloseAdvert", "Close", "Back", "TryAgain", "Resume", "No thanks", "Maybe later", "Skip",
             "Claim", "Continue", "Next", "Go on", "Open chest", "Play", "Back to my level", "Open missions",
             "Start mission"});
}

void WinLevel(DrivenGame& game, double seconds) {
  base::Date start = game.date;
  const auto goOnUntil = [&](const char* step, const std::function<bool(const std::string&)>& isReached) {
    while (!isReached(Phase())) {
      if (First<game::VortelMasterCore>()) {  // the game may begin there, and who is new has lessons before he can go
        LeaveTheIsland(game, 1200);
        start = game.date;
      }
      Autoplay::isOn = true;
      if (game.date.SecondsSince(start) > seconds) throw std::runtime_error(std::string("there is no way ") + step);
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
