#include "game/levels/LevelDataBuilder.h"

#include <algorithm>
#include <cmath>

#include "base/Log.h"
#include "base/Record.h"
#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/config/Config.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/TowerConfigs.h"
#include "game/levels/LevelData.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/levels/rings/PlatformGap.h"
#include "game/parts/meshes/PlatformMesh.h"

namespace game {

static void CreateSegment(const SegmentData& segment, const LevelDataSettings& settings, Transform& ring) {
  const Template piece = settings.GetSegmentPrefab(segment.type, segment.style);
  if (!piece) {
    LogError("[LevelDataBuilder] No segment prefab for type={} style='{}'.", NameOf(segment.type), segment.style);
    return;
  }
  GameObject& copy = piece.Copy(ring, {.rotation = Rotation::Yaw(segment.start), .scale = settings.segmentScale});
  // PlatformMesh builds its shape when it starts.
  if (const Ref<PlatformMesh> mesh = copy.Get<PlatformMesh>()) mesh->angle = segment.arc;
}

static std::vector<Ref<PlatformGap>> CreateGapMarkers(const RingData& ring, const Template& marker, Transform& parent) {
  std::vector<Ref<PlatformGap>> gaps;
  if (!marker) return gaps;
  for (const Arc& gap : ring.GetGaps()) {
    gaps.push_back(marker.Copy(parent, {.rotation = Rotation::Yaw(gap.Center() - 90)}).Get<PlatformGap>());
  }
  return gaps;
}

Ref<GameObject> LevelDataBuilder::CopyRing(const Template& ring, Transform& parent, const Pose& pose) {
  if (ring) {
    GameObject& object = ring.Copy(parent, pose);
    if (object.Get<GamePlatformView>()) return object;
    object.Destroy();
  }
  LogError("[LevelDataBuilder] The template '{}' is not a ring; the level is built without this ring.", ring.Name());
  return nullptr;
}

static Ref<GameObject> BuildRing(const RingData& ring, const LevelDataSettings& settings, const Pose& pose,
                                 Transform& parent) {
  const Ref<GameObject> object =
      LevelDataBuilder::CopyRing(ring.prefab ? ring.prefab : settings.ringTemplate, parent, pose);
  if (!object || ring.prefab) return object;

  GamePlatformView& view = *object->Get<GamePlatformView>();
  view.platformType = ring.legacyPlatformType;
  view.IsDestructible = !ring.indestructible;
  for (const SegmentData& segment : ring.segments) CreateSegment(segment, settings, object->Place());
  view.gaps = CreateGapMarkers(ring, settings.gapMarker, object->Place());
  return object;
}

LevelDataBuilder::Rings LevelDataBuilder::BuildRings(const LevelData& level, const LevelDataSettings& settings,
                                                     Transform& parent, float startY) {
  Rings result{.objects = {}, .endY = startY};
  const int count = RingCount(level.rings.size());
  std::string prefix;  // part of the ring ids; equal levels have equal prefixes
  for (int i = 0; i < count; ++i) {
    const RingData& ring = level.rings[static_cast<std::size_t>(i) % level.rings.size()];
    const Pose pose{.position = {0, result.endY, 0}, .rotation = Rotation::Yaw(ring.rotation)};
    const Ref<GameObject> object = BuildRing(ring, settings, pose, parent);
    result.endY -= Drop(ring);
    if (!object) continue;
    if (ring.sourceId.empty() && prefix.empty()) prefix = Fingerprint(ToJson(level)).substr(0, 8);

    GamePlatformView& view = *object->Get<GamePlatformView>();
    view.ringId = ring.sourceId.empty() ? Format("{}_{}", prefix, i) : ring.sourceId;
    view.ringIndex = i;
    result.objects.push_back(object);
  }
  return result;
}

float LevelDataBuilder::StartY() { return 15 - 15 * OffsetFactor(); }

float LevelDataBuilder::Drop(const RingData& ring) { return EvenDrop().value_or(ring.GetDrop(OffsetFactor())); }

bool LevelDataBuilder::HasTreasure() { return type_ == LevelType::MISSION || type_ == LevelType::ASRM; }

float LevelDataBuilder::OffsetFactor() { return HasTreasure() ? 1 : Config<PlatformSpawnConfig>().OffsetFactor; }

std::optional<float> LevelDataBuilder::EvenDrop() {
  const auto& levels = Config<KWZNewLevelsConfig>();
  if (!levels.IsNewPlatformOffset || HasTreasure()) return {};
  return static_cast<float>(levels.platformOffset);
}

int LevelDataBuilder::RingCount(std::size_t authored) {
  const float least = HasTreasure() ? 1.0f : 0.0f;  // the treasure hangs down to the last authored ring
  const float wanted = std::max(Config<LevelLength>().Factor, least) * static_cast<float>(authored);
  return std::isfinite(wanted) && wanted >= 1 ? RoundToInt(std::floor(wanted)) : 0;
}

}  // namespace game
