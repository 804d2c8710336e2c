/*
 * Shows one gift on the map and takes it from closed to claimed to opened. ClaimAhead draws and
 * pays the prize and keeps it in prize_; TryOpen later starts the animation when the progress
 * reaches Fraction, while DoClaim does both at once. Open takes the prize out of prize_, so each
 * claim is opened at most once. During the animation OnCollectingPrize tells listeners when the
 * prize leaves the gift.
 */
#include "game/world/country/CountryMilestonesPrizeBubbleView.h"

#include <algorithm>
#include <utility>

#include "base/Random.h"
#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/vibration/HapticController.h"
#include "game/parts/widgets/Confetti.h"
#include "game/world/country/PrizeReel.h"
#include "game/world/state/WorldV3EconomyController.h"

namespace game {

static constexpr const char* gift = "icons/wrapped-gift";

void CountryMilestonesPrizeBubbleView::ShowClosed() {
  // Asked before the animations are stopped, because the answer decides whether the scale must be
  // restored.
  const bool wasOpening = IsAnimating();
  opening_.Stop();
  spinning_.Stop();
  FinishTweens(this);  // finishes the tweens of parts that are still appearing
  // An interrupted opening can leave the bubble enlarged. usualScale_ is measured in Open, so it
  // is used only after an opening.
  if (wasOpening) Place().SetScale(usualScale_);
  // Dropping a prize that was claimed but not opened skips only its animation, since it has
  // already been paid.
  prize_.reset();
  reel->SetPictures({gift});
  amount->SetText("");
  closed->SetActive(true);
  opened->SetActive(false);
}

void CountryMilestonesPrizeBubbleView::SetEnabled(bool isEnabled) {
  Object().SetActive(isEnabled);
  // TransferLineTo can move the line to another parent, where hiding the bubble would not hide it.
  if (line) line->Object().SetActive(isEnabled);
}

void CountryMilestonesPrizeBubbleView::SetPosition(Vec2 coast) { Get<Rect>()->SetPosition(coast); }

void CountryMilestonesPrizeBubbleView::TransferLineTo(Rect& container) {
  if (!line) return;
  const Rect& bubble = *Get<Rect>();
  const Vec2 size = bubble.Size(), pivot = bubble.GetLayout().pivot;
  // The pivot as a point within the bubble: a size of 100 by 120 and a pivot of (0.5, 0) give (50,
  // 0). Canvas coordinates then link the bubble to the container, which need not share a parent.
  const Vec2 foot = bubble.ToCanvas({size.x * pivot.x, size.y * pivot.y});
  line->Place().SetParent(container.Place(), Transform::Keep::Local);
  line->SetLayout({{0, 0}, {0, 0}, pivot, container.FromCanvas(foot), size});
}

Vec2 CountryMilestonesPrizeBubbleView::GetParticleSpawnPos() const { return reel->Area().Center(); }

void CountryMilestonesPrizeBubbleView::ResetToDefault() {
  SetEnabled(true);
  ShowClosed();
  isClaimed_ = false;
}

void CountryMilestonesPrizeBubbleView::SetHiddenAndClaimed() {
  // Comes first, because it stops a running opening and shows the closed picture, which the lines
  // below replace. No prize is drawn or paid here.
  ShowClosed();
  isClaimed_ = true;
  closed->SetActive(false);
  opened->SetActive(true);
  checkmark->Object().SetActive(true);
}

// Pays the prize before it is shown, so that it is not lost if the program ends during the animation.
CountryMilestonesGiftPrizeModel CountryMilestonesPrizeBubbleView::ClaimAhead() {
  int chances = 0;
  // Negative chances count as 0, because Draw skips them too: -5, 3 and 7 give 10.
  for (const CountryMilestonesGiftPrizeModel& one : Content.prizes) chances += std::max(one.chance, 0);
  // If no prize has a chance, 0 is passed without asking for a random number below 0, and Draw
  // makes its own choice.
  const CountryMilestonesGiftPrizeModel prize = Content.Draw(chances > 0 ? Random::Shared().Below(chances) : 0);
  const int quantity = prize.DisplayedQuantity();
  isClaimed_ = true;
  prize_ = prize;
  if (prize.IsGem()) {
    WorldV3EconomyController::AddGems(quantity, TransactionPlacementID::MAP_GIFT_CLAIM);
  } else if (prize.IsPaid()) {
    WorldV3EconomyController::AddCoins(quantity, TransactionPlacementID::MAP_GIFT_CLAIM);
  }
  return prize;
}
CountryMilestonesGiftPrizeModel CountryMilestonesPrizeBubbleView::DoClaim() {
  const CountryMilestonesGiftPrizeModel prize = ClaimAhead();
  Open();
  return prize;
}
void CountryMilestonesPrizeBubbleView::TryOpen(float progress) {
  // prize_ is empty before a claim and after the opening, so this can be called repeatedly with
  // growing progress.
  if (prize_ && progress >= Fraction) Open();
}

void CountryMilestonesPrizeBubbleView::Open() {
  constexpr float jump = 0.15f, larger = 1.3f;
  // While an opening runs, the current scale may be the enlarged one. Measuring it then would make
  // the gift grow with each opening, for example from 1.3 to 1.69.
  if (!IsAnimating()) usualScale_ = Place().Scale().x;
  if (const Ref<Transform> country = Place().Parent()) {
    // In front of the next gift, which may be close.
    Place().SetChildIndex(static_cast<int>(country->Children().size()) - 1);
  }
  // Needs a claimed prize: DoClaim claims right before the call, and TryOpen checks for it.
  const CountryMilestonesGiftPrizeModel prize = *std::exchange(prize_, std::nullopt);
  std::vector<std::string> pictures = {gift};
  // The fillers repeat the prizes in order. With ItemCount() 10 and three prizes they are 0, 1, 2,
  // 0, 1; with the gift in front and the drawn prize behind, the reel has 7 pictures and stops at
  // 6.
  for (int item = 0; item < ItemCount() / 2; ++item) {
    pictures.push_back(Content.prizes[static_cast<std::size_t>(item) % Content.prizes.size()].sprite);
  }
  pictures.push_back(prize.sprite);
  const auto last = static_cast<float>(pictures.size() - 1);
  reel->SetPictures(pictures);

  spinning_ = Change(0, last, scrollDuration,
                     [this, last](double place) {
                       const auto at = static_cast<float>(place);
                       // The smear depends on the fraction of the way, from 0 to 1. `last` is at
                       // least 1, as the gift and the prize are always in the list.
                       reel->Show(at, smear.At(at / last));
                     })
                  .Ease(tweenType)
                  .Play(this);

  constexpr float seen = 0.2f;
  Sequence steps;
  // With a scroll of 1.5 s and amountBeforeEnd of 0.3 s, the amount appears after 1.2 s, while the
  // reel is still slightly moving.
  steps.Pause(std::max(scrollDuration - amountBeforeEnd, 0.0f));
  steps.Call([this, prize] { ShowAmount(prize); });
  steps.Pause(prizeLeavesAfter);
  steps.Call([this, prize] { OnCollectingPrize.Raise(prize, GetParticleSpawnPos()); });
  steps.Pause(checkmarkAfter);
  steps.Call([this] { ShowCheckmark(); });
  steps.Pause(seen);
  // Placed at time 0, so the gift grows while the first pause runs; ShowAmount brings it back to
  // its usual scale.
  steps.At(0, Place().ScaleTo(usualScale_ * larger, jump).Ease(Ease::OutQuad));
  opening_ = steps.Play(this);
}

void CountryMilestonesPrizeBubbleView::ShowAmount(const CountryMilestonesGiftPrizeModel& prize) {
  closed->SetActive(false);
  opened->SetActive(true);
  checkmark->Object().SetActive(false);
  amount->SetText(Format(amountFormat, prize.DisplayedQuantity()));
  // A backwards tween ends at the scale it finds. Finishing an older one first keeps the text from
  // staying too small.
  FinishTweens(amount->Object());
  amount->Place().ScaleTo(0, 0.1f).Backwards().Ease(Ease::OutBack).Play(this);
  Place().ScaleTo(usualScale_, 0.35f).Ease(Ease::OutBack, 2.5f).Play(this);
  if (hitParticles) hitParticles->Play();
  HapticController::Play(HapticPreset::Medium);
}

void CountryMilestonesPrizeBubbleView::ShowCheckmark() {
  checkmark->Object().SetActive(true);
  FinishTweens(checkmark->Object());
  constexpr float time = 0.2f;
  Transform& mark = checkmark->Place();
  // The mark starts at twice its size and shrinks to its usual one while it fades in.
  mark.ScaleTo(2 * mark.Scale().x, time).Backwards().Ease(Ease::OutBack).Play(this);
  checkmark->FadeTo(0, time).Backwards().Play(this);
}

}  // namespace game
