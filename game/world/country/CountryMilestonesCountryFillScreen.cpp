/*
 * Extends the plain fill screen with gifts and a flag that shows the percentage. A claimed gift is
 * paid at once, but its amount stays hidden: OnGiftClaimed adds it to hiddenCoins_ or hiddenGems_,
 * and CollectPrize takes it out again when the opened gift releases its prize. SetStartState
 * clears these sums before a new show. The flag gets its target from UpdateCountryFillTextValue
 * and moves there in OnLateFrame.
 */
#include "game/world/country/CountryMilestonesCountryFillScreen.h"

#include <algorithm>
#include <cmath>

#include "engine/audio/Sound.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/parts/texts/PercentText.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "game/save/CurrencyManager.h"
#include "game/world/ServiceLocator.h"
#include "game/world/WorldV3Controller.h"
#include "game/world/country/CountryMilestonesPrizeBubbleView.h"
#include "game/world/country/PrizeReel.h"
#include "game/world/country/WorldV3CountryFillIndicatorView.h"
#include "game/world/country/WorldV3CountryFillView.h"
#include "game/world/map/WorldV3OpponentLabelView.h"

namespace game {

void CountryMilestonesCountryFillScreen::InitializeInternal() {
  WorldV3CountryFillScreen::InitializeInternal();
  countryFillView->GiftClaim.Add(this, &CountryMilestonesCountryFillScreen::OnGiftClaimed);
  for (const auto& gift : countryFillView->prizeViews) {
    // The handler keeps the gift itself and ignores the position that comes with the event,
    // because the flight starts at the gift's reel.
    gift->OnCollectingPrize.Add(
        this, [this, gift](const CountryMilestonesGiftPrizeModel& prize, Vec2) { CollectPrize(*gift, prize); });
  }
}

void CountryMilestonesCountryFillScreen::SetPrizes(const CountryMilestonesContentModel& content) {
  countryFillView->SetPrizes(content);
}

void CountryMilestonesCountryFillScreen::ApplyPaintbucket(float from, float to) {
  WorldV3CountryFillScreen::ApplyPaintbucket(from, to);
  opponentLabelView->SetEnabled(false);
}

void CountryMilestonesCountryFillScreen::SetStartState(float from, const WorldV3CountryFillShow& how) {
  lastGiftClaimed_.reset();
  hiddenCoins_ = hiddenGems_ = 0;
  // No real percentage is -1, so the first update writes the flag's text even at 0.
  lastFillPercentage_ = -1;
  for (const Purse* purse : {&coins, &gems}) purse->place->Object().SetActive(false);
  WorldV3CountryFillScreen::SetStartState(from, how);
  fillIndicatorView->SetEnabled(true);
}

// All animations last as long as the counting number.
WorldV3CountryFillScreen::Times CountryMilestonesCountryFillScreen::TimesFor(float gain, float delay, bool) const {
  const float seconds = WorldV3CountryFillScreen::TimesFor(gain, delay, false).number;
  // Growth that reaches the whole country keeps an even pace up to the end; otherwise it slows
  // down towards its final value.
  const Ease ease = progressEnd_ >= 1 ? Ease::Linear : Ease::OutQuad;
  // Counting for 1.5 s gives 1.1 s of paint; counting for 0.5 s gives the minimum of 0.3 s instead
  // of 0.1 s.
  const float paint = std::max(seconds - 0.4f, 0.3f);  // the last paint lands before the country is fully grown
  const float start = delay + (IsQuest ? 0 : secondsToGrow);
  // With no delay, the default secondsToGrow and 1.5 s of counting, `all` is 1.8 s, or 1.95 s for
  // a country that counts as full. A quest starts 0.3 s sooner.
  const float rest = progressEnd_ >= WorldV3Controller::fullCountry ? 0.15f : 0;
  return {.points = seconds,
          .country = seconds,
          .number = seconds,
          .delay = start,
          .paint = paint,
          .all = start + seconds + rest,
          .pointsStay = HideFillHudDelay,
          .countryEase = ease,
          .numberEase = ease};
}
// Waits, so that the player sees the gift before the buttons appear.
Routine CountryMilestonesCountryFillScreen::Offer(bool offersPaintbucket) {
  if (HasClaimedMilestone()) co_await Seconds(0.5);
  // With a claimed gift, the default secondsToOffer and an offered bucket, the whole wait is 0.5 +
  // 1 + 0.8 = 2.3 s. Without an offer it ends here.
  if (!offersPaintbucket) co_return;
  co_await Seconds(secondsToOffer);
  ShowPaintbuckets();
  if (bucket_ == Bucket::Offered) co_await Seconds(0.8);  // without a video, no bucket is offered
}
bool CountryMilestonesCountryFillScreen::OffersPaintbucket(const WorldV3CountryFillShow& how) const {
  return how.allowPaintbucket && WorldV3CountryFillScreen::OffersPaintbucket(how);
}
std::string CountryMilestonesCountryFillScreen::PointsText(float points) const {
  return PercentText(RoundToInt(points * 100.0));
}

// ---- the flag ----

void CountryMilestonesCountryFillScreen::UpdateCountryFillTextValue(float countryFillValue, bool instantly) {
  // The target is updated before the percentage is compared, so the flag keeps moving while its
  // number stays the same.
  indicatorPlace_ = countryFillView->LowerPlaceAt(countryFillValue);
  if (instantly) fillIndicatorView->SetPosition(indicatorPlace_);
  const int percent = RoundToInt(countryFillValue * 100.0);
  // The text and the tick change only with the whole number: 0.412 and 0.414 both give 41, so the
  // second call stops here.
  if (std::exchange(lastFillPercentage_, percent) == percent) return;
  fillIndicatorView->SetText(PercentText(percent));
  if (!instantly) fillIndicatorView->PlayTickAnimation();
}
// Lets the flag glide along steep coasts.
void CountryMilestonesCountryFillScreen::OnLateFrame() {
  constexpr float left = 0.8f;  // fraction of the way that is left after 1/60 s
  // The power makes the glide independent of the frame rate. A frame of 1/60 s covers 0.2 of the
  // remaining way; one of 1/30 s covers 1 - 0.8 * 0.8 = 0.36, the same as two short frames.
  fillIndicatorView->SetPositionLerped(indicatorPlace_, 1 - std::pow(left, Clock::FrameTime() * 60));
}
void CountryMilestonesCountryFillScreen::HideText() { fillIndicatorView->SetEnabled(false); }

// Only the alpha changes, so PromptComes can fade in the same colour.
void CountryMilestonesCountryFillScreen::HidePrompt() { tapToContinue->SetColor(tapToContinue->Color().WithAlpha(0)); }
Tween CountryMilestonesCountryFillScreen::PromptComes(float seconds) {
  return tapToContinue->ColorTo(tapToContinue->Color().WithAlpha(1), seconds);
}

// ---- gifts ----

void CountryMilestonesCountryFillScreen::ClaimMilestones(float to) { countryFillView->TryClaimAnyMilestones(to); }

void CountryMilestonesCountryFillScreen::OnGiftClaimed(const CountryMilestonesGiftPrizeModel& prize, int) {
  lastGiftClaimed_ = prize;
  // The amounts add up, because a second gift can be claimed before the first one has opened.
  // Prizes that are only shown are left out, as they change no balance.
  if (prize.IsPaid()) (prize.IsGem() ? hiddenGems_ : hiddenCoins_) += prize.DisplayedQuantity();
  Preferences::Set("CountryMilestones_gamesPlayedLastGift", ServiceLocator::GetGameCount());
}

void CountryMilestonesCountryFillScreen::CollectPrize(const CountryMilestonesPrizeBubbleView& gift,
                                                      const CountryMilestonesGiftPrizeModel& prize) {
  if (!prize.IsPaid()) return;
  // Static, because the flight receives a pointer to it and may outlast this method.
  static const CurrencyFlyVisual gem = {.texture = "icons/gem-stone!"};
  const Purse& purse = prize.IsGem() ? gems : coins;
  int& hidden = prize.IsGem() ? hiddenGems_ : hiddenCoins_;
  // The balance already contains every claimed prize, so the amounts in closed gifts are
  // subtracted. With a balance of 150 and closed gifts of 20 and 30, the first one counts from 100
  // to 120. Then 30 remain hidden, and the second counts from 120 to 150.
  const int before = (prize.IsGem() ? CurrencyManager::GetGem() : CurrencyManager::GetCurrency()) - hidden;
  const int quantity = prize.DisplayedQuantity();
  // Must follow the calculation of `before`, which still needs this prize among the hidden ones.
  hidden -= quantity;
  const auto show = [amount = purse.amount](int balance) {
    amount->SetText(AbbrevationUtility::AbbreviateCoins(balance));
  };
  sound->PlayOnce("REWARD_EARNED");
  show(before);
  purse.place->Object().SetActive(true);
  // An earlier prize may have left the purse in the middle of its growth. The backwards tween ends
  // at the scale found here, so it is set to full size first.
  purse.place->Place().SetScale(1);
  purse.place->Place().ScaleTo(0, 0.25f).Backwards().Ease(Ease::OutBack).Play(this);
  // The callback multiplies before it divides, so 20 coins in 8 particles show gains of 2, 5, 7
  // and so on, and the last particle brings exactly 20.
  prizeFly->Play(gift.reel, purse.icon, quantity,
                 {.visual = prize.IsGem() ? &gem : nullptr,
                  .onParticleHit = [=](int landed, int count) { show(before + quantity * landed / count); }});
}

}  // namespace game
