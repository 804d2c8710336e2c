#include "game/meta/rewards/chests/TrophyChest.h"

#include "engine/platform/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "engine/ui/Picture.h"
#include "game/kits/HapticController.h"
#include "game/sound/SagaMapSoundManager.h"
#include "game/ui/hud/Confetti.h"

namespace game {
constexpr float swing = 0.06f;        // seconds to one side
constexpr double betweenWiggles = 2;  // seconds
constexpr float raysTurn = 9;         // degrees a second

// What is inside wants out.
static Sequence Rattle(Transform& chest) {
  constexpr float squash = 0.12f, quick = 0.045f;
  Sequence rattle;
  for (const float angle : {5.0f, -6.0f, 7.0f, -9.0f, 11.0f, -12.0f}) {
    rattle.Then(chest.TurnTo(Rotation::Euler(0, 0, angle), quick).Ease(Ease::InOutSine));
  }
  return rattle.Then(chest.TurnTo({}, quick)).Then(StretchTo(chest, {1.2f, 0.7f, 1}, squash));
}

// With the picture of the open one it jumps up.
static Sequence Burst(Transform& chest) {
  return Sequence()
      .Then(StretchTo(chest, {0.86f, 1.22f, 1}, 0.1f))
      .Then(StretchTo(chest, {1, 1, 1}, 0.25f).Ease(Ease::OutBack, 3));
}

void TrophyChest::ActivateChest(const std::string& newLook) {
  look = newLook;
  isClosed = true;
  nextWiggle = Clock::RealTime() + 1;
  moves.Stop();
  m_ChestObject->SetSprite(look);
  m_ChestObject->Place().SetScale(1);
  m_ChestObject->Place().SetLocalRotation({});
  if (m_CoinsParticles) m_CoinsParticles->Clear();
}
void TrophyChest::OnDisabled() { moves.Stop(); }

void TrophyChest::OnFrame() {
  if (m_Rays) {
    const float angle = raysTurn * static_cast<float>(std::fmod(Clock::RealTime(), 360 / raysTurn));
    m_Rays->SetLocalRotation(Rotation::Euler(0, 0, angle));
  }
  if (!isClosed || Clock::RealTime() < nextWiggle) return;
  nextWiggle = Clock::RealTime() + betweenWiggles;
  Wiggle(2);
}

void TrophyChest::Wiggle(int times) {
  Transform& chest = m_ChestObject->Place();
  const auto turn = [&](float angle) {
    return chest.TurnTo(Rotation::Euler(0, 0, angle), swing).Ease(Ease::InOutSine);
  };
  Sequence wiggle;
  for (int i = 0; i < times; ++i) wiggle.Then(turn(4)).Then(turn(-4));
  wiggle.Then(turn(0));
  moves = wiggle.InRealTime().Play(this);
}

float TrophyChest::LaunchClaimBehaviour() {
  isClosed = false;
  SagaMapSoundManager::Play(SagaMapSoundEffectType::Bounce, 0.7f);
  Transform& chest = m_ChestObject->Place();
  moves.Stop();
  chest.SetLocalRotation({});
  Sequence opening = Rattle(chest);
  const float seconds = opening.Duration();
  opening.Call([this] { Open(); }).Then(Burst(chest));
  moves = opening.InRealTime().Play(this);
  return seconds;
}

void TrophyChest::Open() {
  m_ChestObject->SetSprite(look + "-open");
  if (m_CoinsParticles) m_CoinsParticles->Play();
  HapticController::Play(HapticPreset::Heavy);
  SagaMapSoundManager::Play(SagaMapSoundEffectType::ChestOpenning);
}

}  // namespace game
