#include "scenes/home/sagamap/MapBall.h"

#include <utility>

#include "engine/render/Graphics.h"
#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "engine/tween/Motion.h"
#include "game/home/sagamap/LevelPlatformSelectedFeedbacks.h"
#include "game/home/sagamap/SagaMapLevelObject.h"
#include "game/home/sagamap/SagaMapPlayerAvatar.h"
#include "game/parts/sound/SagaMapSoundManager.h"

namespace scenes {
using namespace game;

namespace {
constexpr float scale = 0.733f;  // the ball bounces 1.5 local units, which are 1.1 units of the map
constexpr float radius = 0.62f / scale;
constexpr float tokenHeight = 0.44f;

// The ball's shadow on the land, and the reflected colour of the token.
class Shade : public Component {
  void OnLateFrame() override { Graphics::LightBall(Place().Position(), radius * scale, Color::Hex("FFB3C4")); }
};

// An effect when the ball lands on another level.
class Arrival : public Component {
 public:
  Ref<SagaMapPlayerAvatar> ball;

 private:
  void OnStart() override { ball->bounceAction.Add(this, &Arrival::OnLanded); }
  void OnLanded() {
    const Ref<SagaMapLevelObject> level = ball->targetedLevelObject;
    if (!level || level->levelObjectNumber == here_) return;
    const bool isFirst = std::exchange(here_, level->levelObjectNumber) < 0;
    if (isFirst) return;
    SagaMapSoundManager::Play(SagaMapSoundEffectType::SmallStar);
    if (level->levelPlatformSelectedFeedbacks) level->levelPlatformSelectedFeedbacks->StartFeedbacks();
  }
  int here_ = -1;
};

}  // namespace

SagaMapPlayerAvatar& AddMapBall(GameObject& map) {
  GameObject& object = map.AddChild("Ball", {.scale = {scale, scale, scale}});
  SagaMapPlayerAvatar& avatar = object.Add<SagaMapPlayerAvatar>();
  avatar.movementOffset = {0, tokenHeight, 0};
  GameObject& visual = object.AddChild("Visual");
  avatar.ballVisual = visual.Place();
  GameObject& foot = visual.AddChild("Foot");
  AnimatorStates states;
  states.Add("Base Layer.Idle", [](Animator& ball) { return StretchTo(ball.Place(), {1, 1, 1}, 0); });
  states.Add("Base Layer.Splash", [](Animator& ball) {
    return Sequence()
        .Then(StretchTo(ball.Place(), {1.12f, 0.85f, 1.12f}, 0.05f))
        .Then(StretchTo(ball.Place(), {1, 1, 1}, 0.4f).Ease(Ease::OutElastic));
  });
  avatar.ballAnimator = foot.Add<Animator>();
  avatar.ballAnimator->SetStates(states);
  avatar.useIngameBounceAnimation = true;
  foot.AddChild("Middle", {.position = {0, radius, 0}}).Add<Shade>();
  constexpr float skinRadius = 0.25f;
  avatar.ballParent = foot.AddChild("Skin", {.scale = Vec3{1, 1, 1} * (radius / skinRadius)}).Place();
  // Copied before the first level colours the ball: on the map, the ball always has the player's chosen look.
  static Material& material = Material::Named("ball").Copy("ball on the map");
  avatar.ballMat = material;
  avatar.useBallSkins = true;
  avatar.plateformOnBounce = true;
  object.Add<Arrival>().ball = avatar;
  return avatar;
}

SagaMapPlayerAvatar& AddWorldBall(GameObject& place) {
  SagaMapPlayerAvatar& avatar = AddMapBall(place);
  avatar.isWorldMap = true;
  // The ball turns about its middle instead of its foot, so that it stays in place.
  avatar.Place().SetLocalPosition({0, radius * scale, 0});
  avatar.ballVisual->Children().front()->SetLocalPosition({0, -radius, 0});
  return avatar;
}

}  // namespace scenes
