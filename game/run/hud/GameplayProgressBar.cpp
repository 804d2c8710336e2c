#include "game/run/hud/GameplayProgressBar.h"

#include <cmath>

#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/Expected.h"
#include "game/run/ball/mc.h"
#include "game/run/finish/MultiplierFeedback.h"
#include "game/run/finish/ScoreStreak.h"

namespace game {

void GameplayProgressBar::OnEnabled() {
  if (const Ref<mc> ball = Expected<mc>()) ball->BonusEndStarted.Add(this, &GameplayProgressBar::HideForBonusEnd);
  MultiplierFeedback::StepColorChanged.Add(this, &GameplayProgressBar::SetFillColor);
  GoToTarget();
}
void GameplayProgressBar::OnDisabled() {
  if (const Ref<mc> ball = mc::Instance()) ball->BonusEndStarted.Remove(this, &GameplayProgressBar::HideForBonusEnd);
  MultiplierFeedback::StepColorChanged.Remove(this, &GameplayProgressBar::SetFillColor);
}

static void Write(int level, const Ref<Label>& first, const Ref<Label>& second) {
  for (const Ref<Label>& label : {first, second}) {
    if (label) label->SetText(std::to_string(level));
  }
}

void GameplayProgressBar::SetFromLevel(int level) { Write(level, fromLevelLabel, fromLevelLabelLegacy); }
void GameplayProgressBar::SetToLevel(int level) { Write(level, toLevelLabel, toLevelLabelLegacy); }

void GameplayProgressBar::SetProgressTarget(float value) {
  if (progressComplete_) return;
  progressTarget_ = value;
  GoToTarget();
}
void GameplayProgressBar::CompleteProgress() {
  SetProgressTarget(1);
  progressComplete_ = true;
}
void GameplayProgressBar::HideForBonusEnd() {
  CompleteProgress();
  if (!ScoreStreak::MultiplierEnabled()) Object().SetActive(false);
}
void GameplayProgressBar::ResetProgress() {
  progressComplete_ = false;
  if (progressionImage) progressionImage->SetFill(0);
  SetProgressTarget(0);
  ResetFillColor();
}

void GameplayProgressBar::GoToTarget() {
  isProgressAnimating_ = progressionImage && progressionImage->Fill() != progressTarget_;
}
void GameplayProgressBar::OnFrame() {
  if (!isProgressAnimating_ || !progressionImage) return;
  const float fill = Mix(progressionImage->Fill(), progressTarget_, 0.1f);
  isProgressAnimating_ = std::abs(progressTarget_ - fill) >= 0.001f;
  progressionImage->SetFill(isProgressAnimating_ ? fill : progressTarget_);
}

void GameplayProgressBar::SetFillColor(Color color) {
  if (progressionImage) {
    if (!defaultFillColor_) defaultFillColor_ = progressionImage->Color();
    progressionImage->SetColor(color);
  }
  if (fromLevelBackground) {
    if (!defaultFromLevelColor_) defaultFromLevelColor_ = fromLevelBackground->Color();
    fromLevelBackground->SetColor(color);
  }
}
void GameplayProgressBar::ResetFillColor() {
  if (progressionImage && defaultFillColor_) progressionImage->SetColor(*defaultFillColor_);
  if (fromLevelBackground && defaultFromLevelColor_) fromLevelBackground->SetColor(*defaultFromLevelColor_);
}

}  // namespace game
