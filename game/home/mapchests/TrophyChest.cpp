#include "game/home/mapchests/TrophyChest.h"

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Picture.h"
#include "game/parts/sound/SagaMapSoundManager.h"
#include "game/parts/vibration/HapticController.h"
#include "game/parts/widgets/Confetti.h"

namespace game {
constexpr float swing = 0.06f;        // seconds to one side
constexpr double betweenWiggles = 2;  // seconds
constexpr float raysTurn = 9;         // degrees per second

// The chest shakes more and more.
static Sequence Rattle(Transform& chest) {
  constexpr float squash = 0.12f, quick = 0.045f;
  Sequence rattle;
  for (const float angle : {5.0f, -6.0f, 7.0f, -9.0f, 11.0f, -12.0f}) {
    rattle.Then(chest.TurnTo(Rotation::Euler(0, 0, angle), quick).Ease(Ease::InOutSine));
  }
  return rattle.Then(chest.TurnTo({}, quick)).Then(StretchTo(chest, {1.2f, 0.7f, 1}, squash));
}

// The open chest jumps up.
static Sequence Burst(Transform& chest) {
  return Sequence()
      .Then(StretchTo(chest, {0.86f, 1.22f, 1}, 0.1f))
      .Then(StretchTo(chest, {1, 1, 1}, 0.25f).Ease(Ease::OutBack, 3));
}

void TrophyChest::Close(const std::string& newLook) {
  look_ = newLook;
  isClosed_ = true;
  nextWiggle_ = Clock::RealTime() + 1;
  moves_.Stop();
  ActivateChest(true);
  ActivateRays(true);
  chestObject->SetSprite(look_);
  chestObject->Place().SetScale(1);
  chestObject->Place().SetLocalRotation({});
  if (coinsParticles) coinsParticles->Clear();
}
void TrophyChest::OnDisabled() { moves_.Stop(); }

void TrophyChest::OnFrame() {
  if (rays) {
    const float angle = raysTurn * static_cast<float>(std::fmod(Clock::RealTime(), 360 / raysTurn));
    rays->SetLocalRotation(Rotation::Euler(0, 0, angle));
  }
  if (!isClosed_ || Clock::RealTime() < nextWiggle_) return;
  nextWiggle_ = Clock::RealTime() + betweenWiggles;
  Wiggle(2);
}

void TrophyChest::Wiggle(int times) {
  Transform& chest = chestObject->Place();
  const auto turn = [&](float angle) {
    return chest.TurnTo(Rotation::Euler(0, 0, angle), swing).Ease(Ease::InOutSine);
  };
  Sequence wiggle;
  for (int i = 0; i < times; ++i) wiggle.Then(turn(4)).Then(turn(-4));
  wiggle.Then(turn(0));
  moves_ = wiggle.InRealTime().Play(this);
}

float TrophyChest::LaunchClaimBehaviour() {
  isClosed_ = false;
  ActivateRays(true);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Bounce, 0.7f);
  Transform& chest = chestObject->Place();
  moves_.Stop();
  chest.SetLocalRotation({});
  Sequence opening = Rattle(chest);
  const float seconds = opening.Duration();
  opening.Call([this] { Open(); }).Then(Burst(chest));
  moves_ = opening.InRealTime().Play(this);
  return seconds;
}

void TrophyChest::ActivateChest(bool shown) { chestObject->Object().SetActive(shown); }
void TrophyChest::ActivateRays(bool shown) {
  if (rays) rays->Object().SetActive(shown);
}
void TrophyChest::LaunchSmokeParticles() {
  if (smokeParticles) smokeParticles->Play();
}
void TrophyChest::LaunchCoinsParticles() {
  if (coinsParticles) coinsParticles->Play();
}

void TrophyChest::LaunchDeniedBehaviour() {
  isClosed_ = false;
  moves_.Stop();
  ActivateChest(false);
  LaunchSmokeParticles();
  LaunchCoinsParticles();
  ActivateRays(false);
}

void TrophyChest::Open() {
  chestObject->SetSprite(look_ + "-open");
  LaunchCoinsParticles();
  HapticController::Play(HapticPreset::Heavy);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::ChestOpenning);
}

}  // namespace game
