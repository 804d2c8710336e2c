#pragma once

namespace engine {
class GameObject;
class Templates;
}  // namespace engine

namespace scenes {

// Everything that is seen and heard of the ball: body, trail, splashes, fever, shield. Call it when the object has its
// scale and its `mc`; the object's place is the middle of the drawn ball.
void AddBallLooks(engine::GameObject& ball);

void AddBallTemplates(engine::Templates& list);

}  // namespace scenes
