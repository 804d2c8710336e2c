/*
 * Splits an amount into coins, lets an Emitter fly them and reports their landing through
 * callbacks. PlayFromScreen stores each flight in active_; OnParticleArrived counts its landed
 * coins, and OnLateFrame keeps its aim up to date. When the emitter has finished, OnLateFrame
 * returns it to the pool and Complete supplies the callbacks still due. Callbacks may start or
 * stop flights, so the code holds shared pointers and looks at active_ again after calling them.
 */
#include "game/parts/widgets/CurrencyFlyFx.h"

#include <algorithm>
#include <utility>

#include "base/Log.h"
#include "base/Random.h"
#include "engine/audio/Sound.h"
#include "engine/platform/Clock.h"
#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "game/common/helpers/CanvasPlace.h"
#include "game/parts/sound/SoundController.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/parts/vibration/HapticController.h"
#include "game/save/CurrencyManager.h"

namespace game {

// Reads the balance only once. With a balance of 500 and 150 coins, it shows 350 at first, and 395
// when 3 of 10 have landed. The label may disappear during the flight, so `show` checks it each
// time.
std::function<void(int landed, int count)> CountInto(Ref<Label> purse, int coins, int (*round)(double)) {
  const auto show = [purse, before = CurrencyManager::GetCurrency() - coins, round](double landed) {
    if (purse) purse->SetText(AbbrevationUtility::AbbreviateCoins(before + round(landed)));
  };
  show(0);
  return [show, coins](int landed, int count) { show(static_cast<double>(coins) * landed / count); };
}

// Config is a copy, because the caller's config need not outlive the call of Play. For the same
// reason, do not follow the pointers `config` and `visual` in Calls during the flight.
struct CurrencyFlyFx::ActiveFly {
  Ref<Emitter> Particles;
  Ref<Component> Target;
  CurrencyFlyAnimationConfig Config;
  CurrencyFlyOptions Calls;
  int Count = 0, Hits = 0;
};

// Logs an exception of a callback, so that the caller still gets the later callbacks.
template <class... Values>
static void Tell(const std::function<void(Values...)>& call, std::type_identity_t<Values>... values) {
  try {
    if (call) call(values...);
  } catch (...) {
    LogException("CurrencyFlyFx");
  }
}

int CurrencyFlyAnimationConfig::GetParticleCount(std::int64_t amount) const {
  if (amount < 1) return 0;
  // Rounds up: 25 with 10 per particle gives 3. The lower limits of 1 prevent a division by zero
  // and an invalid range for clamp. Subtracting first avoids an overflow with huge amounts.
  const std::int64_t each = std::max(amountPerParticle, 1);
  return static_cast<int>(std::clamp<std::int64_t>((amount - 1) / each + 1, 1, std::max(maxParticles, 1)));
}

// Position on the canvas, equal for all canvases.
static Vec2 GetScreenPoint(const Component& thing) {
  // Uses the pivot of an element with an area. Other objects are projected through the main
  // camera; without one, their x and y are taken as they are.
  if (const Ref<Rect> area = thing.Get<Rect>()) {
    const Vec2 size = area->Size(), pivot = area->GetLayout().pivot;
    return area->ToCanvas({size.x * pivot.x, size.y * pivot.y});
  }
  const Vec3 place = thing.Place().Position();
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return {place.x, place.y};
  return PointOnCanvas(*camera, place);
}

// ---- flights ----

void CurrencyFlyFx::OnCreated() {
  Sprite::Named(defaultConfig.visual.texture);  // loads the sprite now, not during a flight
  if (audioSource) audioSource->SetClip(defaultConfig.hitSound);
}

int CurrencyFlyFx::Play(Ref<Component> from, Ref<Component> target, std::int64_t amount,
                        const CurrencyFlyOptions& options) {
  // Without a source, the amount becomes 0, so that the callbacks still come through the path
  // without a flight.
  return PlayFromScreen(from ? GetScreenPoint(*from) : Vec2(), target, from ? amount : 0, options);
}

int CurrencyFlyFx::PlayFromScreen(Vec2 point, Ref<Component> target, std::int64_t amount,
                                  const CurrencyFlyOptions& options) {
  const CurrencyFlyAnimationConfig& config = options.config ? *options.config : defaultConfig;
  const CurrencyFlyVisual& visual = options.visual ? *options.visual : config.visual;
  const int count = config.GetParticleCount(amount);
  // Callers may wait for onComplete, so it is called even if nothing can fly; onParticleHit is
  // not.
  if (count == 0 || visual.texture.empty() || !target || !FindAbove<Canvas>() || !IsAwake()) {
    Tell(options.onFirstHit);
    Tell(options.onComplete);
    return 0;
  }
  const Ref<Emitter> emitter = TakeEmitter();
  emitter->Play(count, emitter->Area().FromCanvas(point) + config.originOffset, config, visual);
  active_.push_back(std::make_shared<ActiveFly>(emitter, target, config, options, count));
  // Aims at once, since the next OnLateFrame would be the first to do so otherwise.
  Aim(*active_.back());
  return count;
}

Ref<Emitter> CurrencyFlyFx::TakeEmitter() {
  // Skips emitters that no longer exist.
  while (!particlePool_.empty()) {
    const Ref<Emitter> idle = particlePool_.back();
    particlePool_.pop_back();
    if (idle) return idle;
  }
  Emitter& emitter = Object().AddChild("Coins").Add<Emitter>();
  // Added only when an emitter is created; a pooled one keeps its handler, and a second one would
  // count each coin twice.
  emitter.Arrived.Add(this, [this, &emitter] { OnParticleArrived(emitter); });
  return emitter;
}

void CurrencyFlyFx::Aim(const ActiveFly& fly) {
  // If the target is gone, the coins keep flying to where they were last aimed.
  if (!fly.Target) return;
  const Rect& area = fly.Particles->Area();
  const Ref<Rect> counter = fly.Target->Get<Rect>();
  if (counter && fly.Config.attractorType == EmitterMotion::AttractorType::Surface) {
    // Converts two opposite corners into the emitter's coordinates, to pass on the centre and the
    // extent of the counter.
    const Vec2 from = area.FromCanvas(counter->ToCanvas({})), to = area.FromCanvas(counter->ToCanvas(counter->Size()));
    fly.Particles->SetTarget((from + to) * 0.5f + fly.Config.targetOffset, to - from);
  } else {
    fly.Particles->SetTarget(area.FromCanvas(GetScreenPoint(*fly.Target)) + fly.Config.targetOffset);
  }
}

// Goes backwards by index, since callbacks may start flights, and may stop all of them.
void CurrencyFlyFx::OnLateFrame() {
  for (std::size_t i = active_.size(); i-- > 0;) {
    // A callback may have emptied active_ through StopAll. Flights that callbacks add are at the
    // end and wait for the next frame.
    if (i >= active_.size()) continue;
    const std::shared_ptr<ActiveFly> fly = active_[i];
    if (fly->Particles && fly->Particles->IsPlaying()) {
      Aim(*fly);
      continue;
    }
    // Leaves active_ before the callbacks run, so that they can reuse the emitter, and a StopAll
    // in them does not put it into the pool twice.
    active_.erase(active_.begin() + static_cast<std::ptrdiff_t>(i));
    particlePool_.push_back(fly->Particles);
    Complete(*fly);
  }
}

void CurrencyFlyFx::Complete(ActiveFly& fly) {
  if (fly.Hits == 0) Tell(fly.Calls.onFirstHit);
  // Makes up for coins that did not report: with 8 hits of 10, it reports 10 of 10, so counters
  // reach the full amount.
  if (fly.Hits < fly.Count) Tell(fly.Calls.onParticleHit, fly.Count, fly.Count);
  Tell(fly.Calls.onComplete);
}

void CurrencyFlyFx::StopAll() {
  // Empties active_ first, so that an arrival during Clear finds no flight and calls nothing.
  for (const std::shared_ptr<ActiveFly>& fly : std::exchange(active_, {})) {
    if (fly->Particles) fly->Particles->Clear();
    particlePool_.push_back(fly->Particles);
  }
  // The list is shared, so this also ends the punches of other effects.
  for (Punch& punch : std::exchange(_punches, {})) punch.playback.Finish();
}

// ---- arrivals ----

void CurrencyFlyFx::OnParticleArrived(const Emitter& emitter) {
  const auto isThis = [&](const std::shared_ptr<ActiveFly>& fly) { return fly->Particles.Get() == &emitter; };
  const auto found = std::ranges::find_if(active_, isThis);
  if (found == active_.end()) return;
  // The copy keeps the flight alive if a callback stops all flights.
  const std::shared_ptr<ActiveFly> fly = *found;
  if (++fly->Hits == 1) Tell(fly->Calls.onFirstHit);
  if (IsAwake()) PlayArrivalFeedback(*fly);  // also if the callback has stopped all flights: this coin has landed
  const bool isStopped = std::ranges::find(active_, fly) == active_.end();
  if (!isStopped) Tell(fly->Calls.onParticleHit, fly->Hits, fly->Count);
}

void CurrencyFlyFx::PlayArrivalFeedback(const ActiveFly& fly) {
  const CurrencyFlyAnimationConfig& config = fly.Config;
  const double now = Clock::RealTime();
  if (config.punchTarget && fly.Target) PunchTarget(fly);
  // Limits the sound across all flights of this effect: with 0.05 seconds, coins landing at 0,
  // 0.03 and 0.06 play the first and third. The start value of minus infinity lets the first coin
  // through.
  if (audioSource && !config.hitSound.empty() && now - lastSoundTime_ >= config.hitSoundMinInterval &&
      SoundController::IsSoundEnabled()) {
    lastSoundTime_ = now;
    audioSource->SetPitch(Random::OfDecoration().Between(config.hitPitch.x, config.hitPitch.y));
    audioSource->PlayOnce(config.hitSound, config.hitVolume);
  }
  // This limit comes on top of the controller's own interval.
  if (config.hapticOnHit && now - lastHapticTime_ >= config.hapticMinInterval) {
    lastHapticTime_ = now;
    HapticController::Play(config.hapticPreset);
  }
}

// Ends an earlier punch first, so that the scale never drifts.
void CurrencyFlyFx::PunchTarget(const ActiveFly& fly) {
  std::erase_if(_punches, [](const Punch& punch) { return !punch.target; });
  const Ref<Transform> target = fly.Target->Place();
  // Keeps one entry per target, so that coins from different effects find the same running punch.
  auto punch = std::ranges::find(_punches, target, &Punch::target);
  if (punch == _punches.end()) punch = _punches.insert(punch, {target, {}});
  punch->playback.Finish();
  const CurrencyFlyAnimationConfig& config = fly.Config;
  // Reads the scale only after Finish: a value of 1.1 from the middle of a swing would become the
  // new normal size.
  const Tween swell = StretchTo(*target, target->Scale() + config.punch, config.punchDuration);
  punch->playback = swell.Punch(config.punchVibrato, config.punchElasticity).InRealTime().Play(this);
}

}  // namespace game
