/*
 * On start, loads the preload scene unless the SDK behaviour already exists; then the open scene
 * stays.
 */
#include "spare/home/CheckAndStartCorrectScene.h"

#include "engine/scene/Scene.h"
#include "game/home/startup/Preload.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"

namespace game {

void CheckAndStartCorrectScene::OnStart() {
  if (!sdk::MorvikTevlaBehaviour::Exists()) Scenes::Load(LightweightPreloadLoader::PreloadSceneName);
}

}  // namespace game
