#include "app/RandomPlayer.h"

#include <array>
#include <stdexcept>

#include "app/LevelPlayer.h"
#include "app/Seen.h"
#include "base/Random.h"
#include "engine/input/Input.h"
#include "engine/platform/Autoplay.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "game/island/panels/SimulatedStore.h"
#include "game/island/rounds/VortelMasterCore.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/controls/TouchToStart.h"
#include "sdk/ads/MorvikAds.h"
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

static bool SeesReasonToWait() {
  if (sdk::MorvikAds::CoversGame()) return true;  // by the reports of the network, which may be late
  const std::string pause = game::LocalizationManager::GetString("SHORT_BREAK");
  const std::string banner = game::LocalizationManager::GetString("TAP_TO_RESUME");
  const std::array<std::string, 7> reasons = {"CloseAdvert", "StopWaiting", "Close", "TryAgain",
                                              "Resume",      pause,         banner};
  return std::ranges::any_of(reasons, [](const std::string& name) { return FindSeen(name).has_value(); });
}

// Throws if time stands still while the screen shows no reason for it, such as a popup or an advert.
static void ExpectTimeToGoOn(DrivenGame& game) {
  for (int frame = 0; Clock::FrameTime() == 0 && !SeesReasonToWait(); ++frame) {
    if (frame > 60) throw std::runtime_error("the game's time stands still, but the screen shows no reason");
    game.RunFrame();
  }
}

// The player must always find something to do. During a run, and before it, that is the tower.
static void ExpectSomethingToDo(DrivenGame& game) {
  constexpr double patience = 25;  // seconds; opening a continent takes some time
  const auto isThere = [] {
    const auto island = First<game::VortelMasterCore>();
    const bool hasTower = Phase() == "GAME" || (Phase() == "MAIN_MENU" && !game::TouchToStart::IsLevelHidden());
    return hasTower || (island && island->IsRunning()) ||
           std::ranges::any_of(Interface::WhatIsSeen(), &Interface::Seen::takesTaps);
  };
  for (const base::Date start = game.date; !isThere(); game.RunFrame()) {
    if (game.date.SecondsSince(start) > patience)
      throw std::runtime_error("there has been nothing to tap for 25 seconds");
  }
}

// Gives the advert networks the next fault that they can have, or none.
static void ChangeAdverts(bool areFaulty) {
  using enum sdk::SimulatedLyr::Answers;
  constexpr std::array answers = {Never, None, Late, None, Wrongly};
  static std::size_t faults = 0;
  const auto answer = areFaulty ? answers[faults++ % answers.size()] : Well;
  sdk::SimulatedLyr::Debug::answers = answer;
  sdk::SimulatedAds::Debug::hasNone = answer == None;
  sdk::SimulatedAds::Debug::neverAnswers = answer == Never;
  sdk::SimulatedAds::Debug::neverEnds = answer == Late || answer == Wrongly;
}

// Lets the store refuse payments, or answer them late.
static void ChangeStore(base::Random& random) {
  using game::SimulatedStore;
  using enum SimulatedStore::Payment;
  SimulatedStore::Debug::payment = std::array{Made, Refused, MadeLater}[static_cast<std::size_t>(random.Below(3))];
  SimulatedStore::Debug::seconds = random.Between(0.0f, 100.0f);
}

void MakeTrouble(DrivenGame& game, double seconds) {
  base::Random random(game.seed);
  bool areAdvertsFaulty = false;
  for (double left = game.FramesIn(seconds); left > 0;) {
    const double before = game.Frames();
    if (random.Below(game.online ? 50 : 8) == 0) game.SetOnline(!game.online);
    if (random.Below(areAdvertsFaulty ? 15 : 30) == 0) ChangeAdverts(areAdvertsFaulty = !areAdvertsFaulty);
    if (random.Below(30) == 0) ChangeStore(random);
    if (random.Below(15) == 0) Autoplay::isOn = !Autoplay::isOn;  // so that some levels are won
    if (random.Below(20) == 0) Input::ReportBackKey();
    if (random.Below(30) == 0) {
      if (random.Below(2) == 0) game.finger.Press(AnyPlace(random));
      game.Leave(random.Between(0.0f, 100.0f));
      game.finger.Release();
    }
    if (random.Below(10) == 0) game.otherFinger.Press(AnyPlace(random));
    if (random.Below(5) == 0) game.otherFinger.Release();
    TouchSomething(game, random);
    game.RunFrames(random.Between(0.0f, 0.6f));
    ExpectTimeToGoOn(game);
    ExpectSomethingToDo(game);
    left -= game.Frames() - before;
  }
  game.otherFinger.Release();
  game.SetOnline(true);
  ChangeAdverts(false);
  game::SimulatedStore::Debug::payment = game::SimulatedStore::Payment::Made;
  game::SimulatedStore::Debug::seconds = 0.8;
  Autoplay::isOn = false;
}

}  // namespace app
