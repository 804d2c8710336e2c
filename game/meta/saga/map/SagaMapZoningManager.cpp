#include "game/meta/saga/map/SagaMapZoningManager.h"

#include "engine/platform/Preferences.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/config/Config.h"
#include "game/config/MetaConfigs.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/meta/saga/map/SagaMapCameraController.h"
#include "game/meta/saga/map/SagaMapView.h"

namespace game {
using Keys = PlayerPrefsKeys;
constexpr int levelsInZone = 5;

void SagaMapZoningManager::InitZoning() {
  const KWZSagaMapZoningConfig& config = Config<KWZSagaMapZoningConfig>();
  highestLevel = Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL, 0);
  if (!config.SagaMapZoning || highestLevel + 1 < config.AppearLevel || zonesRuntimeObjects.empty()) return;
  if (zoneRibbon) zoneRibbon->Object().SetActive(true);
  zonesParent->Object().SetActive(true);
  if (!Preferences::Has(Keys::SAGAMAP_ZONING_APPEAR_LEVEL)) {
    const int next = highestLevel / levelsInZone * levelsInZone + levelsInZone;
    Preferences::Set(Keys::SAGAMAP_ZONING_APPEAR_LEVEL, highestLevel < 2 ? 0 : next);
  }
  userZoningAppeaLevel = Preferences::GetInt(Keys::SAGAMAP_ZONING_APPEAR_LEVEL, 0);
  AlignZoning();
  zonesActivated = true;
}

// Puts the zones so that the player stands in his own; after the last one they begin again.
void SagaMapZoningManager::AlignZoning() {
  float zone = static_cast<float>(highestLevel - userZoningAppeaLevel) / levelsInZone;
  if (zone < 0) return;
  zone = std::fmod(zone, static_cast<float>(zonesRuntimeObjects.size()));
  zonesParent->SetPosition(progressionOffset + Vec3{0, 0, CalculatePreciseProgress(zone)});
}

float SagaMapZoningManager::CalculatePreciseProgress(float zone) const {
  const auto index = static_cast<std::size_t>(zone);
  const auto zOf = [this](std::size_t i) { return zonesRuntimeObjects[i]->Place().Position().z; };
  const int begin = highestLevel / levelsInZone * levelsInZone;
  if (index + 1 == zonesRuntimeObjects.size()) {
    return static_cast<float>(highestLevel + 1 - begin) / levelsInZone * -15 - zOf(index);
  }
  const Ref<SagaMapView> map = SagaMapCameraController::Instance()->sagaMapView;
  return map->GetLevelNumberPosition(begin + levelsInZone).z - zOf(index + 1);
}

void SagaMapZoningManager::OnFrame() {
  if (!zonesActivated) return;
  if (currentCameraDependantSkipCount == 0) HideZonesFarFromCamera();
  currentCameraDependantSkipCount = (currentCameraDependantSkipCount + 1) % std::max(cameraDependantSkipCount, 1);
}

void SagaMapZoningManager::HideZonesFarFromCamera() {
  const auto camera = SagaMapCameraController::Instance();
  if (!camera) return;
  const Vec3 place = camera->Place().Position();
  std::size_t nearest = 0;
  float least = 9999;
  for (std::size_t i = 0; i < zonesRuntimeObjects.size(); ++i) {
    GameObject& zone = *zonesRuntimeObjects[i];
    const Vec3 its = zone.Place().Position();
    const float distance = (its - place - zoneSwitchOffset).Length();
    if (distance < least) {
      least = distance;
      nearest = i;
    }
    zone.SetActive(std::abs(its.z - place.z) <= maxZoneDistanceFromCamera);
  }
  if (lockSwitchForObject == zonesRuntimeObjects[nearest]) return;
  lockSwitchForObject = zonesRuntimeObjects[nearest];
  UpdateZoneNameAndColor(nearest);
}

void SagaMapZoningManager::UpdateZoneNameAndColor(std::size_t zone) {
  const std::string name = zone < zonesNames.size() ? zonesNames[zone] : "";
  const Color color = zone < zonesColors.size() ? zonesColors[zone] : Color::White;
  textTween.Stop();
  colorTween.Stop();
  if (zoneNameText) {
    zoneNameText->SetText(name);
    textTween = Change(0, zoneNameText->LetterCount(), 0.02f, [label = zoneNameText](double letters) {
                  label->ShowLetters(static_cast<int>(letters));
                }).Play(this);
  }
  if (waterGround) {
    const Ref<Material> water = waterGround->SharedMaterial();
    const bool toNew = water->Number("_ColorFade") < 0.5f;
    water->SetColor(toNew ? "_NewColor" : "_OldColor", color);
    colorTween = water->NumberTo("_ColorFade", toNew ? 1.0f : 0.0f, 0.2f).Play(this);
  }
  if (zoneRibbonImage) zoneRibbonImage->SetColor(color);
  if (!zoneRibbon) return;
  FinishTweens(*zoneRibbon);
  zoneRibbon->SetScale(0.001f);
  zoneRibbon->ScaleTo(1, 0.2f).Play(this);
}

}  // namespace game
