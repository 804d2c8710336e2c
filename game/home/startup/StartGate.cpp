#include "game/home/startup/StartGate.h"

#include "base/Log.h"
#include "engine/platform/Clock.h"
#include "engine/platform/PlayerFolder.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"

namespace game {
using engine::PlayerFolder;
using State = PlayerFolder::State;

// All in seconds from the start, except `pause`.
constexpr double tellAfter = 3;    // shows a message; most waits end earlier, when another copy of the game has ended
constexpr double repairAfter = 6;  // treats files as damaged that still cannot be read
// Ends the program if another copy uses the files; the player has read the message by then.
constexpr double giveUpAfter = 9;
constexpr double pause = 0.5;  // between two checks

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
      LogError("Another copy of the game is already running with the same files. This copy ends.");
      hasGivenUp_ = true;
      co_return;
    }
    co_await RealSeconds(pause);
  }
  Scenes::Load(Object().HomeScene().Name());
}

}  // namespace game
