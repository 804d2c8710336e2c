#include "game/meta/rewards/SkinsNotification.h"

#include "engine/scene/GameObject.h"
#include "game/meta/rewards/SkinDatabase.h"

namespace game {

Routine SkinsNotification::CheckUnlockedNewSkin() {
  co_await NextFrame();
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  if (skins && _root) _root->SetActive(skins->HasUnlockedNewSkin());
}

}  // namespace game
