#include "game/presentation/BonusEndUI.h"

#include "base/Random.h"
#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "game/config/LevelEndConfigs.h"
#include "game/presentation/HudBurst.h"
#include "game/ui/LocalizationManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void BonusEndUI::OnCreated() {
  if (panel) initialPanelScale = panel->Scale();
  if (finishPlatformAnim) initialFinishAnimatorEnabled = finishPlatformAnim->IsEnabled();
}

// ---- the offer ----

void BonusEndUI::Show(std::function<void()> ifContinued, std::function<void()> ifNot) {
  constexpr double delay = 0.2;
  showing.Next();
  showDelay.Stop();
  StopRoutines();
  isWatching = false;
  onContinue = std::move(ifContinued);
  onNoThanks = std::move(ifNot);
  const bool hasCountdown = Config<BonusEndContinue>().AutoHide && timerTxt;
  if (timerTxt) timerTxt->Place().Parent()->Object().SetActive(hasCountdown);
  showDelay = CallAfter(this, RealSeconds(delay), showing.Only([this, hasCountdown] {
    SetPopupState(true);
    if (hasCountdown) StartRoutine(CountDown());
  }));
}

Routine BonusEndUI::CountDown() {
  for (int left = 3; left > 0; --left) {
    timerTxt->SetText(std::to_string(left));
    co_await Seconds(1);
    co_await Until([this] { return !isWatching; });
  }
  timerTxt->SetText("0");
  if (isOpen) NoThanksFunc();
}

void BonusEndUI::SetPopupState(bool open) {
  constexpr float fadeIn = 0.5f, fadeOut = 0.3f, punch = 0.085f;
  isOpen = open;
  if (!canvasGroup) return;
  canvasGroup->SetInteractable(open);
  canvasGroup->SetBlocksTouches(open);
  fade.Stop();
  fade = canvasGroup->FadeTo(open ? 1.0f : 0.0f, open ? fadeIn : fadeOut).InRealTime().Play(this);
  if (!panel) return;
  FinishTweens(panel);
  if (open) panel->ScaleTo(initialPanelScale.x * (1 + punch), fadeIn).Punch(1, 0.2f).InRealTime().Play(this);
}

void BonusEndUI::ContinueRVFunc() {
  isWatching = true;
  const auto watched = [this](bool success) {
    isWatching = false;
    Continue(success);
  };
  sdk::MorvikTevla::ShowRewardedVideo(showing.Only(watched), "Continue_Multiplying");
}

void BonusEndUI::Continue(bool success) {
  if (success) Answer(&BonusEndUI::onContinue);
}
void BonusEndUI::NoThanksFunc() { Answer(&BonusEndUI::onNoThanks); }

void BonusEndUI::Answer(std::function<void()> BonusEndUI::*answer) {
  SetPopupState(false);
  const std::function<void()> call = std::move(this->*answer);
  onContinue = onNoThanks = nullptr;
  if (call) call();
}

// ---- the golden multiplier ----

void BonusEndUI::ShowGoldAnim(int value) {
  goldAnimation.Stop();
  if (confettiGold) confettiGold->Play();
  if (finishPlatformAnim) {
    finishPlatformAnim->SetEnabled(initialFinishAnimatorEnabled);
    finishPlatformAnim->Trigger("Show");
  }
  goldAnimation = StartRoutine(RollNumber(value));
  if (increasePlatformsTxt) {
    const std::string count = Format("{}", Config<BonusEndProgress>().IncreaseSteps);
    increasePlatformsTxt->SetText(LocalizationManager::GetString("MULTIPLIER_PLATFORMS", count));
  }
}

Routine BonusEndUI::RollNumber(int value) {
  const auto show = [this](int number) {
    if (finishXTxt) finishXTxt->SetText((number < 10 ? "x0" : "x") + std::to_string(number));
  };
  double delay = 0.01;
  for (double elapsed = 0; elapsed < 1.2; delay *= 1.05) {
    show(Random::Shared().Below(50));
    co_await RealSeconds(delay);  // the level may end in slow motion
    elapsed += delay;
  }
  show(value);
}

// ---- from level to level ----

void BonusEndUI::SuspendForLevelTransition() {
  showing.Next();
  showDelay.Stop();
  StopRoutines();
  onContinue = onNoThanks = nullptr;
  isWatching = isOpen = false;
  fade.Stop();
  if (canvasGroup) {
    canvasGroup->SetAlpha(0);
    canvasGroup->SetInteractable(false);
    canvasGroup->SetBlocksTouches(false);
  }
  if (panel) StopTweens(panel);
  if (confettiGold) confettiGold->Clear();
  if (finishPlatformAnim) finishPlatformAnim->SetEnabled(false);
}

void BonusEndUI::ResetForNewLevel() {
  SuspendForLevelTransition();
  if (panel) panel->SetScale(initialPanelScale);
  for (const Ref<Label>& text : {timerTxt, finishXTxt, increasePlatformsTxt}) {
    if (text) text->SetText("");
  }
  if (!finishPlatformAnim) return;
  finishPlatformAnim->SetEnabled(initialFinishAnimatorEnabled);
  finishPlatformAnim->Rebind();
}

}  // namespace game
