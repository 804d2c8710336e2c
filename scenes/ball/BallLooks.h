#pragma once
#include "base/Ref.h"

namespace engine {
class Animator;
class GameObject;
class Particles;
class Templates;
class Trail;
class Transform;
}  // namespace engine

namespace scenes {

// The parts of a ball, whoever rolls it.
struct BallLook {
  base::Ref<engine::Transform> root;    // of all of them; BallVisualMotion moves it
  base::Ref<engine::Transform> squash;  // scales the ball toward its foot
  base::Ref<engine::Transform> skin;    // where the body that it wears belongs, at a sixth of its size
  base::Ref<engine::Animator> body;     // turns, and knows "Base Layer.Splash"
  base::Ref<engine::Trail> trail;
  base::Ref<engine::Particles> drops, smash, death, shieldBreak;  // bursts
  base::Ref<engine::Particles> flame, embers, smoke;              // of a burning ball; their objects sleep
};
BallLook AddBallLook(engine::GameObject& ball);

// Everything that is seen and heard of the ball of the levels: also its shield and the kinds of its fever. Call it when
// the object has its scale and its `mc`; the object's place is the middle of the drawn ball.
void AddBallLooks(engine::GameObject& ball);

void AddBallTemplates(engine::Templates& list);

}  // namespace scenes
