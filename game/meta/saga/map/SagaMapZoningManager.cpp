#include "game/meta/saga/map/SagaMapZoningManager.h"

#include "engine/platform/Preferences.h"
#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/config/Config.h"
#include "game/config/MapConfigs.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/meta/saga/map/SagaMapCameraController.h"
#include "game/meta/saga/map/SagaMapView.h"

namespace game {
using Keys = PlayerPrefsKeys;
constexpr int levelsInZone = 5;

static int HighestLevel() { return Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL, 0); }
static int BeginOfZone(int level) { return level / levelsInZone * levelsInZone; }

// Where this player met zones first, or meets them now.
static int FirstLevel() {
  if (!Preferences::Has(Keys::SAGAMAP_ZONING_APPEAR_LEVEL)) {
    const int highest = HighestLevel();
    Preferences::Set(Keys::SAGAMAP_ZONING_APPEAR_LEVEL, highest < 2 ? 0 : BeginOfZone(highest) + levelsInZone);
  }
  return Preferences::GetInt(Keys::SAGAMAP_ZONING_APPEAR_LEVEL, 0);
}

bool SagaMapZoningManager::IsReached() const {
  const KWZSagaMapZoningConfig& config = Config<KWZSagaMapZoningConfig>();
  return config.SagaMapZoning && HighestLevel() + 1 >= config.AppearLevel && !zonesRuntimeObjects.empty();
}
bool SagaMapZoningManager::HasSceneryAt(int levelNumber) const { return IsReached() && levelNumber >= FirstLevel(); }

void SagaMapZoningManager::InitZoning() {
  if (!IsReached()) return;
  if (zoneRibbon) zoneRibbon->Object().SetActive(true);
  zonesParent->Object().SetActive(true);
  AlignZoning();
  zonesActivated_ = true;
}

// Puts the zones so that the player stands in his own, or has the first one before him. After the last one they begin
// again.
void SagaMapZoningManager::AlignZoning() {
  const Ref<SagaMapView> map = SagaMapCameraController::Instance()->sagaMapView;
  const int highest = HighestLevel(), passed = highest - FirstLevel();
  const std::size_t own = passed < 0 ? 0 : static_cast<std::size_t>(passed / levelsInZone) % zonesRuntimeObjects.size();
  float begin = map->GetLevelNumberPosition(BeginOfZone(highest) + levelsInZone).z;
  if (passed >= 0) begin -= levelsInZone * map->zLevelObjectSpacing;
  const float inParent = zonesRuntimeObjects[own]->Place().Position().z - zonesParent->Position().z;
  zonesParent->SetPosition(progressionOffset + Vec3{0, 0, begin - inParent});
}

void SagaMapZoningManager::OnFrame() {
  if (!zonesActivated_) return;
  if (currentCameraDependantSkipCount_ == 0) HideZonesFarFromCamera();
  currentCameraDependantSkipCount_ = (currentCameraDependantSkipCount_ + 1) % std::max(cameraDependantSkipCount, 1);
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
  if (lockSwitchForObject_ == zonesRuntimeObjects[nearest]) return;
  lockSwitchForObject_ = zonesRuntimeObjects[nearest];
  UpdateZoneNameAndColor(nearest);
}

void SagaMapZoningManager::UpdateZoneNameAndColor(std::size_t zone) {
  const std::string name = zone < zonesNames.size() ? zonesNames[zone] : "";
  const Color color = zone < zonesColors.size() ? zonesColors[zone] : Color::White;
  textTween_.Stop();
  colorTween_.Stop();
  if (zoneNameText) {
    zoneNameText->SetText(name);
    textTween_ = Change(0, zoneNameText->LetterCount(), 0.02f, [label = zoneNameText](double letters) {
                   label->ShowLetters(static_cast<int>(letters));
                 }).Play(this);
  }
  if (waterGround) {
    const bool toNew = waterGround->Number("_ColorFade") < 0.5f;
    waterGround->SetColor(toNew ? "_NewColor" : "_OldColor", color);
    colorTween_ = waterGround->NumberTo("_ColorFade", toNew ? 1.0f : 0.0f, 0.2f).Play(this);
  }
  if (zoneRibbonImage) zoneRibbonImage->SetColor(color);
  if (!zoneRibbon) return;
  FinishTweens(*zoneRibbon);
  zoneRibbon->SetScale(0.001f);
  zoneRibbon->ScaleTo(1, 0.2f).Play(this);
}

}  // namespace game
