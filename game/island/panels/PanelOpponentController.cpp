#include "game/island/panels/PanelOpponentController.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rect.h"
#include "game/common/helpers/Orders.h"
#include "game/island/fights/BotProfiles.h"
#include "game/island/panels/RaidNotificationPopup.h"
#include "game/parts/islandcommands/GSEvents.h"

namespace game {

void PanelOpponentController::Init(const std::vector<std::string>&) {
  KillTween();
  StopTweens(this);
  StandOverClouds();
  enemyProfile->SetRival(BotProfiles::Instance().GetRandomProfile());
  textGuide->SetActive(true);
  textGuide->Place().SetScale(0);
  Introduce(*imageAttack, {0, 100, 0}, 0.1f, 0.8f);
  Introduce(enemyProfile->Object(), {-50, -200, 0}, 0.3f, 1.1f);
  settling_ = CallAfter(this, RealSeconds(1), [this] { Settle(); });
}

// Covers only the clouds that come with the panel, not later ones.
void PanelOpponentController::StandOverClouds() {
  constexpr double untilCloudsHaveLeft = 1.3;
  const Ref<Canvas> canvas = Get<Canvas>();
  if (!canvas) return;
  canvas->SetOrder(CanvasOrder::NavBar - 1);
  CallAfter(this, Seconds(untilCloudsHaveLeft), [canvas] {
    if (canvas) canvas->SetOrder({});
  });
}

// Grows in the middle of the screen, then moves to its place.
void PanelOpponentController::Introduce(GameObject& thing, Vec3 start, float delay, float leave) {
  constexpr float swollen = 1.3f;
  const Ref<Rect> area = thing.Get<Rect>();
  thing.Place().SetLocalPosition({});  // clears the position after the last fight
  thing.Place().SetScale(swollen);
  const Vec2 home = Get<Rect>()->FromCanvas(area->Center()) - Get<Rect>()->Size() * 0.5f;
  const Vec2 away = Vec2{start.x, start.y} - home;
  thing.Place().SetLocalPosition({away.x, away.y, 0});
  thing.Place().SetScale(0);
  thing.Place().ScaleTo(swollen, 0.3f).Delay(delay).Ease(Ease::OutBack).Play(this);
  constexpr float swing = 0.7f;  // smaller than usual, to stay on the screen
  thing.Place().MoveTo({}, 0.6f).Delay(leave).Ease(Ease::OutBack, swing).Play(this);
}

void PanelOpponentController::Settle() {
  GSEvents::Tower().TriggerEvent("UI", "SHOW_MULTIPLIER", "");
  Sequence hint;
  hint.Then(textGuide->Place().ScaleTo(1, 0.4f).Delay(0.2f).Ease(Ease::OutBack));
  hint.Then(textGuide->Place().ScaleTo(1.2f, 1).Ease(Ease::InOutSine).BackAndForth(Tween::Forever)).Play(this);
  enemyProfile->Place().ScaleTo(1, 0.4f).Ease(Ease::OutBack).Play(this);
  imageAttack->Place().ScaleTo(1, 0.4f).Ease(Ease::OutBack).Play(this);
}

void PanelOpponentController::SetData(const std::vector<std::string>& arguments) {
  if (arguments.at(0) != "HIDE") return;  // "HIDE": the steal has ended
  textGuide->SetActive(false);
  if (!titleGoesWithHint) return;
  StopTweens(imageAttack);  // may still be appearing
  imageAttack->Place().ScaleTo(0, 0.2f).Ease(Ease::OutCubic).Play(this);
}

void PanelOpponentController::HideTargets() {
  KillTween();
  for (const Ref<GameObject>& thing : {imageAttack, Ref<GameObject>(enemyProfile->Object())}) {
    StopTweens(thing);  // may still be appearing
    thing->Place().ScaleTo(0, 0.2f).Ease(Ease::OutCubic).Play(this);
  }
  textGuide->Place().ScaleTo(0, 0.2f).Delay(0.1f).Ease(Ease::OutCubic).Play(this);
}

// Pauses the introduction until the panel is visible again.
void PanelOpponentController::OnDisabled() {
  settling_.SetSpeed(0);
  StopTweens(textGuide);
}

void PanelOpponentController::KillTween() {
  settling_.Stop();
  StopTweens(textGuide);
}

}  // namespace game
