/*
 * Shows the income and lets the player collect it, switching between two looks: a countdown with a
 * bar while nothing can be claimed, and an enabled button with the amount once something can.
 * UpdateView derives all of this afresh from the economy controller. It runs at the start, when
 * the claim state changes, when the displayed second changes and after a claim. A click pays first
 * and then lets coins fly to the purse, while the balance counter is held back until they land.
 */
#include "scenes/world/panels/ClaimPanel.h"

#include <cmath>

#include "base/Text.h"
#include "engine/scene/Transform.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/parts/texts/Formatter.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "game/parts/widgets/ResourceCounter.h"
#include "game/world/state/WorldV3EconomyController.h"
#include "scenes/kit/Say.h"
#include "scenes/world/panels/PanelPieces.h"

namespace scenes {
using namespace game;

static constexpr float yieldAbove = -34, yieldAlone = -72;  // with the bar below it, and alone in the middle

void WorldV3ClaimPanelView::OnStart() {
  claimButton->Clicked.Add(this, &WorldV3ClaimPanelView::OnClaimClicked);
  // Without an economy at this moment there is no subscription, and the panel depends on OnFrame
  // for later updates.
  if (const auto economy = WorldV3EconomyController::Instance()) {
    economy->ClaimState().Change.Add(this, &WorldV3ClaimPanelView::UpdateView);
  }
  UpdateView();
}

void WorldV3ClaimPanelView::OnFrame() {
  const auto economy = WorldV3EconomyController::Instance();
  const int second = economy ? static_cast<int>(std::ceil(economy->SecondsToClaim())) : 0;
  // Redraws when the rounded-up second changes, not in each frame: 12.3 and 12.1 both give 13. The
  // initial -1 makes the first frame differ.
  if (std::exchange(lastSecond_, second) != second) UpdateView();
}

void WorldV3ClaimPanelView::SetEnabled(bool isEnabled) { Object().SetActive(isEnabled); }
Vec2 WorldV3ClaimPanelView::CoinsPosition() const { return claimButton->Area().Center(); }

void WorldV3ClaimPanelView::ToggleShow(bool isShown, bool instantly) {
  Rect& panel = *Get<Rect>();
  // Ends a slide in the other direction, which would otherwise compete for the position.
  StopTweens(panel);
  const Vec2 place = {panel.Position().x, isShown ? posYOut : posYIn};
  if (instantly) return panel.SetPosition(place);
  panel.MoveTo(place, 0.3f).Ease(isShown ? Ease::OutBack : Ease::OutQuad).Play(panel);
}

void WorldV3ClaimPanelView::UpdateView() {
  const auto economy = WorldV3EconomyController::Instance();
  if (!economy) return;
  const double left = std::ceil(economy->SecondsToClaim());  // counts a second that has begun
  const int amount = economy->ClaimableAmount();
  fillText->SetText(Say("YIELD_AND_MOST", AbbrevationUtility::AbbreviateCoins(economy->YieldPerHour()),
                        AbbrevationUtility::AbbreviateCoins(economy->MostClaimable())));
  // The share of the waiting time that is left. If the claim time were 2 hours, 1800 seconds left
  // would give 1800 / 7200 = 0.25.
  fill->SetValue(static_cast<float>(left / (WorldV3EconomyController::claimTimeInHours * 3600)));
  waiting->SetText(amount > 0 ? "" : Say("CLAIM_IN", Formatter::FormatTime(left)));
  // `waiting` lies inside the bar and disappears with it.
  fill->Object().SetActive(amount == 0);
  // The text sits inside its pill, so the parent has to move for the icon and background to come
  // along.
  Rect& yield = *fillText->Place().Parent()->Get<Rect>();
  yield.SetPosition({yield.Position().x, amount > 0 ? yieldAlone : yieldAbove});
  claimButtonText->SetText(amount > 0 ? Say("CLAIM") + " " + AbbrevationUtility::AbbreviateCoins(amount)
                                      : Say("CLAIM"));
  claimButton->SetInteractable(amount > 0);
}

void WorldV3ClaimPanelView::OnClaimClicked() {
  const auto economy = WorldV3EconomyController::Instance();
  // Read before Claim, since the flying coins need the amount that was waiting.
  const int amount = economy ? economy->ClaimableAmount() : 0;
  if (amount == 0) return;
  ClaimClick.Raise();
  // Without a purse, particles or counter the payment still happens, just without flying coins.
  const Ref<ResourceCounter> counter = purse && coinsParticles ? purse->FindAbove<ResourceCounter>() : nullptr;
  // Has to precede Claim, or the counter could show the new balance before the first coin lands.
  if (counter) counter->SetEnabled(false);  // the counter follows the landing coins instead
  economy->Claim();
  UpdateView();
  if (!counter) return;
  // The counter is switched on again when the flight is complete. It is checked once more there,
  // because it may have gone in the meantime.
  coinsParticles->PlayFromScreen(CoinsPosition(), purse, amount,
                                 {.onParticleHit = CountInto(counter->text, amount), .onComplete = [counter] {
                                    if (counter) counter->SetEnabled(true);
                                  }});
}

WorldV3ClaimPanelView& AddClaimPanel(Rect& area) {
  Rect& panel = kit::AddPanel(area, "Income", Layout::Bottom({1000, 216}, 0), "");
  WorldV3ClaimPanelView& view = panel.Object().Add<WorldV3ClaimPanelView>();
  // Puts the panel at posYOut at once, in place of the 0 from its layout.
  view.ToggleShow(true, true);
  view.fillText = AddPill(panel, "Yield", Layout::TopLeft({520, 68}, {44, -yieldAbove}), Hue::Mango, "icons/coin!");
  view.fill = kit::AddBar(panel, "Time", Layout::TopLeft({520, 64}, {44, 118}));
  TextStyle style = kit::Title(40);
  style.smallestSize = 18;
  view.waiting = kit::AddText(view.fill->Area(), "Waiting", {{0, 0}, {1, 1}, {0.5f, 0.5f}, {28, 0}, {-80, -16}},
                              style);  // beside the ball of the slider
  view.claimButton =
      kit::AddButton(panel, "Claim", Layout::At({1, 0.5f}, {380, 138}, {40, 4}), Hue::Leaf, Say("CLAIM"));
  view.claimButtonText = view.claimButton->Object().FindBelow<Label>();
  view.claimButtonText->SetStyle(kit::Grouped(view.claimButtonText->Style()));
  return view;
}

}  // namespace scenes
