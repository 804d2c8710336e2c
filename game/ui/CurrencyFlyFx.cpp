#include "game/ui/CurrencyFlyFx.h"

#include "base/Random.h"
#include "engine/audio/Sound.h"
#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Picture.h"
#include "game/kits/HapticController.h"
#include "game/ui/SoundController.h"

namespace game {

int CurrencyFlyAnimationConfig::GetParticleCount(std::int64_t amount) const {
  if (amount < 1) return 0;
  const std::int64_t count = (amount + amountPerParticle - 1) / amountPerParticle;
  return static_cast<int>(std::clamp<std::int64_t>(count, 1, maxParticles));
}

Ref<Picture> CurrencyFlyFx::TakePicture() {
  Ref<Picture> picture;
  if (idle.empty()) {
    picture = Get<Rect>()->AddChild<Picture>("Coin", {{0, 0}, {0, 0}, {0.5f, 0.5f}, {}, {1, 1}});
    picture->SetSprite(config.sprite);
  } else {
    picture = idle.back();
    idle.pop_back();
  }
  picture->Area().SetSize({config.startSize, config.startSize});
  picture->Object().SetActive(false);
  return picture;
}

int CurrencyFlyFx::Play(Rect& from, Rect& target, std::int64_t amount, Calls calls) {
  const int count = IsAwake() ? config.GetParticleCount(amount) : 0;
  if (count == 0) {
    if (calls.onFirstHit) calls.onFirstHit();
    if (calls.onComplete) calls.onComplete();
    return 0;
  }
  const auto flight = std::make_shared<Flight>(target, std::move(calls));
  flight->count = count;
  const Vec2 middle = Get<Rect>()->FromCanvas(from.Center());
  Random& random = Random::Shared();
  for (int i = 0; i < count; ++i) {
    const float angle = random.Between(0.0f, 2 * std::numbers::pi_v<float>);
    const Vec2 start = middle + Vec2{std::cos(angle), std::sin(angle)} * config.circleRadius;
    const double born = Clock::RealTime() + config.emitDuration * i / count;
    flight->coins.push_back({TakePicture(), start, born, random.Between(config.shortestLife, config.longestLife)});
  }
  flights.push_back(flight);
  return count;
}

// ---- the flight ----

// Grows, and is a little smaller again when it lands.
static float SizeAt(float age) {
  if (age < 0.15f) return 0.37f + (0.85f - 0.37f) * age / 0.15f;
  if (age < 0.38f) return 0.85f + 0.15f * (age - 0.15f) / 0.23f;
  return 1 - 0.3f * (age - 0.38f) / 0.62f;
}

bool CurrencyFlyFx::Move(Coin& coin, Vec2 target) {
  const float age = static_cast<float>(Clock::RealTime() - coin.born) / coin.life;
  if (age < 0) return true;
  if (age >= 1) return false;
  const float pull = std::max((age - 0.2f) / 0.8f, 0.0f);  // at first it hangs where it came out
  coin.picture->Object().SetActive(true);
  coin.picture->Area().SetPosition(coin.start + (target - coin.start) * (pull * pull * pull));
  coin.picture->Place().SetScale(SizeAt(age));
  return true;
}

void CurrencyFlyFx::OnLateFrame() {
  if (flights.empty()) return;
  const Ref<Rect> area = Get<Rect>();
  for (const std::shared_ptr<Flight>& flight : std::vector(flights)) {
    const Vec2 target = flight->target ? area->FromCanvas(flight->target->Center()) : Vec2();
    for (std::size_t i = flight->coins.size(); i-- > 0;) {
      if (Move(flight->coins[i], target)) continue;
      Release(flight->coins[i]);
      flight->coins.erase(flight->coins.begin() + static_cast<std::ptrdiff_t>(i));
      Arrive(*flight);
      if (std::ranges::find(flights, flight) == flights.end()) return;  // a call has stopped everything
    }
    if (!flight->coins.empty()) continue;
    std::erase(flights, flight);
    if (flight->calls.onComplete) flight->calls.onComplete();
  }
}

void CurrencyFlyFx::Arrive(Flight& flight) {
  if (flight.target) PlayArrivalFeedback(*flight.target);
  if (++flight.hits == 1 && flight.calls.onFirstHit) flight.calls.onFirstHit();
  if (flight.calls.onParticleHit) flight.calls.onParticleHit(flight.hits, flight.count);
}

void CurrencyFlyFx::PlayArrivalFeedback(Rect& target) {
  Playback& punch = punches[&target];
  punch.Finish();
  const float size = target.Place().Scale().x * (1 + config.punch);
  punch = target.Place().ScaleTo(size, config.punchDuration).Punch(1, 0.5f).InRealTime().Play(this);
  const double now = Clock::RealTime();
  if (audioSource && SoundController::IsSoundEnabled() && now - lastSound >= config.hitSoundMinInterval) {
    lastSound = now;
    audioSource->PlayOnce(config.hitSound);
  }
  if (now - lastHaptic >= config.hapticMinInterval) {
    lastHaptic = now;
    HapticController::Play(config.hapticPreset);
  }
}

void CurrencyFlyFx::Release(Coin& coin) {
  coin.picture->Object().SetActive(false);
  idle.push_back(coin.picture);
}

void CurrencyFlyFx::StopAll() {
  for (const std::shared_ptr<Flight>& flight : std::exchange(flights, {})) {
    for (Coin& coin : flight->coins) {
      if (coin.picture) Release(coin);
    }
  }
  for (auto& [target, punch] : std::exchange(punches, {})) Playback(punch).Finish();
}

}  // namespace game
