#include "game/flow/PreloadAction.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/TextBlock.h"
#include "game/config/RemoteConfigsLoader.h"
#include "game/flow/NotificationManager.h"
#include "game/meta/rewards/SkinDatabase.h"
#include "game/presentation/ParticleEffects.h"

namespace game {

Routine WaitForRemoteConfigsInitialization::Execute() {
  while (!RemoteConfigsLoader::IsInitialized()) co_await NextFrame();
}

Routine WarmCelebrationEffect::Execute() {
  const Ref<Camera> camera = First<Camera>();
  if (!_effect || !camera) co_return;
  const Vec3 place = camera->Place().Position() + camera->Place().Forward() * _cameraDistance;
  const Ref<GameObject> effect = _effect.Copy(nullptr, {.position = place});
  PlayAll(*effect);
  for (int frame = 0; frame < _frames; ++frame) co_await NextFrame();
  if (effect) effect->Destroy();
}

Routine LoadSkinDatabase::Execute() {
  if (const Ref<SkinDatabase> skins = SkinDatabase::Instance()) co_await skins->LoadRoutine();
}

Routine WarmTmpFonts::Execute() {
  const auto step = static_cast<std::size_t>(std::max(_charactersPerFrame, 1));
  for (const std::string& font : _fonts) {
    for (std::size_t start = 0; start < _characters.size(); start += step) {
      TextBlock::Measure(_characters.substr(start, step), {.font = font});
      co_await NextFrame();
    }
  }
}

Routine InitializeMobileNotifications::Execute() {
  if (const Ref<NotificationManager> notifications = NotificationManager::Instance()) {
    co_await notifications->Initialize();
  }
}

}  // namespace game
