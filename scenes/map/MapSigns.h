#pragma once
#include "base/Ref.h"

namespace engine {
class GameObject;
class Label;
class Rect;
class Transform;
}  // namespace engine
namespace game {
class BaseSagaMapLevelObjectTopChanger;
class SagaMapLevelObjectDumb;
class SagaMapPlayerAvatar;
}  // namespace game

// What is written over the map. Signs are part of the interface and follow their places in the world.
namespace scenes {
struct LevelPieces;

// The number of a level, and its look for each state.
struct LevelSign {
  base::Ref<engine::Label> number;
  base::Ref<game::BaseSagaMapLevelObjectTopChanger> top;
};
LevelSign AddLevelSign(engine::Rect& signs, engine::GameObject& level, const LevelPieces& pieces,
                       game::SagaMapPlayerAvatar& ball);

// The number on a mere stone, which stands for a level far behind.
engine::Label& AddStoneSign(engine::Rect& signs, engine::Transform& stone);
void NumberStone(engine::Label& sign, int level);  // counted from 0

// On bonus and boss levels.
void AddExtraLevelSign(engine::Rect& signs, game::SagaMapLevelObjectDumb& level, bool isBoss,
                       game::SagaMapPlayerAvatar& ball);

// Marks a chest that opens only for a video. Returns the mark, to be shown and hidden.
engine::GameObject& AddVideoSign(engine::Rect& signs, engine::Transform& chest);

// "LEVEL 12" where the ball is.
void AddChosenLevelSign(engine::Rect& signs, game::SagaMapPlayerAvatar& ball);

}  // namespace scenes
