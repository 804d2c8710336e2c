/*
 * Plays effects over the panels, shows the multiplier of the bet as a badge and lets rewards fly
 * to their counters. The badge follows an order: OnCreated stores its resting place,
 * ShowMultiplier makes it visible there, then ShowCounter or ShowWithMultiplier shows the number
 * and may take the badge away. CollectItems stands apart: it finds the picture for a key, works
 * out both ends of the flight and raises the visible amounts in PlayerInfo as the pieces land.
 */
#include "game/master/ui/GSUIEffectManager.h"

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "base/Text.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/kits/CanvasPlace.h"
#include "game/master/bus/GSEvents.h"
#include "game/master/data/SymbolCollectionEvent.h"
#include "game/master/ui/GSUICollectorTarget.h"
#include "game/master/ui/GSUIWorldTag.h"
#include "game/master/ui/ObjectActivator.h"
#include "game/master/ui/RewardCounter.h"
#include "game/texts/LocalizationManager.h"
#include "game/ui/kits/CurrencyFlyFx.h"

namespace game {

void GSUIEffectManager::OnCreated() {
  if (!events) events = &GSEvents::Tower();
  if (!betMultiplier) return;
  badgeHome_ = betMultiplier->Get<Rect>()->Position();
  betMultiplier->SetActive(false);
}

// ---- effects by name ----

void GSUIEffectManager::ShowEffect(const std::string& name, float seconds) {
  const auto made = std::ranges::find(effects, name, &Template::Name);
  if (made == effects.end()) throw std::runtime_error("There is no effect " + name);
  const Ref<GameObject> effect = made->Copy(container);
  CallAfter(effect, RealSeconds(seconds), [effect] { effect->Destroy(); });
}

void GSUIEffectManager::ShowEffectTagged(const std::string& tag) {
  for (const Ref<GSUIWorldTag>& tagged : All<GSUIWorldTag>()) {
    if (tagged->GetTag() == tag) tagged->Place().SetParent(container, Transform::Keep::World);
  }
}

// ---- the bet ----

void GSUIEffectManager::SetBadge(const std::string& state) {
  if (const auto looks = betMultiplier->Get<ObjectActivator>()) looks->SetState(state);
}

void GSUIEffectManager::ShowMultiplier(bool manual) {
  const BetMultiplier& bet = PlayerInfo::Instance().betMultiplier;
  if (bet.GetActualMultiplier() == 1 || !betMultiplier) return;
  isShowMultiplierManually_ = manual;
  // An earlier pop or jump may have left the badge enlarged and away from home, so it is stopped
  // and put back before the new pop starts.
  StopTweens(betMultiplier);
  betMultiplier->Get<Rect>()->SetPosition(badgeHome_);
  betMultiplier->Place().SetScale(1);
  textBetMultiplier->SetText(Format("X{}", bet.GetActualMultiplier()));
  SetBadge(bet.IsLastBetMultiplier() ? "color_purple" : "color_green");
  betMultiplier->SetActive(true);
  betMultiplier->Place().ScaleTo(2, 0.3f).Punch(10).Play(betMultiplier);
}

void GSUIEffectManager::HideMultiplier() {
  if (betMultiplier) betMultiplier->SetActive(false);
}

void GSUIEffectManager::ShowCounter(int amount) {
  if (counter) counter->Show(amount);
  // The flag is read half a second later, not now: a ShowMultiplier(true) in between keeps the
  // badge.
  CallAfter(this, RealSeconds(0.5), [this] {
    if (!isShowMultiplierManually_) HideMultiplier();
  });
}

// The badge jumps onto the number that it multiplies.
void GSUIEffectManager::ShowWithMultiplier(int amount, int multiplier) {
  if (counter) counter->ShowWithMultiplier(amount, multiplier);
  if (!betMultiplier || !betMultiplier->IsActive() || !counter) return;
  const Ref<GameObject> badge = betMultiplier;
  const Ref<Rect> area = badge->Get<Rect>();
  StopTweens(badge);
  const Vec2 from = badgeHome_, way = counter->Get<Rect>()->Center() - area->Center();
  const auto jump = [area, from, way](double share) {
    const auto part = static_cast<float>(share);
    // The added 800 * part * (1 - part) is 0 at both ends and 200 at part 0.5, so the badge moves
    // in an arc and still ends at from + way.
    if (area) area->SetPosition(from + way * part + Vec2{0, 800 * part * (1 - part)});
  };
  Sequence steps;
  steps.At(0.1f, badge->Place().ScaleTo(2, 0.5f).Ease(Ease::InQuad));
  steps.At(0.1f, Change(0, 1, 0.8f, jump).Ease(Ease::InQuad));
  steps.Then(badge->Place().ScaleTo(5, 0.3f).Punch(1));
  // Hides a badge that was shown manually, too; the flag counts only for ShowCounter.
  steps.Call([this] {
    SetBadge("reward");
    HideMultiplier();
  });
  steps.Play(badge);
}

// ---- flights ----

const GSUIEffectManager::CollectItem* GSUIEffectManager::GetItem(const std::string& key) const {
  // Only the key is raised to capitals, so a type in collectorItems has to be written in capitals
  // to be found.
  const std::string wanted = LocalizationManager::Capitals(key);
  const auto found = std::ranges::find(collectorItems, wanted, &CollectItem::type);
  return found == collectorItems.end() ? nullptr : &*found;
}

// Reads "10;20;0" as x 10, y 20, z 0; stof stops at the separator and throws on text that is no
// number. On the canvas z is dropped. Without a main camera, x and y of the world are taken as
// they stand.
static Vec2 PointOf(const std::string& source, bool onCanvas) {
  const std::size_t second = source.find(';'), third = source.find(';', second + 1);
  if (second == std::string::npos || third == std::string::npos) throw std::runtime_error("a place has three numbers");
  const Vec3 place{std::stof(source), std::stof(source.substr(second + 1)), std::stof(source.substr(third + 1))};
  const Ref<Camera> camera = Camera::Main();
  return onCanvas || !camera ? Vec2{place.x, place.y} : PointOnCanvas(*camera, place);
}

void GSUIEffectManager::CollectItems(const std::string& source, Ref<GameObject> target, const std::string& key,
                                     int amount, bool onCanvas, bool scatter, bool pop) {
  const CollectItem* item = GetItem(key);
  if (!item || !flights || amount == 0) return;
  const Vec2 from = !source.empty() ? PointOf(source, onCanvas)
                    : counter       ? counter->Get<Rect>()->Center()
                                    : Canvas::ScreenSize() * 0.5f;
  if (const auto place = target->Get<GSUICollectorTarget>()) target = place->targetImage->Object();

  CurrencyFlyAnimationConfig flight = flights->defaultConfig;
  flight.punchTarget = pop;
  if (!scatter) flight.circleRadius = 20;
  CurrencyFlyVisual visual{.texture = item->sprite};
  if (item->type == "SYMBOL") {
    visual.texture = "icons/" + SymbolCollectionEvent::Instance().GetCurrentSymbolEvent().iconAsString;
  }
  if (counter) counter->picture = visual.texture + "!";
  // Whole division: 100 in 7 pieces gives 14 for each hit, 98 after seven, and onComplete shows
  // the last 2. With more pieces than the amount, each is 0 and everything comes at the end. The
  // max prevents a division by zero.
  const int each = amount / std::max(flight.GetParticleCount(amount), 1);
  // Shared, since onHit and onComplete hold their own copies of show, yet must subtract from one
  // number.
  const auto left = std::make_shared<int>(amount);
  const auto show = [type = item->resourceType, left](int part) {
    *left -= part;
    PlayerInfo::Instance().UpdateResourceVisibleAmount(type, part, false);
  };
  const auto onHit = [events = events, pop, show, each](int, int) {
    // Without pop the hits show nothing, and onComplete shows the full amount at once.
    if (!pop) return;
    events->TriggerEvent("SOUND", "PLAY_SFX", "REWARD_FLY");
    show(each);
  };
  const auto onComplete = [events = events, pop, show, left] {
    if (pop) events->TriggerEvent("SOUND", "PLAY_SFX", "REWARD_EARNED");
    if (*left != 0) show(*left);
  };
  events->TriggerEvent("SOUND", "PLAY_SFX", "REWARD_SHOW");
  flights->PlayFromScreen(from, target->Place(), amount,
                          {.config = &flight, .visual = &visual, .onParticleHit = onHit, .onComplete = onComplete});
}

}  // namespace game
