#pragma once

namespace engine {
class GameObject;
class Templates;
}  // namespace engine

namespace scenes {

// Everything that is seen and heard of the ball: body, trail, splashes, fever, shield. Call it when the object has its
// scale and its `mc`; the object's place is the middle of the drawn ball.
void AddBallLooks(engine::GameObject& ball);

// The same ball for screens that only show it: of radius 1, on its own object.
engine::GameObject& AddWornBall(engine::GameObject& parent);

void AddBallTemplates(engine::Templates& list);

}  // namespace scenes
