#include "game/home/races/RaceModeUIDuringGameplay.h"

#include "engine/scene/GameObject.h"
#include "engine/tween/Tween.h"
#include "game/common/config/Config.h"
#include "game/common/config/RaceConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/run/ball/mc.h"
#include "game/run/flow/GameManager.h"
#include "game/run/lives/ReviveManager.h"

namespace game {

void RaceModeUIDuringGameplay::OnStart() {
  const Ref<GameManager> game = Expected<GameManager>();
  if (!game) return;
  game->onLevelStart.Add(this, &RaceModeUIDuringGameplay::LevelStart);
  game->onLevelFail.Add(this, &RaceModeUIDuringGameplay::LevelOver);
  if (const Ref<ReviveManager> revive = Expected<ReviveManager>()) {
    revive->OnRevive.Add(this, &RaceModeUIDuringGameplay::LevelStart);
  }
}

void RaceModeUIDuringGameplay::PrepareForNewLevel() {
  StopTweens(this);
  if (isThere_) Object().SetActive(true);
}

void RaceModeUIDuringGameplay::LevelStart() {
  Object().SetActive(Config<KWZRaceModeRemoteConfig>().RaceModeUIDuringGameplay);
}
// Hides the bar when the win is shown. The score may still count up before.
void RaceModeUIDuringGameplay::LevelWon() {
  const auto isShown = [ball = mc::Instance()] { return !ball || ball->winCheck; };
  if (isShown()) return LevelOver();
  CallAfter(this, Until(isShown), [this] { LevelOver(); });
}
void RaceModeUIDuringGameplay::LevelOver() { Object().SetActive(false); }

}  // namespace game
