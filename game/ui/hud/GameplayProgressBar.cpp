#include "game/ui/hud/GameplayProgressBar.h"

#include <cmath>

#include "engine/scene/GameObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/presentation/levelend/MultiplierFeedback.h"
#include "game/presentation/levelend/ScoreStreak.h"
#include "game/tower/ball/mc.h"

namespace game {

void GameplayProgressBar::OnEnabled() {
  if (const Ref<mc> ball = mc::Instance()) ball->BonusEndStarted.Add(this, &GameplayProgressBar::HideForBonusEnd);
  MultiplierFeedback::StepColorChanged.Add(this, &GameplayProgressBar::SetFillColor);
}
void GameplayProgressBar::OnDisabled() {
  if (const Ref<mc> ball = mc::Instance()) ball->BonusEndStarted.Remove(this, &GameplayProgressBar::HideForBonusEnd);
  MultiplierFeedback::StepColorChanged.Remove(this, &GameplayProgressBar::SetFillColor);
}

void GameplayProgressBar::SetFromLevel(int level) {
  if (_fromLevelLabel) _fromLevelLabel->SetText(std::to_string(level));
}
void GameplayProgressBar::SetToLevel(int level) {
  if (_toLevelLabel) _toLevelLabel->SetText(std::to_string(level));
}

void GameplayProgressBar::SetProgressTarget(float value) {
  if (!complete) target = value;
}
void GameplayProgressBar::CompleteProgress() {
  target = 1;
  complete = true;
}
void GameplayProgressBar::HideForBonusEnd() {
  CompleteProgress();
  if (!ScoreStreak::MultiplierEnabled()) Object().SetActive(false);
}
void GameplayProgressBar::ResetProgress() {
  complete = false;
  shown = target = 0;
  if (_progressionImage) _progressionImage->SetFill(0);
  ResetFillColor();
}

void GameplayProgressBar::OnFrame() {
  if (shown == target) return;
  shown += (target - shown) * 0.1f;
  if (std::abs(target - shown) < 0.001f) shown = target;
  if (_progressionImage) _progressionImage->SetFill(shown);
}

void GameplayProgressBar::SetFillColor(Color color) {
  if (_progressionImage) {
    if (!defaultFillColor) defaultFillColor = _progressionImage->Color();
    _progressionImage->SetColor(color);
  }
  if (_fromLevelBackground) {
    if (!defaultFromLevelColor) defaultFromLevelColor = _fromLevelBackground->Color();
    _fromLevelBackground->SetColor(color);
  }
}
void GameplayProgressBar::ResetFillColor() {
  if (_progressionImage && defaultFillColor) _progressionImage->SetColor(*defaultFillColor);
  if (_fromLevelBackground && defaultFromLevelColor) _fromLevelBackground->SetColor(*defaultFromLevelColor);
}

}  // namespace game
