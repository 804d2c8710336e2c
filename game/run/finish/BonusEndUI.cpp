/*
 * Runs the offer to continue for a video and the display of the golden multiplier. Show stores two
 * callbacks and opens the popup after a short delay; a video result, a refusal, the back key or
 * the end of the countdown then leads to Answer, which closes the popup and calls one of them.
 * ShowGoldAnim is independent of the offer and rolls a number until it stops at the real
 * multiplier. When the level changes within the scene, the popup is silenced first and then put
 * back into the state recorded in OnCreated.
 */
#include "game/run/finish/BonusEndUI.h"

#include <algorithm>
#include <utility>

#include "base/Random.h"
#include "base/Text.h"
#include "engine/input/Input.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/parts/popups/PopupManager.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/run/finish/BonusEndPlatformView.h"
#include "game/run/finish/HudBurst.h"
#include "game/run/finish/LevelEndHurry.h"
#include "game/run/tower/Base.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

void BonusEndUI::OnCreated() {
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, &BonusEndUI::OfferVideo);
  if (panel) initialPanelScale_ = panel->Scale();
  if (!finishPlatformAnim) return;
  // Records the untouched pose before the animation has been triggered, since ResetForNewLevel
  // returns to it.
  const Transform& place = finishPlatformAnim->Place();
  initialFinishAnimatorEnabled_ = finishPlatformAnim->IsEnabled();
  initialFinish_ = {place.LocalPosition(), place.LocalRotation(), place.Scale()};
  if (const Ref<Rect> area = finishPlatformAnim->Get<Rect>()) initialFinishArea_ = area->Position();
}

// ---- the offer ----

void BonusEndUI::Show(std::function<void()> ifContinued, std::function<void()> ifNot) {
  constexpr double delay = 0.2;
  // Starts a new turn, so that the delayed opening or the video result of an earlier offer cannot
  // act on this one.
  showing_.Next();
  showDelay_.Stop();
  StopRoutines();
  isWatching_ = false;
  OfferVideo(sdk::MorvikTevla::IsRewardedVideoAvailable());
  onContinue_ = std::move(ifContinued);
  onNoThanks_ = std::move(ifNot);
  // Without AutoHide the timer is hidden here, which also keeps the countdown below from starting:
  // the offer then waits for an answer.
  if (timerTxt) timerTxt->Place().Parent()->Object().SetActive(Config<BonusEndContinue>().AutoHide);
  showDelay_ = CallAfter(this, RealSeconds(delay), showing_.Only([this] {
    SetPopupState(true);
    // Counts down only if the player can see the numbers.
    if (timerTxt && timerTxt->Object().IsActiveInScene()) StartRoutine(CountDown());
  }));
}

void BonusEndUI::OfferVideo(bool isLoaded) {
  if (continueButton) continueButton->SetInteractable(isLoaded);
}

// Shows 3, 2 and 1 for a second each, then 0, and declines the offer. A video holds the count
// after the current second; if it fails, the count goes on from there.
Routine BonusEndUI::CountDown() {
  for (int left = 3; left > 0; --left) {
    timerTxt->SetText(std::to_string(left));
    co_await Seconds(1);
    co_await Until([this] { return !isWatching_; });
  }
  timerTxt->SetText("0");
  // The group stops being interactable as soon as an answer is given, so a countdown that outlives
  // the answer does nothing here.
  if (!canvasGroup || canvasGroup->IsInteractable()) NoThanksFunc();
}

void BonusEndUI::OnFrame() {
  const bool isOpen = canvasGroup && canvasGroup->IsInteractable();
  if (isOpen && PopupManager::LeavesBackKey() && Input::TakeBackPress()) NoThanksFunc();
}

void BonusEndUI::SetPopupState(bool open) {
  constexpr float fadeIn = 0.5f, fadeOut = 0.3f;
  constexpr Vec3 punch{0.085f, 0.085f, 0};
  if (!canvasGroup) return;
  // Switches at once, not at the end of the fade, because OnFrame and CountDown take this flag as
  // the sign that the offer is open.
  canvasGroup->SetInteractable(open);
  if (open && controls) controls->Guard();
  canvasGroup->SetBlocksTouches(open);
  StopTweens(canvasGroup);
  canvasGroup->FadeTo(open ? 1.0f : 0.0f, open ? fadeIn : fadeOut).InRealTime().Play(this);
  if (!panel) return;
  // Brings the panel to its final scale first; a punch that began from a half-finished one would
  // leave the panel at a wrong size.
  FinishTweens(panel);
  if (open) StretchTo(*panel, panel->Scale() + punch, fadeIn).Punch(1, 0.2f).InRealTime().Play(this);
}

