/*
 * Plays the reward effects that GSUIEventHandler asks for: named effects, the bet badge, the
 * counter and flights of pictures. CollectItems starts a flight and remembers its picture and
 * start time. A counter shown in the same frame reads both, so the flight has to be requested
 * before the counter. The displayed amounts in PlayerInfo grow through callbacks of the flight,
 * not when it is requested. ShowMultiplier puts the badge in place, and ShowWithMultiplier or a
 * delayed step of ShowCounter takes it away again.
 */
#include "game/parts/islandcommands/GSUIEffectManager.h"

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "base/Letters.h"
#include "base/Text.h"
#include "engine/platform/Clock.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/parts/islandcommands/GSUICollectorTarget.h"
#include "game/parts/islandcommands/GSUIWorldTag.h"
#include "game/parts/islandcommands/ObjectActivator.h"
#include "game/parts/islandcommands/RewardCounter.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/parts/widgets/CurrencyFlyFx.h"

namespace game {

void GSUIEffectManager::OnCreated() {
  if (!betMultiplier) return;
  // Read before a jump can move the badge; ShowMultiplier brings it back to this position.
  badgeHome_ = betMultiplier->Get<Rect>()->Position();
  betMultiplier->SetActive(false);
}

// ---- effects by name ----

void GSUIEffectManager::ShowEffect(const std::string& name, float seconds) {
  const Template* const made = GetEffectByName(name);
  if (!made) throw std::runtime_error("There is no effect " + name);
  const Ref<GameObject> effect = made->Copy(container);
  CallAfter(effect, RealSeconds(seconds), [effect] { effect->Destroy(); });
}

// The pointer leads into `effects`, so it must not be kept across a change of that vector. Of
// equal names the first one wins.
const Template* GSUIEffectManager::GetEffectByName(const std::string& name) const {
  const auto found = std::ranges::find(effects, name, &Template::Name);
  return found == effects.end() ? nullptr : &*found;
}

void GSUIEffectManager::ShowEffectTagged(const std::string& tag) {
  for (const Ref<GSUIWorldTag>& tagged : All<GSUIWorldTag>()) {
    if (tagged->GetTag() != tag) continue;
    const Ref<Rect> area = tagged->Get<Rect>(), layer = container->Get<Rect>();
    // If either side has no Rect, the object only changes its parent and keeps its world
    // transform.
    if (area && layer) {
      MoveInto(*area, *layer);
    } else {
      tagged->Place().SetParent(container, Transform::Keep::World);
    }
  }
}

// ---- bet ----

void GSUIEffectManager::SetBadge(const std::string& state) {
  if (const auto looks = betMultiplier->Get<ObjectActivator>()) looks->SetState(state);
}

void GSUIEffectManager::ShowMultiplier(bool manual) {
  const BetMultiplier& bet = PlayerInfo::Instance().betMultiplier;
  // A multiplier of 1 needs no badge. The flag then keeps its earlier value.
  if (bet.GetActualMultiplier() == 1 || !betMultiplier) return;
  IsShowMultiplierManually = manual;
  // An earlier jump may still run, or may have left the badge displaced and enlarged. It is
  // stopped first, since its next step would overwrite the position and scale set here.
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

// Shows the picture of a flight that begins in this frame, otherwise only the number.
void GSUIEffectManager::ShowPicture() { counter->picture = flownAt_ == Clock::RealTime() ? flown_ + "!" : ""; }

void GSUIEffectManager::ShowCounter(int amount) {
  if (counter) {
    ShowPicture();
    counter->Show(amount);
  }
  // The flag is read when the half second is over, not when the counter appears. A badge shown
  // manually in the meantime therefore stays.
  CallAfter(this, RealSeconds(0.5), [this] {
    if (!IsShowMultiplierManually) HideMultiplier();
  });
}

// The badge jumps onto the multiplied number.
void GSUIEffectManager::ShowWithMultiplier(int amount, int multiplier) {
  if (!counter) return;
  ShowPicture();
  counter->ShowWithMultiplier(amount, multiplier);
  if (!betMultiplier || !betMultiplier->IsActive()) return;
  const Ref<GameObject> badge = betMultiplier;
  const Ref<Rect> area = badge->Get<Rect>();
  StopTweens(badge);
  // The way is measured between the two centers and then added to the position, so the center of
  // the badge lands on the center of the counter.
  const Vec2 from = area->Position(), way = counter->Get<Rect>()->Center() - area->Center();
  const auto jump = [area, from, way](double share) {
    const auto part = static_cast<float>(share);
    // The last term bends the path into an arc: it is 0 at both ends and 800 * 0.5 * 0.5 = 200 at
    // half the way. With InQuad the share is 0.25 after 0.4 of the 0.8 seconds, where the term is
    // 150.
    if (area) area->SetPosition(from + way * part + Vec2{0, 800 * part * (1 - part)});
  };
  Sequence steps;
  steps.At(0.1f, badge->Place().ScaleTo(2, 0.5f).Ease(Ease::InQuad));
  steps.At(0.1f, Change(0, 1, 0.8f, jump).Ease(Ease::InQuad));
  steps.Then(badge->Place().ScaleTo(5, 0.3f).Punch(1));
  // Hides the badge even if it was shown manually. If the tweens of the badge are stopped earlier,
  // this step is lost and the badge stays visible.
  steps.Call([this] {
    SetBadge("reward");
    HideMultiplier();
  });
  steps.Play(badge);
}

// ---- flights ----

const GSUIEffectManager::CollectItem* GSUIEffectManager::GetItem(const std::string& key) const {
  const auto isIt = [&](const CollectItem& item) { return base::IsSameInAnyCase(item.type, key); };
  const auto found = std::ranges::find_if(collectorItems, isIt);
  return found == collectorItems.end() ? nullptr : &*found;
}

// Without a main camera the middle of the screen is used, so that a flight still has a start.
Vec2 GSUIEffectManager::GetCanvasPosition(Vec3 worldPosition) {
  const Ref<Camera> camera = Camera::Main();
  return camera ? PointOnCanvas(*camera, worldPosition) : Canvas::ScreenSize() * 0.5f;
}

static Vec2 PointOf(Vec3 place, bool onCanvas) {
  return onCanvas ? Vec2{place.x, place.y} : GSUIEffectManager::GetCanvasPosition(place);
}

void GSUIEffectManager::ShowItem(const std::string& key, const std::string& source, const std::string& target,
                                 float seconds, bool onCanvas, char separator) {
  const CollectItem* const item = GetItem(key);
  if (!item) return;
  const Vec2 from = PointOf(GSEvents::Place(source, separator), onCanvas);
  const Vec2 to = PointOf(GSEvents::Place(target, separator), onCanvas);
  constexpr Vec2 size = {90, 90};
  Picture& picture = container->Get<Rect>()->AddChild<Picture>(key, Layout::Center(size));
  picture.SetSprite(item->sprite);
  Rect& area = picture.Area();
  // Both ends are converted for this Rect, because SetPosition and MoveTo take positions of the
  // Rect and not points on the canvas.
  const Vec2 end = PositionAt(area, to);
  area.SetPosition(PositionAt(area, from));
  Sequence()
      .Then(area.MoveTo(end, seconds).Ease(onCanvas ? Ease::OutQuad : Ease::OutExpo))
      .Call([object = Ref<GameObject>(picture.Object())] {
        // The picture may be gone before the end of its way, for example together with its
        // container.
        if (object) object->Destroy();
      })
      .Play(this);
}

void GSUIEffectManager::CollectItems(const std::string& source, Ref<GameObject> target, const std::string& key,
                                     int amount, bool onCanvas, bool scatter, bool pop, char separator) {
  if (!source.empty())
    return CollectItems(GSEvents::Place(source, separator), target, key, amount, onCanvas, scatter, pop);
  // The fallback is already a point on the canvas, so `onCanvas` is passed on as true, whatever
  // the caller gave.
  const Vec2 middle = counter ? counter->Get<Rect>()->Center() : Canvas::ScreenSize() * 0.5f;
  CollectItems(Vec3{middle.x, middle.y, 0}, target, key, amount, true, scatter, pop);
}

void GSUIEffectManager::CollectUnseen(const std::string& key, int amount) {
  const CollectItem* const item = GetItem(key);
  if (item && amount > 0) PlayerInfo::Instance().UpdateResourceVisibleAmount(item->resourceType, amount, true);
}

void GSUIEffectManager::CollectItems(Vec3 source, Ref<GameObject> target, const std::string& key, int amount,
                                     bool onCanvas, bool scatter, bool pop) {
  const CollectItem* item = GetItem(key);
  // Ends without a sound and without a change of the displayed amount. `target` must not be null,
  // since it is used unchecked below.
  if (!item || !flights || amount < 1) return;
  const Vec2 from = PointOf(source, onCanvas);
  const auto place = target->Get<GSUICollectorTarget>();
  if (place && place->GetTarget()) target = place->GetTarget()->Object();

  // A copy, so that the changes for this flight do not reach later ones.
  CurrencyFlyAnimationConfig flight = flights->defaultConfig;
  flight.punchTarget = pop;
  flight.punch = {0.3f, 0.3f, 0};
  flight.emitDuration = 0.1f;
  if (!scatter) flight.circleRadius = 20;
  CurrencyFlyVisual visual{.texture = item->sprite};
  // Symbols take their picture and trail color from the current event; only the opacity of the
  // trail comes from the configuration.
  if (base::IsSameInAnyCase(key, "SYMBOL")) {
    const SymbolCollectionData& event = SymbolCollectionEvent::Instance().GetCurrentSymbolEvent();
    visual.texture = "icons/" + event.iconAsString;
    visual.trail = Color::Hex(event.particleColor).WithAlpha(flight.visual.trail.a);
  }
  flown_ = visual.texture;
  flownAt_ = Clock::RealTime();
  // Rounded down, at least one particle assumed. For an amount of 100 and 8 particles this is 12:
  // eight hits show 96, and onComplete shows the remaining 4. For an amount of 3 it is 0, and
  // onComplete shows all 3.
  const int each = amount / std::max(flight.GetParticleCount(amount), 1);
  // Shared, because both callbacks hold their own copy of `show` but must count down the same
  // rest.
  const auto left = std::make_shared<int>(amount);
  const auto show = [type = item->resourceType, left](int part) {
    *left -= part;
    PlayerInfo::Instance().UpdateResourceVisibleAmount(type, part, true);
  };
  // Neither callback uses `this`, so a flight may end after this component is gone. Without `pop`
  // the hits do nothing, and onComplete shows the whole amount at once.
  const auto onHit = [events = events, pop, show, each](int, int) {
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
