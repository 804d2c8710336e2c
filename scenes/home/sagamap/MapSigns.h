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

// Numbers, names and icons over the map. They belong to the interface, and follow their places in the world.
namespace scenes {
struct LevelPieces;

// The number of a level, with its look for each state.
struct LevelSign {
  base::Ref<engine::Label> number;
  base::Ref<game::BaseSagaMapLevelObjectTopChanger> top;
};
LevelSign AddLevelSign(engine::Rect& signs, engine::GameObject& level, const LevelPieces& pieces,
                       game::SagaMapPlayerAvatar& ball);

// Adds the number on a stone. Stones stand for the levels just before the first level object of the map.
engine::Label& AddStoneSign(engine::Rect& signs, engine::Transform& stone);
void NumberStone(engine::Label& sign, int level);  // `level` counts from 0

// The signs of bonus and boss levels.
void AddExtraLevelSign(engine::Rect& signs, game::SagaMapLevelObjectDumb& level, bool isBoss,
                       game::SagaMapPlayerAvatar& ball);

// Marks a chest that opens only for a video. Returns the mark, to be shown and hidden.
engine::GameObject& AddVideoSign(engine::Rect& signs, engine::Transform& chest);

// Adds the sign that names the level on which the ball is, such as "LEVEL 12".
void AddChosenLevelSign(engine::Rect& signs, game::SagaMapPlayerAvatar& ball);

}  // namespace scenes
