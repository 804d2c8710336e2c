#include "game/home/sagamap/SagaMapZoningManager.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/Preferences.h"
#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/Config.h"
#include "game/common/config/MapConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/sagamap/SagaMapCameraController.h"
#include "game/home/sagamap/SagaMapLevelObject.h"
#include "game/home/sagamap/SagaMapTouchManager.h"
#include "game/home/sagamap/SagaMapView.h"
#include "game/save/sections/ProgressData.h"

namespace game {
using Keys = PlayerPrefsKeys;
constexpr int levelsInZone = 5;

static int HighestLevel() { return Preferences::GetInt(Keys::VORTEL_CURRENT_MAX_LEVEL, 0); }
static int BeginOfZone(int level) { return level / levelsInZone * levelsInZone; }

int SagaMapZoningManager::userZoningAppeaLevel() {
  return std::max(Preferences::GetInt(Keys::SAGAMAP_ZONING_APPEAR_LEVEL), 0);
}

bool SagaMapZoningManager::HasZones() const {
  const KWZSagaMapZoningConfig& config = Config<KWZSagaMapZoningConfig>();
  return config.SagaMapZoning && HighestLevel() + 1 >= config.AppearLevel && !zonesRuntimeObjects.empty();
}

void SagaMapZoningManager::MeetZones() {
  constexpr int none = ProgressData::NoZones;  // also stored, if progress without zones has come from another phone
  if (!HasZones() || Preferences::GetInt(Keys::SAGAMAP_ZONING_APPEAR_LEVEL, none) != none) return;
  const int highest = HighestLevel();
  Preferences::Set(Keys::SAGAMAP_ZONING_APPEAR_LEVEL, highest < 2 ? 0 : BeginOfZone(highest) + levelsInZone);
}

bool SagaMapZoningManager::HasSceneryAt(int levelNumber) const {
  return HasZones() && levelNumber >= userZoningAppeaLevel();
}

void SagaMapZoningManager::InitZoning() {
  if (!HasZones()) return;
  MeetZones();
  if (zoneRibbon) zoneRibbon->Object().SetActive(true);
  if (zonesParent) zonesParent->Object().SetActive(true);
  AlignZoning();
  zonesActivated_ = true;
}

void SagaMapZoningManager::AlignZoning() {
  currentZone = static_cast<float>(HighestLevel() - userZoningAppeaLevel()) / levelsInZone;
  if (currentZone < 0 && !liesAhead) return;
  if (currentZone >= 0) currentZone = std::fmod(currentZone, static_cast<float>(zonesRuntimeObjects.size()));
  if (!zonesParent) return;
  zonesParent->SetPosition(progressionOffset + Vec3{0, 0, CalculatePreciseProgress(currentZone)});
}

float SagaMapZoningManager::CalculatePreciseProgress(float zone) const {
  const Ref<SagaMapView> map = SagaMapCameraController::Instance()->sagaMapView;
  // Any visible level: the zone's first level may have no object.
  const SagaMapLevelObject& known = *map->allLevelObject.front();
  const int first = zone < 0 ? userZoningAppeaLevel() : BeginOfZone(HighestLevel());
  const float step = map->reverseLevelCount ? -map->zLevelObjectSpacing : map->zLevelObjectSpacing;
  const float begin = known.Place().Position().z + static_cast<float>(first - known.levelObjectNumber) * step;
  const Ref<GameObject> own = zonesRuntimeObjects.at(static_cast<std::size_t>(std::max(zone, 0.0f)));
  return own ? begin - (own->Place().Position().z - zonesParent->Position().z) : begin;
}

void SagaMapZoningManager::OnFrame() {
  if (!zonesActivated_) return;
  if (currentCameraDependantSkipCount_ == 0) HideZonesFarFromCamera();
  currentCameraDependantSkipCount_ = (currentCameraDependantSkipCount_ + 1) % std::max(cameraDependantSkipCount, 1);
}

Vec3 SagaMapZoningManager::PlaceToName(const SagaMapCameraController& camera) {
  constexpr float near = 1;
  const Vec3 place = camera.Place().Position();
  if (hasArrived_ || !beginsWithOwn || !camera.sagaMapView) return place;
  const Ref<SagaMapLevelObject> own = camera.sagaMapView->FindIfMaxLevelAlreadySpawned();
  const auto touch = SagaMapTouchManager::Instance();
  hasArrived_ = !own || std::abs(own->Place().Position().z - place.z) < near || (touch && touch->touchDown);
  return hasArrived_ ? place : Vec3{place.x, place.y, own->Place().Position().z};
}

void SagaMapZoningManager::HideZonesFarFromCamera() {
  const auto camera = Expected<SagaMapCameraController>();
  if (!camera) return;
  const Vec3 place = camera->Place().Position(), named = PlaceToName(*camera);
  std::size_t nearest = zonesRuntimeObjects.size();
  float least = 9999;
  for (std::size_t i = 0; i < zonesRuntimeObjects.size(); ++i) {
    if (!zonesRuntimeObjects[i]) continue;
    GameObject& zone = *zonesRuntimeObjects[i];
    const Vec3 its = zone.Place().Position();
    const float distance = (its - named - zoneSwitchOffset).Length();
    if (distance < least) {
      least = distance;
      nearest = i;
    }
    zone.SetActive(std::abs(its.z - place.z) <= maxZoneDistanceFromCamera);
  }
  if (nearest == zonesRuntimeObjects.size() || lockSwitchForObject_ == zonesRuntimeObjects[nearest]) return;
  lockSwitchForObject_ = zonesRuntimeObjects[nearest];
  currentZoneName = nearest < zonesNames.size() ? zonesNames[nearest] : "";
  currentZoneColor = nearest < zonesColors.size() ? zonesColors[nearest] : Color::White;
  UpdateZoneNameAndColor();
}

void SagaMapZoningManager::UpdateZoneNameAndColor() {
  textTween_.Stop();
  colorTween_.Stop();
  if (zoneNameText) {
    zoneNameText->SetText(currentZoneName);
    textTween_ = Change(0, zoneNameText->LetterCount(), 0.02f, [label = zoneNameText](double letters) {
                   label->ShowLetters(static_cast<int>(letters));
                 }).Play(this);
  }
  DisappearRibbon();
  if (waterGround) {
    const bool toNew = waterGround->Number("_ColorFade") < 0.5f;
    waterGround->SetColor(toNew ? "_NewColor" : "_OldColor", currentZoneColor);
    colorTween_ = waterGround->NumberTo("_ColorFade", toNew ? 1.0f : 0.0f, 0.2f).Play(this);
  }
  AppearRibbon();  // restarts immediately
}

void SagaMapZoningManager::DisappearRibbon() { ScaleRibbon(0.001f); }
void SagaMapZoningManager::AppearRibbon() {
  if (zoneRibbonImage) zoneRibbonImage->SetColor(currentZoneColor);
  ScaleRibbon(1);
}
void SagaMapZoningManager::ScaleRibbon(float size) {
  if (!zoneRibbon) return;
  FinishTweens(*zoneRibbon);
  zoneRibbon->ScaleTo(size, 0.2f).Play(this);
}

}  // namespace game
