/*
 * Waits for the ball's signal that the coins are shown, then picks the screen that fits the level
 * just won and brings it up with sound, a spring and delayed confetti.
 */
#include "game/run/finish/ExoticLevelEndScreen.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/widgets/Confetti.h"
#include "game/run/ball/mc.h"

namespace game {
constexpr double secondsToConfetti = 1;

void ExoticLevelEndScreen::OnStart() {
  const KWZRemoteConfig& config = Config<KWZRemoteConfig>();
  if (!config.BonusLevels && !config.BossLevels) Object().SetActive(false);
}
void ExoticLevelEndScreen::OnEnabled() {
  for (const Ref<GameObject>& screen : {bonusEndScreen, bossEndScreen}) {
    if (screen) screen->SetActive(false);
  }
  // Keeps the ball that it subscribes to, so that OnDisabled unsubscribes from the same one.
  // Without a ball, no celebration is triggered.
  ball_ = mc::Instance();
  if (ball_) ball_->OnCoinViewShow.Add(this, &ExoticLevelEndScreen::OnCoinViewShow);
}
void ExoticLevelEndScreen::OnDisabled() {
  if (ball_) ball_->OnCoinViewShow.Remove(this, &ExoticLevelEndScreen::OnCoinViewShow);
}

void ExoticLevelEndScreen::OnCoinViewShow() {
  const KWZRemoteConfig& config = Config<KWZRemoteConfig>();
  const LevelType won = LevelChoice::LastWon();
  // Each kind of level needs its own switch in the tuning; other kinds of level pass without a
  // celebration.
  if (won == LevelType::ASRM && config.BonusLevels) Celebrate(bonusEndScreen);
  if (won == LevelType::BOSS && config.BossLevels) Celebrate(bossEndScreen);
}

void ExoticLevelEndScreen::Celebrate(const Ref<GameObject>& screen) {
  if (exoticLevelWonSound) SagaMapSoundManager::Play(*exoticLevelWonSound);
  // The sound does not depend on the screen, so it plays even if no screen is assigned.
  if (!screen) return;
  screen->SetActive(true);
  SpringUp(screen->Place(), 0.45f).Play(&screen->Place());
  CallAfter(this, RealSeconds(secondsToConfetti), [confetti = screen->FindBelow<Confetti>()] {
    if (confetti) confetti->Play();
  });
}

}  // namespace game
