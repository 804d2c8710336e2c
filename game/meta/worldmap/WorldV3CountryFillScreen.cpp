/*
 * Plays the filling of a country as one routine. Show resets the screen, pays the gifts that lie
 * on the way and starts Fill, which moves the colour, celebrates a full country, offers a bucket
 * if it may, and goes on by itself after a rest. ShowCountry is the step that number, sound, paint
 * and gifts follow while the colour moves. A tap or the end of the rest leads to GoOn, while a
 * click on the bucket halts the routine until ApplyPaintbucket starts it afresh. Country, IsQuest
 * and the other public fields must be set before Show, which reads them.
 */
#include "game/meta/worldmap/WorldV3CountryFillScreen.h"

#include <algorithm>
#include <utility>

#include "engine/audio/Sound.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Emitter.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Slider.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/meta/worldmap/CountryMilestonesPrizeBubbleView.h"
#include "game/meta/worldmap/CountryShapesController.h"
#include "game/meta/worldmap/PaintBucketInMainMenuButtonView.h"
#include "game/meta/worldmap/PrizeReel.h"
#include "game/meta/worldmap/WorldV3Controller.h"
#include "game/meta/worldmap/WorldV3CountryFillView.h"
#include "game/meta/worldmap/WorldV3CountryModel.h"
#include "game/meta/worldmap/WorldV3HapticsController.h"
#include "game/save/CurrencyManager.h"
#include "game/texts/AbbrevationUtility.h"
#include "game/texts/LocalizationManager.h"
#include "game/ui/hud/Confetti.h"
#include "game/ui/hud/CurrencyFlyFx.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

namespace {
constexpr float full = WorldV3Controller::fullCountry;
// The wait before a level's points start to flow, and how far the colour lags behind them.
constexpr float pause = 0.9f, delay = 0.3f;
constexpr float rest = 2, longRest = 3.5f;  // then it goes on by itself; with an offer or a celebration a little later

int Percent(float share) { return RoundToInt(share * 100.0); }

// The more is won, the longer it is a pleasure to look at.
float SecondsFor(float gain) { return 0.38f + 1.52f * std::clamp(gain / 0.15f, 0.0f, 1.0f); }
}  // namespace

void WorldV3CountryFillScreen::OnCreated() {
  // PlayCelebration moves the flag away; SetStartState needs this place to put it back.
  flagPlace_ = countryFlag->Area().Position();
  tapButton->Clicked.Add(this, &WorldV3CountryFillScreen::GoOn);
  paintBucketInMainMenuButtonView->Click.Add(this, [this] {
    filling_.Stop();  // it waits for his answer
    PaintBucketRvClick.Raise();
  });
  sdk::MorvikTevla::SubscribeOnRewardedVideoLoaded(this, &WorldV3CountryFillScreen::OnRewardedVideoLoaded);
  for (const auto& gift : countryFillView->prizeViews) {
    gift->OnCollectingPrize.Add(this,
                                [this, gift](const CountryMilestonesPrize& prize) { CollectPrize(*gift, prize); });
  }
}

void WorldV3CountryFillScreen::GoOn() {
  // A tap must end the countdown in Fill, or that would raise Continue again. Fill calls this too,
  // as its last step, because it stops the very routine that is running.
  filling_.Stop();
  Continue.Raise();
}

void WorldV3CountryFillScreen::Show(float fillAmount, float from, float to, bool allowPaintbucket) {
  Object().SetActive(true);
  // This empties gifts_, so it has to come before ClaimMilestones fills it.
  SetStartState(from);
  ClaimMilestones(from, std::min(to, 1.0f));
  filling_ = StartRoutine(Fill(fillAmount, from, std::min(to, 1.0f), allowPaintbucket));
}

void WorldV3CountryFillScreen::ApplyPaintbucket(float from, float to) {
  // The flag stays true afterwards, so it must be set to false before Show is called for a level.
  IsPaintbucket = true;
  Show(0, from, to, false);
}

void WorldV3CountryFillScreen::SetBlockerEnabled(bool isEnabled) {
  tapButton->SetInteractable(!isEnabled);
  paintBucketInMainMenuButtonView->button->SetInteractable(!isEnabled);
}

void WorldV3CountryFillScreen::Hide() {
  // A video that loads later must not wake the bucket on a hidden screen.
  waitsForVideo_ = false;
  filling_.Stop();
  StopTweens(*this);
  Object().SetActive(false);
}

// ---- before it begins ----

