#include "game/flow/spare/CheckAndStartCorrectScene.h"

#include "engine/scene/Scene.h"
#include "game/flow/Preload.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"

namespace game {

void CheckAndStartCorrectScene::OnStart() {
  if (!sdk::MorvikTevlaBehaviour::Exists()) Scenes::Load(LightweightPreloadLoader::PreloadSceneName);
}

}  // namespace game
