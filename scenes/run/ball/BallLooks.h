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

// The parts of every ball, in the levels and elsewhere.
struct BallLook {
  base::Ref<engine::Transform> root;    // parent of all parts; moved by BallVisualMotion
  base::Ref<engine::Transform> squash;  // scales the ball towards its foot
  base::Ref<engine::Transform> skin;    // the parent for the skin that the player wears; has no children at first
  base::Ref<engine::Animator> body;     // rotates; has the state "Base Layer.Splash"
  base::Ref<engine::Trail> trail;
  base::Ref<engine::Particles> drops, smash, death, shieldBreak;  // bursts
  base::Ref<engine::Particles> flame, embers, smoke;              // of a burning ball; inactive at first
};
BallLook AddBallLook(engine::GameObject& ball);

// Adds all visible and audible parts of the levels' ball, with its shield and its fevers. Call it when the object has
// its scale and its `mc`. The object's place is the middle of the drawn ball.
void AddBallLooks(engine::GameObject& ball);

void AddBallTemplates(engine::Templates& list);

}  // namespace scenes
