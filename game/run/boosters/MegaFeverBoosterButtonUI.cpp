#include "game/run/boosters/MegaFeverBoosterButtonUI.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/common/helpers/Expected.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/ball/mc.h"

namespace game {
constexpr int mostRings = 100;
constexpr float secondsForRing = 0.15f;

void MegaFeverBoosterButtonUI::OnCreated() {
  if (container) containerScale_ = container->Scale();
  if (rays) raysScale_ = rays->Scale();
  if (!touch) return;
  touch->Pressed.Add(this, [this](Vec2 finger) {
    StartBoost();
    Follow(finger);
  });
  touch->Dragged.Add(this, [this](Vec2 finger, Vec2) { Follow(finger); });
  touch->Released.Add(this, [this](Vec2) { EndBoost(); });
}

void MegaFeverBoosterButtonUI::OnEnabled() {
  constexpr float raysStay = 0.5f;
  gauge_ = 1;
  Show(hand, true);
  if (container) {
    container->SetScale(0);
    StretchTo(*container, containerScale_, 0.4f).Ease(Ease::OutBack, 2).Play(this);
  }
  if (fill) {
    fill->SetFill(0);
    fill->FillTo(1, 1).Play(this);
  }
  if (!rays) return;
  rays->SetScale(raysScale_);
  rays->ScaleTo(0, 1).Delay(raysStay).Play(this);
}

void MegaFeverBoosterButtonUI::SetGauge(float left) {
  gauge_ = left;
  FinishTweens(fill);
  SetFill(fill, left);
}

void MegaFeverBoosterButtonUI::OnDisabled() {
  EndBoost();
  FinishTweens(this);  // the container returns to its place at once
}

void MegaFeverBoosterButtonUI::StartBoost() {
  const Ref<mc> ball = mc::Instance();
  if (gauge_ <= 0 || !ball || !ball->isActive) return;
  active_ = true;
  Show(hand, false);
  FinishTweens(fill);
  ball->Boost(mostRings, secondsForRing, FeverTypes::Default);
  if (ball->feverBoosterActivation) ball->feverBoosterActivation->SetActive(true);
}

void MegaFeverBoosterButtonUI::Follow(Vec2 finger) {
  if (!active_ || !followFinger || !container) return;
  wayBack_.Stop();  // the container may still move back after the last release
  Rect& area = *container->Get<Rect>();
  area.SetPosition(PositionAt(area, touch->Area().ToCanvas(finger)));
}

void MegaFeverBoosterButtonUI::OnFrame() {
  if (!active_) return;
  gauge_ = std::max(gauge_ - speed * Clock::FrameTime(), 0.0f);
  SetFill(fill, gauge_);
  if (gauge_ <= 0) EndBoost();
}

void MegaFeverBoosterButtonUI::EndBoost() {
  if (!std::exchange(active_, false)) return;
  if (const Ref<mc> ball = Expected<mc>()) {
    ball->StopBoost();
    if (ball->feverBoosterActivation) ball->feverBoosterActivation->SetActive(false);
  }
  if (followFinger && destination && container) {
    Rect& area = *container->Get<Rect>();
    const Vec2 place = PositionAt(area, destination->Center());
    wayBack_ = area.MoveTo(place, duration).Ease(Ease::InOutElastic).Play(this);
  }
  if (gauge_ <= 0) Leave();
}

// Shrinks the container. Not with an elastic ease, which would make the scale negative.
void MegaFeverBoosterButtonUI::Leave() {
  if (!container) return Object().SetActive(false);
  Sequence steps;
  steps.Then(container->ScaleTo(0, 2 * duration).Ease(Ease::InBack)).Call([this] { Object().SetActive(false); });
  steps.Play(this);
}

}  // namespace game