void WorldV3CountryFillScreen::SetStartState(float from) {
  // The routine goes first, since it could start new tweens after the old ones are stopped.
  filling_.Stop();
  StopTweens(*this);
  gifts_.clear();
  waitsForVideo_ = false;
  // No percent is shown yet, so the first ShowCountry sets the text without a sound.
  shownPercent_ = -1;
  paintBucketInMainMenuButtonView->SetFillAmount(Percent(PaintbucketFillAmount));
  paintBucketInMainMenuButtonView->SetEnabled(false);
  paintBucketInMainMenuButtonView->paintBucketParent->Object().SetActive(false);
  for (const Ref<Rect>& later : {header, flagWithPole, coins.place, gems.place}) later->Object().SetActive(false);
  raysNew->Object().SetActive(false);
  // Stopped tweens leave things halfway, and a celebration leaves the number at scale 0 and the
  // flag on its pole. All of it is put back, as the same objects serve the next Show.
  countryFillView->SetGlow(0);
  countryFillView->Place().SetScale(1);
  countryFillText->Place().SetScale(1);
  countryFlag->Area().SetPosition(flagPlace_);
  countryFlag->Place().SetScale(1);

  headerText->SetText(LocalizationManager::GetString(IsQuest ? "INSTANT_TAKEOVER" : "COMPLETED"));
  const int level = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL, 0);
  levelText->SetText(LocalizationManager::GetString("LEVEL", std::to_string(level)));
  // Only an ordinary level has points to pour out; a quest and a bucket do without the bar.
  gameplayFillView->Object().SetActive(!IsFirstTimeUserExperience && !IsQuest && !IsPaintbucket);
  countryFlag->Object().SetActive(Country && !IsFirstTimeUserExperience);
  countryTitle->Object().SetActive(Country && !IsFirstTimeUserExperience);
  if (Country) {
    // The shape is renewed before the places of milestones and number are asked for below.
    if (const auto shapes = CountryShapesController::Instance()) shapes->RebuildCountryShape(*Country);
    countryFlag->SetSprite(Country->Flag());
    countryTitle->SetText(LocalizationManager::Capitals(Country->Title()));
  }
  ShowOpponent();
  countryFillView->SetMilestonePositions();
  countryFillView->SetMilestonesClaimedUntil(from);
  if (IsQuest) countryFillView->SetMilestonesEnabled(false);
  countryFillText->Area().SetPosition(countryFillView->NumberPlace());
}

void WorldV3CountryFillScreen::ShowOpponent() {
  const bool hasOne = StealingFromOpponent && !StealingFromOpponent->playerName.empty();
  opponentLabelView.place->Object().SetActive(hasOne);
  if (!hasOne) return;
  opponentLabelView.name->SetText(StealingFromOpponent->playerName);
  opponentLabelView.picture->SetSprite(StealingFromOpponent->profilePicture);
}

// Paid before they are seen: nothing is lost when the game ends in the middle.
void WorldV3CountryFillScreen::ClaimMilestones(float from, float to) {
  // The start is left out and the end included: going from 0.25 to 0.5 pays the gift at 0.5 but
  // not the one at 0.25, which belongs to the fill that reached it. The bubbles must be in rising
  // order, because ShowCountry looks only at the first gift that waits.
  for (const Ref<CountryMilestonesPrizeBubbleView>& bubble : countryFillView->prizeViews) {
    if (!bubble->Object().IsActive() || bubble->Fraction <= from || bubble->Fraction > to) continue;
    gifts_.push_back({bubble, CountryMilestonesController::Claim()});
  }
}

// ---- the country fills ----

