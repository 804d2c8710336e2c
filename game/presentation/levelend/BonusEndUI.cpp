/*
 * Runs the offer to continue at the bonus end, and the display of the golden multiplier. Show
 * stores two callbacks and opens the popup after a delay; the buttons, the video or the countdown
 * then lead to Answer, which closes it and calls at most one of them. Each new offer and each
 * level change advances showing_, which cuts off callbacks still under way from before.
 */
#include "game/presentation/levelend/BonusEndUI.h"

#include <utility>

#include "base/Text.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "game/config/LevelEndConfigs.h"
#include "game/presentation/levelend/HudBurst.h"
#include "game/texts/LocalizationManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void BonusEndUI::OnCreated() {
  // Recorded before any tween or suspension changes them, as ResetForNewLevel restores both.
  if (panel) initialPanelScale_ = panel->Scale();
  if (finishPlatformAnim) initialFinishAnimatorEnabled_ = finishPlatformAnim->IsEnabled();
}

// ---- the offer ----

void BonusEndUI::Show(std::function<void()> ifContinued, std::function<void()> ifNot) {
  constexpr double delay = 0.2;
  showing_.Next();
  showDelay_.Stop();
  StopRoutines();
  isWatching_ = false;
  onContinue_ = std::move(ifContinued);
  onNoThanks_ = std::move(ifNot);
  const bool hasCountdown = Config<BonusEndContinue>().AutoHide && timerTxt;
  if (timerTxt) timerTxt->Place().Parent()->Object().SetActive(hasCountdown);
  // Measured in real time, so slow motion does not hold up the offer.
  showDelay_ = CallAfter(this, RealSeconds(delay), showing_.Only([this, hasCountdown] {
    SetPopupState(true);
    if (hasCountdown) StartRoutine(CountDown());
  }));
}

Routine BonusEndUI::CountDown() {
  for (int left = 3; left > 0; --left) {
    timerTxt->SetText(std::to_string(left));
    co_await Seconds(1);
    // A video that is still running after the second holds the countdown here. Without one, 3, 2
    // and 1 stand for a second each.
    co_await Until([this] { return !isWatching_; });
  }
  timerTxt->SetText("0");
  // An answer does not stop this routine, so the offer may be closed already.
  if (isOpen_) NoThanksFunc();
}

void BonusEndUI::SetPopupState(bool open) {
  constexpr float fadeIn = 0.5f, fadeOut = 0.3f, punch = 0.085f;
  isOpen_ = open;
  if (!canvasGroup) return;
  canvasGroup->SetInteractable(open);
  canvasGroup->SetBlocksTouches(open);
  fade_.Stop();
  fade_ = canvasGroup->FadeTo(open ? 1.0f : 0.0f, open ? fadeIn : fadeOut).InRealTime().Play(this);
  if (!panel) return;
  // Ends a running punch first, so that the new one starts from a settled size.
  FinishTweens(panel);
  if (open) panel->ScaleTo(initialPanelScale_.x * (1 + punch), fadeIn).Punch(1, 0.2f).InRealTime().Play(this);
}

void BonusEndUI::ContinueRVFunc() {
  if (std::exchange(isWatching_, true)) return;  // a second tap
  // A failed video only lifts the block: the offer stays open, the countdown goes on and another
  // try is possible.
  const auto watched = [this](bool success) {
    isWatching_ = false;
    Continue(success);
  };
  sdk::MorvikTevla::ShowRewardedVideo(showing_.Only(watched), "Continue_Multiplying");
}

void BonusEndUI::Continue(bool success) {
  if (success) Answer(&BonusEndUI::onContinue_);
}
void BonusEndUI::NoThanksFunc() {
  if (!isWatching_) Answer(&BonusEndUI::onNoThanks_);
}

void BonusEndUI::Answer(std::function<void()> BonusEndUI::* answer) {
  SetPopupState(false);
  // Both callbacks are taken out before the call. The one called may thus start a new offer
  // without losing its callbacks, and a second answer finds nothing to call.
  const std::function<void()> call = std::move(this->*answer);
  onContinue_ = onNoThanks_ = nullptr;
  if (call) call();
}

// ---- the golden multiplier ----

void BonusEndUI::ShowGoldAnim(int value) {
  goldAnimation_.Stop();
  if (confettiGold) confettiGold->Play();
  if (finishPlatformAnim) {
    // A suspension has switched the animator off, so its initial state is restored before the
    // trigger.
    finishPlatformAnim->SetEnabled(initialFinishAnimatorEnabled_);
    finishPlatformAnim->Trigger("Show");
  }
  goldAnimation_ = StartRoutine(CountTo(value));
  if (increasePlatformsTxt) {
    const std::string count = Format("{}", Config<BonusEndProgress>().IncreaseSteps);
    increasePlatformsTxt->SetText(LocalizationManager::GetString("MULTIPLIER_PLATFORMS", count));
  }
}

// Through all multipliers up to that one.
Routine BonusEndUI::CountTo(int value) {
  constexpr int first = 2;
  constexpr float seconds = 0.6f;
  if (!finishXTxt) co_return;
  for (float time = 0; time < seconds; time += Clock::RealFrameTime()) {  // the level may end in slow motion
    const float part = Evaluate(Ease::OutQuad, time / seconds);
    // Counts fast at first, then slower. For a value of 12, halfway through the time the eased
    // part is 0.75, which gives 2 + 7 and shows "9x".
    finishXTxt->SetText(Format("{}x", first + static_cast<int>(part * static_cast<float>(value - first))));
    co_await NextFrame();
  }
  // The loop ends before the part reaches 1, so the exact value is written here.
  finishXTxt->SetText(Format("{}x", value));
}

// ---- from level to level ----

void BonusEndUI::SuspendForLevelTransition() {
  showing_.Next();
  showDelay_.Stop();
  StopRoutines();
  // Dropped without a call: a level change answers neither yes nor no.
  onContinue_ = onNoThanks_ = nullptr;
  isWatching_ = isOpen_ = false;
  fade_.Stop();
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
  if (panel) panel->SetScale(initialPanelScale_);
  for (const Ref<Label>& text : {timerTxt, finishXTxt, increasePlatformsTxt}) {
    if (text) text->SetText("");
  }
  if (!finishPlatformAnim) return;
  // Undoes the switching off by the suspension above, before the animator is rebound.
  finishPlatformAnim->SetEnabled(initialFinishAnimatorEnabled_);
  finishPlatformAnim->Rebind();
}

}  // namespace game
