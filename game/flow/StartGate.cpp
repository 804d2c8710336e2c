#include "game/flow/StartGate.h"

#include "base/Log.h"
#include "engine/platform/Clock.h"
#include "engine/platform/PlayerFolder.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"

namespace game {
using engine::PlayerFolder;
using State = PlayerFolder::State;

// In seconds from the start.
constexpr double tellAfter = 3;    // mostly it has passed by then: another copy was just ending
constexpr double repairAfter = 6;  // what the disk cannot read by now is damaged
constexpr double giveUpAfter = 9;  // with another copy in use, when the player has read why
constexpr double pause = 0.5;      // between two tries

bool StartGate::IsClosed() { return PlayerFolder::Check() != State::Ready; }

void StartGate::OnStart() { StartRoutine(Wait()); }

Routine StartGate::Wait() {
  const double start = Clock::RealTime();
  State state = PlayerFolder::Check();
  for (; state != State::Ready; state = PlayerFolder::Check()) {
    const double waited = Clock::RealTime() - start;
    const bool isInUse = state == State::InUse;
    if (unreadable) unreadable->SetActive(!isInUse && waited >= tellAfter);
    if (inUse) inUse->SetActive(isInUse && waited >= tellAfter);
    if (!isInUse && waited >= repairAfter) PlayerFolder::SetDamagedAside();
    if (isInUse && waited >= giveUpAfter) {
      LogError("The game is open already, with the same files. This one ends.");
      hasGivenUp_ = true;
      co_return;
    }
    co_await RealSeconds(pause);
  }
  Scenes::Load(Object().HomeScene().Name());
}

}  // namespace game