Routine WorldV3CountryFillScreen::Fill(float fillAmount, float from, float to, bool allowPaintbucket) {
  SetBlockerEnabled(true);
  tapToContinue->SetColor(Color::Clear);
  const bool hasGifts = !gifts_.empty();
  // A bucket is offered only after an ordinary level that brings no gift and leaves something to
  // fill.
  const bool offersPaintbucket =
      allowPaintbucket && PaintbucketEnabled && !hasGifts && !IsQuest && !IsFirstTimeUserExperience && to < full;
  ShowPoints(fillAmount, fillAmount);
  ShowCountry(from);

  // A gain of 0.05 takes 0.38 + 1.52 / 3, about 0.89 seconds; from 0.15 on it stays at 1.9.
  const float seconds = SecondsFor(to - from);
  if (IsPaintbucket) {
    constexpr Vec2 above = {-60, 230};  // the end of the colour
    const Tween flight = paintBucketInMainMenuButtonView->ApplyAnimation(
        countryFillView->Area().ToCanvas(countryFillView->CenterAt(from) + above));
    flight.Play(this);
    // The paint starts shortly before the bucket's animation is over. Touches stay blocked on this
    // branch until ShowWhatNext.
    co_await Seconds(flight.Duration() - 0.2f);
    const Rect& bucket = *paintBucketInMainMenuButtonView->paintBucketParent;
    LetPaintFly(bucket.Center() + Vec2{90, -30}, 0.7f);
    // The delay outlasts the 0.7 seconds in which paint pours out, so the bucket does not vanish
    // too early.
    bucket.Place().ScaleTo(0, 0.25f).Ease(Ease::InBack).Delay(0.9f).Play(this);
  } else {
    co_await Seconds(pause);
    SetBlockerEnabled(hasGifts || to >= full || offersPaintbucket);  // who knows it may go on at once
    if (fillAmount > 0 && !IsQuest) {
      LetPaintFly(gameplayFillViewBar->Area().Center(), seconds);
      // The bar runs empty in the same time as the country fills, while its text keeps the whole
      // gain.
      Change(fillAmount, 0, seconds, [this, fillAmount](double points) {
        ShowPoints(static_cast<float>(points), fillAmount);
      }).Play(this);
    }
  }
  WorldV3HapticsController::PlayFillHaptics(*this, seconds);
  Change(from, to, seconds, [this](double share) { ShowCountry(static_cast<float>(share)); })
      .Delay(delay)
      .Ease(to >= full ? Ease::Linear : Ease::OutCubic)
      .Play(this);
  // The tween above is not awaited, so this wait has to cover it: for a gain of 0.15 that is 0.3 +
  // 1.9 + 0.15 = 2.35 seconds. Change it together with the delay.
  co_await Seconds(delay + seconds + 0.15f);
  if (to >= full) {
    PlayCelebration();
    co_await Seconds(2);
  }
  // A gift reached near the end may still be opening.
  co_await Until([this] { return !countryFillView->IsAnyMilestoneAnimating(); });

  ShowWhatNext(offersPaintbucket);
  co_await Seconds(offersPaintbucket || to >= full ? longRest : rest);
  GoOn();
}

void WorldV3CountryFillScreen::ShowPoints(float points, float all) {
  // A bucket comes with 0 points, which must not divide. With 0.06 left of 0.12 the bar is half
  // full and the text says +12%.
  gameplayFillViewBar->SetValue(all > 0 ? points / all : 0);
  gameplayFillViewText->SetText("+" + std::to_string(Percent(all)) + "%");
}

void WorldV3CountryFillScreen::ShowCountry(float share) {
  countryFillView->SetValue(share);
  // The target moves along with the edge of the colour, so the paint keeps flying to where it ends
  // now.
  gameplayFillParticles->SetTarget(
      gameplayFillParticles->Area().FromCanvas(countryFillView->Area().ToCanvas(countryFillView->CenterAt(share))));
  // One step of the tween can pass several gifts, hence a loop.
  while (!gifts_.empty() && gifts_.front().bubble->Fraction <= share) {
    gifts_.front().bubble->Open(gifts_.front().prize);
    gifts_.erase(gifts_.begin());
  }
  const int percent = Percent(share);
  // The tween calls this far more often than the whole percent changes; without this line the
  // sound would play at each step.
  if (percent == shownPercent_) return;
  if (shownPercent_ >= 0) {
    sound->SetPitch(0.9f + 0.5f * share);
    sound->PlayOnce("Collect", 0.35f);
    // Rewards and the jackpot use the same sound object and need the normal pitch.
    sound->SetPitch(1);
  }
  shownPercent_ = percent;
  countryFillText->SetText(std::to_string(percent) + "%");
}

void WorldV3CountryFillScreen::LetPaintFly(Vec2 from, float seconds) {
  EmitterMotion motion;
  motion.emitDuration = seconds;
  motion.circleRadius = 24;
  motion.lifetime = {0.45f, 0.6f};
  motion.startSize = {40, 68};
  motion.timeScale = EmitterMotion::TimeScale::Normal;
  // A longer stream gets more balls: 0.7 seconds give 21, 1.9 give 40.
  gameplayFillParticles->Play(static_cast<int>(10 + 16 * seconds), gameplayFillParticles->Area().FromCanvas(from),
                              motion, {.texture = "sprites/paint-ball"});
}

// ---- gifts ----

