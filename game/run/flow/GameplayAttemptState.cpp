#include "game/run/flow/GameplayAttemptState.h"

namespace game {

void GameplayAttemptState::Prepare() {
  StartProperties.reset();
  Suspended = Started = Completed = false;
  ++Generation;
  turn.Next();
}

void GameplayAttemptState::Suspend() {
  Suspended = true;
  ++Generation;
  turn.Next();
}

bool GameplayAttemptState::TryStart(int generation, int levelNumber, int analyticsLevel) {
  if (!IsCurrent(generation) || Started) return false;
  LevelNumber = levelNumber;
  AnalyticsLevel = analyticsLevel;
  Started = true;
  return true;
}

bool GameplayAttemptState::TryComplete() {
  if (Suspended || !Started || Completed) return false;
  Completed = true;
  return true;
}

void GameplayAttemptState::CaptureStartProperties(const sdk::Properties& properties) {
  if (Started && !Suspended && !Completed && !StartProperties) StartProperties = properties;
}

}  // namespace game