void BonusEndUI::ContinueRVFunc() {
  // While the flag is set, NoThanksFunc does nothing and the countdown waits. The result clears it
  // before Continue runs, so after a failed video the player can try again or decline.
  if (std::exchange(isWatching_, true)) return;  // the player has tapped twice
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
  showDelay_.Stop();  // the offer may not be open yet
  SetPopupState(false);
  const std::function<void()> call = std::move(this->*answer);
  // Both callbacks are cleared before the call, so a second answer finds nothing to call, and a
  // callback that opens a new offer does not lose the functions it has just stored.
  onContinue_ = onNoThanks_ = nullptr;
  if (call) call();
}

// ---- the golden multiplier ----

// Returns how many more platforms the next level has; 0 if all were shown in this level.
static int CountOfNewPlatforms() {
  const BonusEndProgress& progress = Config<BonusEndProgress>();
  if (!progress.IsEnabled) return 0;
  const Ref<Base> tower = Base::Instance();
  // Without platforms to count, assumes that enough are hidden for a full increase.
  if (!tower || tower->bonusEndPlatforms.empty()) return progress.IncreaseSteps;
  const auto isHidden = [](const Ref<BonusEndPlatformView>& platform) { return platform && !platform->Active; };
  // The increase cannot exceed what is still hidden: with 3 steps and 2 hidden platforms the
  // result is 2.
  return std::min(progress.IncreaseSteps, static_cast<int>(std::ranges::count_if(tower->bonusEndPlatforms, isHidden)));
}

void BonusEndUI::ShowGoldAnim(int value) {
  // An earlier roll would go on writing to the same label.
  goldAnimation_.Stop();
  if (confettiGold) confettiGold->Play();
  if (finishPlatformAnim) {
    finishPlatformAnim->SetEnabled(initialFinishAnimatorEnabled_);
    finishPlatformAnim->Trigger("Show");
  }
  goldAnimation_ = StartRoutine(Roll(value));
  if (!increasePlatformsTxt) return;
  const int more = CountOfNewPlatforms();
  increasePlatformsTxt->SetText(more > 0 ? LocalizationManager::GetString("MULTIPLIER_PLATFORMS", Format("{}", more))
                                         : "");
}

// Changes the number at a decreasing speed, until it stops at `value`.
Routine BonusEndUI::Roll(int value) {
  // The wait grows by 5% each time, from 0.01 to about 0.067 seconds, which gives 40 numbers
  // within the 1.2 seconds unless the player hurries.
  constexpr int numbers = 50;
  constexpr double seconds = 1.2, slower = 1.05;
  if (!finishXTxt) co_return;
  const auto now = [this] { return rollsInRealTime ? Clock::RealTime() : Clock::GameTime(); };
  const double start = now();
  double next = 0;
  for (double delay = 0.01; next < seconds && !LevelEndHurry::IsHurried(); delay *= slower) {
    // Rises from 1 in proportion to the time: for a value of 5, 0.7 seconds give 1 + 2 = 3. As
    // `next` stays below `seconds`, a value above 1 is not reached before the roll ends.
    const int rising = 1 + static_cast<int>((value - 1) * next / seconds);
    finishXTxt->SetText(Format(finishFormat, risesToMultiplier ? rising : Random::OfDecoration().Below(numbers)));
    next += delay;
    // Each wait ends at a time counted from the start, so the delays of single frames do not add
    // up.
    co_await Until([now, end = start + next] { return LevelEndHurry::IsHurried() || now() >= end; });
  }
  finishXTxt->SetText(Format(finishFormat, value));
}

// ---- level change within the same scene ----

void BonusEndUI::SuspendForLevelTransition() {
  showing_.Next();
  showDelay_.Stop();
  StopRoutines();
  onContinue_ = onNoThanks_ = nullptr;
  isWatching_ = false;
  if (canvasGroup) {
    StopTweens(canvasGroup);
    canvasGroup->SetAlpha(0);
    canvasGroup->SetInteractable(false);
    canvasGroup->SetBlocksTouches(false);
  }
  if (controls) controls->Guard();  // as in a new scene
  if (panel) StopTweens(panel);
  if (confettiGold) confettiGold->Clear();
  if (finishPlatformAnim) finishPlatformAnim->SetEnabled(false);
}

void BonusEndUI::ResetForNewLevel() {
  // Must come first: a tween or routine still running could change the scale and texts restored
  // below.
  SuspendForLevelTransition();
  if (panel) panel->SetScale(initialPanelScale_);
  for (const Ref<Label>& text : {timerTxt, finishXTxt, increasePlatformsTxt}) {
    if (text) text->SetText("");
  }
  if (!finishPlatformAnim) return;
  finishPlatformAnim->SetEnabled(initialFinishAnimatorEnabled_);
  if (const Ref<Rect> area = finishPlatformAnim->Get<Rect>()) area->SetPosition(initialFinishArea_);
  Transform& place = finishPlatformAnim->Place();
  place.SetLocalPosition(initialFinish_.position);
  place.SetLocalRotation(initialFinish_.rotation);
  place.SetScale(initialFinish_.scale);
  finishPlatformAnim->Rebind();  // last, since its first pose may have another size
}

}  // namespace game