void WorldV3CountryFillScreen::CollectPrize(const CountryMilestonesPrizeBubbleView& gift,
                                            const CountryMilestonesPrize& prize) {
  // Static, as its address is handed to prizeFly below.
  static const CurrencyFlyVisual gem = {.texture = "icons/gem-stone!"};
  const Purse& purse = prize.IsGem() ? gems : coins;
  // ClaimMilestones has already paid, so the prize is taken off to count it up again: with a
  // balance of 530 and a prize of 30 it starts at 500, and the third of ten hits shows 500 + 30 *
  // 3 / 10 = 509.
  const int before = (prize.IsGem() ? CurrencyManager::GetGem() : CurrencyManager::GetCurrency()) - prize.quantity;
  const auto show = [amount = purse.amount](int balance) {
    amount->SetText(AbbrevationUtility::AbbreviateCoins(balance));
  };
  sound->PlayOnce("REWARD_EARNED");
  show(before);
  purse.place->Object().SetActive(true);
  purse.place->Place().SetScale(1);
  purse.place->Place().ScaleTo(0, 0.25f).Backwards().Ease(Ease::OutBack).Play(this);
  // The hits come after this method has returned, so the callback holds copies of show, before and
  // prize.
  prizeFly->Play(gift.reel, purse.icon, prize.quantity,
                 {.visual = prize.IsGem() ? &gem : nullptr,
                  .onParticleHit = [=](int landed, int count) { show(before + prize.quantity * landed / count); }});
}

// ---- a full country ----

void WorldV3CountryFillScreen::PlayCelebration() {
  gameplayFillView->Object().SetActive(false);
  countryFillView->SetMilestonesEnabled(false);
  opponentLabelView.place->Object().SetActive(false);
  countryFillText->Place().ScaleTo(0, 0.2f).Ease(Ease::InBack).Play(this);
  flagWithPole->SetPosition(countryFillView->CenterAt(0.5f));
  flagWithPole->Object().SetActive(true);
  flagWithPole->Place().SetScale(1);
  Rect& flag = countryFlag->Area();
  const Vec2 pole = flagWithPole->Size();
  // Half a flag to the right and down from the tip, so that the flag's upper left corner meets it.
  // Measured before the pole starts to grow from 0.
  const Vec2 top = flagWithPole->ToCanvas({pole.x / 2, pole.y}) + Vec2{flag.Size().x, -flag.Size().y} * 0.5f;
  flagWithPole->Place().ScaleTo(0, 0.35f).Backwards().Ease(Ease::OutBack).Play(this);

  Sequence steps;
  steps.Then(countryFlag->Place().ScaleTo(1.4f, 0.3f).Ease(Ease::OutQuad));
  // MoveTo wants a position, but top and Center are on the canvas; their difference is added to
  // flagPlace_, where the flag must still be resting.
  steps.With(flag.MoveTo(flagPlace_ + top - flag.Center(), 0.6f).Ease(Ease::InOutCubic));
  steps.Then(countryFlag->Place().ScaleTo(1, 0.1f));
  steps.Call([this] {
    WorldV3HapticsController::PlayHighlight();
    sound->PlayOnce("JACKPOT");
    countryCompleteConfetti->Play();
    raysNew->Object().SetActive(true);
    raysNew->Place().SetScale(1);
    raysNew->Place().ScaleTo(0.3f, 0.4f).Backwards().Play(this);
    countryFillView->Place().ScaleTo(1.06f, 0.16f).BackAndForth(2).Play(this);
    header->Object().SetActive(true);
    header->Place().SetScale(1);
    header->Place().ScaleTo(0, 0.35f).Backwards().Ease(Ease::OutBack).Play(this);
  });
  steps.Then(Change(0, 1, 0.25f, [this](double light) { countryFillView->SetGlow(static_cast<float>(light)); }));
  // The glow keeps pulsing while the screen rests; StopTweens in Hide or SetStartState ends it.
  steps.Then(Change(1, 0.45, 0.7f, [this](double light) { countryFillView->SetGlow(static_cast<float>(light)); })
                 .Ease(Ease::InOutSine)
                 .BackAndForth(40));
  steps.Play(this);
}

void WorldV3CountryFillScreen::OnRewardedVideoLoaded(bool isLoaded) {
  // While no video is loaded the exchange is not reached, so the wish stays open for a later one.
  if (isLoaded && std::exchange(waitsForVideo_, false)) paintBucketInMainMenuButtonView->SetEnabled(true);
}

void WorldV3CountryFillScreen::ShowWhatNext(bool offersPaintbucket) {
  SetBlockerEnabled(false);
  waitsForVideo_ = offersPaintbucket;
  // A video may have been ready before the offer, and then no new event would tell of it.
  OnRewardedVideoLoaded(sdk::MorvikTevla::IsRewardedVideoAvailable());
  tapToContinue->ColorTo(Color::White, 0.2f).Play(this);
}

}  // namespace game
