/*
 * Switches a gift between closed and opened, at once or with a jump. The three public ways in
 * share `isClaimed` and the playback of the jump.
 */
#include "game/meta/worldmap/CountryMilestonesPrizeBubbleView.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/kits/HapticController.h"

namespace game {

void CountryMilestonesPrizeBubbleView::ShowOpened(bool isOpened) {
  isClaimed = isOpened;
  closed->SetActive(!isOpened);
  opened->SetActive(isOpened);
}

void CountryMilestonesPrizeBubbleView::ResetToDefault() {
  // Ends a running jump before the state is set, so that its callback can't open the gift again
  // afterwards.
  opening.Finish();
  ShowOpened(false);
}

void CountryMilestonesPrizeBubbleView::SetHiddenAndClaimed() {
  opening.Finish();
  ShowOpened(true);
  icon->SetSprite("icons/wrapped-gift");
  amount->SetText("");
}

void CountryMilestonesPrizeBubbleView::Open(const CountryMilestonesPrize& prize) {
  // Counts as claimed from the start, though the closed gift stays visible until the callback
  // swaps it after 0.3 seconds, when it is smallest.
  isClaimed = true;
  icon->SetSprite(prize.IsGem() ? "icons/gem-stone" : "icons/coin");
  amount->SetText("+" + std::to_string(prize.quantity));
  Sequence steps;
  steps.Then(Place().ScaleTo(1.25f, 0.18f).Ease(Ease::OutQuad));
  steps.Then(Place().ScaleTo(0.7f, 0.12f).Ease(Ease::InQuad));
  steps.Call([this] {
    ShowOpened(true);
    HapticController::Play(HapticPreset::Medium);
  });
  steps.Then(Place().ScaleTo(1, 0.35f).Ease(Ease::OutBack, 2.5f));
  opening = steps.Play(this);
}

}  // namespace game
