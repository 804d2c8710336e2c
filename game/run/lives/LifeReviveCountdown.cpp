#include "game/run/lives/LifeReviveCountdown.h"

#include "base/Text.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/common/helpers/Expected.h"
#include "game/run/flow/FSMManager.h"
#include "game/run/flow/GameManager.h"
#include "game/run/lives/ReviveManager.h"

namespace game {

void LifeReviveCountdown::OnCreated() {
  FSMManager::LifeUsed.Add(this, &LifeReviveCountdown::Show);
  if (!isReviving_) SuspendForLevelTransition();  // hidden until a life is used, unless Show has activated the object
}

void LifeReviveCountdown::Show() {
  const Ref<GameManager> game = GameManager::Instance();
  if (!game || !game->HasActiveAttempt()) return;
  attemptGeneration_ = game->AttemptGeneration();
  timer_ = 0;
  isReviving_ = true;
  Object().SetActive(true);
  ShowSeconds();
}

void LifeReviveCountdown::OnFrame() {
  if (!isReviving_) return;
  const Ref<GameManager> game = GameManager::Instance();
  if (!game || !game->IsAttemptCurrent(attemptGeneration_)) return SuspendForLevelTransition();
  timer_ += Clock::FrameTime();
  if (timer_ < static_cast<float>(timeToRevive)) return ShowSeconds();
  Revive();
}

void LifeReviveCountdown::Revive() {
  SuspendForLevelTransition();
  if (const Ref<ReviveManager> revives = Expected<ReviveManager>()) revives->TriggerRevive();
}

void LifeReviveCountdown::ShowSeconds() {
  if (!countdownText) return;
  const std::string text = Format("{}", static_cast<int>(std::ceil(static_cast<float>(timeToRevive) - timer_)));
  if (text == countdownText->Text()) return;
  FinishTweens(countdownText->Place());
  countdownText->Place().ScaleTo(0.2f, 0.2f).Relative().Punch().Play(this);
  countdownText->SetText(text);
}

void LifeReviveCountdown::SuspendForLevelTransition() {
  if (countdownText) {
    FinishTweens(countdownText->Place());
    countdownText->SetText("");
  }
  isReviving_ = false;
  Object().SetActive(false);
}

}  // namespace game
