#include "game/home/mapchests/BaseSagaMapLevelObjectChest.h"

#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/mapchests/ChestRoadManager.h"
#include "game/run/flow/SceneLoader.h"

namespace game {

std::string BaseSagaMapLevelObjectChest::ValidateReferences() const {
  return chestPlatform ? "" : "missing prefab/visual reference 'chestPlatform'";
}

void BaseSagaMapLevelObjectChest::HidePlatform() {
  if (chestPlatform) chestPlatform->SetActive(false);
}

void BaseSagaMapLevelObjectChest::ChestSizeChange() {
  Transform& place = chestPlatform->Place();
  place.SetScale(1.5f);
  place.SetLocalPosition({place.LocalPosition().x, -2.5f, place.LocalPosition().z});
}

bool BaseSagaMapLevelObjectChest::IsAboutToOpen(int levelObjectNumber, bool haveChest) const {
  const auto flow = SceneLoader::Instance();
  const int opened = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_OPENNED_CHEST, 0);
  return haveChest && opened < levelObjectNumber && ((flow && flow->IsSagaMap()) || !isChestOpened_);
}

bool BaseSagaMapLevelObjectChest::CheckIfShouldOpenChest(int levelObjectNumber, bool haveChest) const {
  const auto road = ChestRoadManager::Instance();
  if (road && IsAboutToOpen(levelObjectNumber, haveChest)) road->ShowChest(levelObjectNumber);
  return haveChest;
}

}  // namespace game
