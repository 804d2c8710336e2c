/*
 * Answers whether a feature suits a ring, a piece or a whole level, without changing any of them.
 * PieceStyle splits the rules in two: kinds with a style work on the pieces of a ring, and the
 * rest stand for ready-made rings listed in `variants`. Has and Allows test by that split. What a
 * variant holds is read from its template's prototype, and the answer about red is kept in one map
 * that all variants share until ClearPrefabCache empties it.
 */
#include "game/levels/making/FeatureRule.h"

#include <algorithm>
#include <map>

#include "engine/physics/Collider.h"
#include "engine/scene/GameObject.h"
#include "game/levels/rings/GamePlatformView.h"
#include "game/levels/rings/Tags.h"

namespace game {
ENUM_NAMES(FeatureKind, SlimNormal, SlimSpike, BossSpike, Unbreakable, Glass, Cracked, GroupBreak, Moving, Switch,
           ButtonToggle, InOut, AutoFlip, TurningWall, SpinningRing)

bool FeatureVariant::IsDestructible() const {
  const Ref<GamePlatformView> view = prefab.Prototype().Get<GamePlatformView>();
  // A template without a GamePlatformView counts as destructible.
  return !view || view->IsDestructible;
}

static std::map<std::string, bool>& RedPrefabs() {  // keys are template names
  static std::map<std::string, bool> known;
  return known;
}
void FeatureVariant::ClearPrefabCache() { RedPrefabs().clear(); }

bool FeatureVariant::HasRed() const {
  std::map<std::string, bool>& known = RedPrefabs();
  const auto found = known.find(prefab.Name());
  if (found != known.end()) return found->second;
  const auto colliders = prefab.Prototype().FindAllBelow<Collider>();
  // Stores false as well, so a template without red is not searched again.
  return known[prefab.Name()] = std::any_of(colliders.begin(), colliders.end(), [](const Ref<Collider>& collider) {
           return collider->Object().Tag() == tags::Fail;
         });
}

std::optional<FeatureRule::Style> FeatureRule::PieceStyle() const {
  switch (kind) {
    case FeatureKind::SlimNormal:
      return Style{SegmentType::Safe, "slim"};
    case FeatureKind::SlimSpike:
      return Style{SegmentType::Fail, "slim"};
    case FeatureKind::BossSpike:
      return Style{SegmentType::Fail, "boss"};
    case FeatureKind::Unbreakable:
      return Style{SegmentType::Safe, "unbreakable"};
    default:
      return {};
  }
}

bool FeatureRule::Has(const RingData& ring) const {
  if (const auto style = PieceStyle()) {
    return std::any_of(ring.segments.begin(), ring.segments.end(), [&](const SegmentData& segment) {
      return segment.type == style->type && segment.style == style->text;
    });
  }
  // Disabled variants count too, so switching a variant off does not hide rings already made from
  // it.
  return ring.prefab && std::any_of(variants.begin(), variants.end(),
                                    [&](const FeatureVariant& variant) { return variant.prefab == ring.prefab; });
}

int FeatureRule::Cap(int ringCount) const {
  if (maxPerLevel < 1) return 0;
  // With maxPerLevel 3, 50 rings allow 6. A level of 4 rings gives 0.48, which is raised to 1.
  return std::max(1, RoundToInt(static_cast<double>(ringCount) * maxPerLevel / 25));
}

bool FeatureRule::Allows(const LevelData& level, int ring, float difficulty) const {
  if (difficulty < fromDifficulty) return false;
  const bool isStyle = PieceStyle().has_value();
  const int count = static_cast<int>(level.rings.size());
  int others = 0;
  for (int i = 0; i < count; ++i) {
    if (i == ring) continue;
    const RingData& other = level.rings[static_cast<std::size_t>(i)];
    const bool has = Has(other);
    if (has) ++others;
    // With minRingsApart 3, rings 1 and 2 places away block, and a ring 3 places away does not. A
    // piece style is blocked only by the same style, a ready-made ring by any other ready-made
    // ring.
    if (std::abs(i - ring) < minRingsApart && (isStyle ? has : static_cast<bool>(other.prefab))) return false;
  }
  // The ring itself is not counted, so one that already has the feature does not use up its own
  // place.
  return others < Cap(count);
}

bool FeatureRule::CanStyle(bool mustBreak, bool spikes) const {
  if (mustBreak && kind == FeatureKind::Unbreakable) return false;
  const auto style = PieceStyle();
  return spikes || (style && style->type == SegmentType::Safe);
}

bool FeatureRule::Restylable(const SegmentData& segment) const {
  const auto style = PieceStyle();
  if (!style || segment.type != style->type || !segment.style.empty()) return false;
  return arcs.empty() || std::find(arcs.begin(), arcs.end(), RoundToInt(segment.arc)) != arcs.end();
}

std::vector<const FeatureVariant*> FeatureRule::UsableVariants(bool mustBreak, bool spikes) const {
  std::vector<const FeatureVariant*> usable;
  for (const FeatureVariant& variant : variants) {
    // IsUsable must come first: the other two tests read the template's prototype.
    if (!variant.IsUsable() || (mustBreak && !variant.IsDestructible()) || (!spikes && variant.HasRed())) continue;
    // Points into `variants`, so the result is valid only while that vector is unchanged.
    usable.push_back(&variant);
  }
  return usable;
}

}  // namespace game
