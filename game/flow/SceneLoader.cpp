#include "game/flow/SceneLoader.h"

#include "engine/scene/Scene.h"

namespace game {

void SceneLoader::LevelOver(bool, bool, bool) {
  LevelEnded.Raise();
  Scenes::Load("MainScene");
}

}  // namespace game
