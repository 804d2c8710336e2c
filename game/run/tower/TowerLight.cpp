#include "game/run/tower/TowerLight.h"

#include <algorithm>

#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/run/ball/BallVisualMotion.h"
#include "game/run/ball/PlayerRunFlow.h"
#include "game/run/ball/mc.h"
#include "game/run/effects/PlayerPresentation.h"
#include "game/run/finish/LevelFinishFeelEvents.h"
#include "game/run/flow/GameManager.h"
#include "game/run/tower/Base.h"

namespace game {
namespace {
constexpr float feverSeconds = 0.25f;
constexpr float glide = 8;  // speed at which the height follows the ball, per second
// How far the ball may be below the last ring; it keeps falling while an advert is loading.
constexpr float deepest = 60;
// Greatest distance from the ball down to the next ring that counts. Above a wide gap, a greater distance would let
// rings further down appear above the clouds.
constexpr float farthest = 24;

float HeightOfNextRing(const mc& ball) {
  const Ref<Base> tower = Base::Instance();
  const float height = ball.Place().Position().y;
  if (!tower) return height;
  const Ref<GameObject> start = tower->startPlatform;
  if (start && start->IsActive() && start->Place().Position().y < height) return start->Place().Position().y;
  const int next = ball.currentPlatformId;
  if (next < 0 || next >= static_cast<int>(tower->platforms.size())) return height;
  const Ref<GameObject> ring = tower->platforms[static_cast<std::size_t>(next)];
  return ring ? std::clamp(ring->Place().Position().y, height - farthest, height + deepest) : height;
}
}  // namespace

void TowerLight::OnLateFrame() {
  const Ref<mc> ball = Expected<mc>();
  if (!ball) return;
  const float seconds = Clock::FrameTime(), wanted = HeightOfNextRing(*ball);
  const Ref<BallVisualMotion> motion = ball->Get<BallVisualMotion>();
  const int jump = motion ? motion->ResetVersion() : 0;
  height_ = jump == ballJump_ ? height_ + (wanted - height_) * (1 - std::exp(-glide * seconds)) : wanted;
  ballJump_ = jump;
  const Ref<GameManager> game = GameManager::Instance();
  const int attempt = game ? game->AttemptGeneration() : 0;
  const bool isNewLevel = std::exchange(lastAttempt_, attempt) != attempt;
  const auto follow = [step = isNewLevel ? 1 : seconds / feverSeconds](float& strength, bool on) {
    strength = std::clamp(strength + (on ? step : -step), 0.0f, 1.0f);
  };
  const bool isBelowFinish = ball->PlayerRunFlowSystem().IsBelowFinish();
  const bool mayBurn = !isBelowFinish || LevelFinishFeelEvents::Enabled();
  follow(fever_, (mayBurn && ball->IsInAnyBoost()) || ball->PlayerPresentationSystem().IsGlowing());
  follow(ownSky_, isBelowFinish);  // the bonus end has its own sky colours

  Vec3 center = ball->Place().Position();
  if (motion) center.y = motion->Position().y;
  Graphics::LightRun({.ball = center,
                      .ballRadius = ballRadius,
                      .height = height_,
                      .fever = fever_,
                      .clouds = Config<ImprovedGraphicsConfig>().UseClouds(),
                      .ownSky = ownSky_});
}

}  // namespace game
