#include "spare/world/WorldV3ShieldCollectionPanelView.h"

#include <algorithm>
#include <utility>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/world/ServiceLocator.h"
#include "game/world/rivals/WorldV3SimulationController.h"

namespace game {

static constexpr int most = WorldV3PlayerModel::mostShields;

void WorldV3ShieldHudView::SetFilled(bool isFilled) {
  shieldFill->Object().SetActive(isFilled);
  shieldBackground->Object().SetActive(!isFilled);
}
Wait WorldV3ShieldHudView::PlaySolidifyAnimation() {
  Rect& area = shieldFill->Area();
  FinishTweens(area);
  return area.MoveTo(area.Position() + Vec2{10, 10}, 0.2f).Shake(20, true, 0.2f).Play(this).Ended();
}

void WorldV3ShieldCollectionPanelView::Initialize() {
  if (std::exchange(isInitialized_, true)) return;
  shieldButton->Clicked.Add(this, [this] { ShieldClick.Raise(); });
  if (blocker) blocker->SetActive(false);
  if (!rvButton) return;
  rvButton->Clicked.Add(this, [this] { RvClick.Raise(); });
  rvButtonStartScale_ = rvButton->Place().Scale();
}

void WorldV3ShieldCollectionPanelView::SetEnabled(bool isEnabled) {
  Initialize();
  Object().SetActive(isEnabled);
  if (!isEnabled && rvButton) rvButton->Object().SetActive(false);
}

void WorldV3ShieldCollectionPanelView::SetShields(int shields, bool instantly) {
  Initialize();
  shields_ = shields;
  for (std::size_t i = 0; i < shieldViews.size(); ++i) {
    shieldViews[i]->SetFilled(static_cast<int>(i) < shields);
    if (!instantly && static_cast<int>(i) == shields - 1) shieldViews[i]->PlaySolidifyAnimation();
  }
  if (rvButton) OfferVideo(instantly);
  UpdateExpandCollapsedState(instantly);
}

void WorldV3ShieldCollectionPanelView::OfferVideo(bool instantly) {
  Transform& button = rvButton->Place();
  StopTweens(button);
  if (shields_ < most) {
    rvButton->Object().SetActive(true);
    button.SetScale(rvButtonStartScale_);
  } else if (instantly) {
    rvButton->Object().SetActive(false);
  } else {
    Sequence()
        .Then(button.ScaleTo(0, 0.2f).Ease(Ease::OutBack))
        .Call([this] { rvButton->Object().SetActive(false); })
        .Play(button);
  }
}

void WorldV3ShieldCollectionPanelView::OnFrame() {
  const auto world = WorldV3SimulationController::Instance();
  if (shields_ >= most || !world) return;
  countdownText->SetText(ServiceLocator::TimeSpanToString(world->RemainingShieldReplenishTime()));
}

Wait WorldV3ShieldCollectionPanelView::UpdateExpandCollapsedState(bool instantly) {
  const bool isExpanded = shields_ < most;
  if (std::exchange(isExpanded_, isExpanded) == isExpanded) return Seconds(0);
  const Vec2 place = {shieldContainer->Position().x, isExpanded ? shieldContainerHigh : shieldContainerMid};
  const float alpha = isExpanded ? 1 : 0;
  StopTweens(shieldContainer);
  StopTweens(newShieldContainer);
  if (instantly) {
    shieldContainer->SetPosition(place);
    newShieldContainer->SetAlpha(alpha);
    return Seconds(0);
  }
  newShieldContainer->FadeTo(alpha, 0.15f).Play(newShieldContainer);
  return shieldContainer->MoveTo(place, 0.2f).Ease(Ease::OutBack).Delay(0.1f).Play(shieldContainer).Ended();
}

void WorldV3ShieldCollectionPanelView::ToggleShow(bool isShown, bool instantly) {
  Rect& panel = *Get<Rect>();
  StopTweens(panel);
  const Vec2 place = {isShown ? posXOut : posXIn, panel.Position().y};
  if (instantly) return panel.SetPosition(place);
  panel.MoveTo(place, 0.3f).Ease(isShown ? Ease::OutBack : Ease::OutQuad).Play(panel);
}

// ---- adding a shield ----

void WorldV3ShieldCollectionPanelView::PlayAddShieldFromRv(Picture& sourceShieldImage,
                                                           const std::function<void()>& hideRvButton,
                                                           std::function<void()> reshowRvButton) {
  Initialize();
  if (shieldViews.empty() || !rvButton) return;
  LandAtOnce();                                                            // lets an earlier shield arrive
  if (!Object().IsActiveInScene()) return SetShields(shields_ + 1, true);  // invisible, so no animation
  const Vec2 size = sourceShieldImage.Area().Size();
  Picture& flying = Get<Rect>()->AddChild<Picture>("Earned shield", Layout::Center(size));
  flying.SetLook(sourceShieldImage);
  flying.Area().SetPosition(PositionAt(flying.Area(), sourceShieldImage.Area().Center()));
  const auto last = static_cast<int>(shieldViews.size()) - 1;
  const auto target = shieldViews[static_cast<std::size_t>(std::clamp(shields_, 0, last))];
  StopTweens(rvButton->Place());
  ++shields_;
  flying_ = flying;
  reshowRvButton_ = std::move(reshowRvButton);
  StartRoutine(AddShield(target));
  if (hideRvButton) hideRvButton();
}

// Finishes the animation at once if the view is hidden during it.
void WorldV3ShieldCollectionPanelView::LandAtOnce() {
  if (!blocker || !blocker->IsActive()) return;
  StopRoutines();
  blocker->SetActive(false);
  if (flying_) flying_->Object().Destroy();
  SetShields(shields_, true);
  OfferVideoAgain();
}
void WorldV3ShieldCollectionPanelView::OfferVideoAgain() {
  const auto reshow = std::exchange(reshowRvButton_, {});
  if (reshow && shields_ < most) reshow();
}

Routine WorldV3ShieldCollectionPanelView::AddShield(Ref<WorldV3ShieldHudView> target) {
  const Ref<Picture> flying = flying_;
  Rect& shield = flying->Area();
  const Vec2 size = shield.Size(), last = target->shieldFill->Area().Size();
  blocker->SetActive(true);
  rvButton->Place().ScaleTo(0, 0.2f).Play(rvButton);
  shield.MoveTo(PositionAt(shield, shieldAnimationCenterPosition->Center()), 0.5f).Ease(pathEaseToCenter).Play(flying);
  co_await Seconds(0.1);
  flying->Place().ScaleTo(4, 0.2f).Play(flying);
  co_await Seconds(0.25);
  co_await flying->Place().TurnTo(Rotation::Euler(0, 0, 20), 0.5f).Punch().Play(flying).Ended();

  const auto shrink = [=](double part) { flying->Area().SetSize(size + (last - size) * static_cast<float>(part)); };
  flying->Place().ScaleTo(1, 0.5f).Play(flying);
  Change(0, 1, 0.5f, shrink).Ease(scaleEaseToHud).Play(flying);
  co_await shield.MoveTo(PositionAt(shield, target->shieldBackground->Area().Center()), 0.5f)
      .Ease(pathEaseToHud)
      .Play(flying)
      .Ended();
  flying->Object().Destroy();
  target->SetFilled(true);
  co_await target->PlaySolidifyAnimation();
  co_await UpdateExpandCollapsedState(false);
  if (shields_ < most) {
    co_await StretchTo(rvButton->Place(), rvButtonStartScale_, 0.2f).Ease(Ease::OutBack).Play(rvButton).Ended();
  }
  blocker->SetActive(false);
  OfferVideoAgain();
}

}  // namespace game
