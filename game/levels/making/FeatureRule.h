#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/Curve.h"
#include "base/Record.h"
#include "engine/scene/Template.h"
#include "game/levels/LevelData.h"

namespace game {

enum class FeatureKind {
  SlimNormal = 0,
  SlimSpike = 1,
  BossSpike = 2,
  Unbreakable = 3,
  Glass = 4,
  Cracked = 5,
  GroupBreak = 6,
  Moving = 7,
  Switch = 8,
  ButtonToggle = 9,
  InOut = 10,
  AutoFlip = 11,
  TurningWall = 12,
  SpinningRing = 13,
};
const base::EnumNames& NamesOf(FeatureKind);

// One ready-made ring of a feature.
struct FeatureVariant {
  Template prefab;
  bool enabled = true;
  std::string label;
  float spacing = 0;  // to the next ring; 0: the usual distance

  bool IsUsable() const { return enabled && prefab; }
  bool IsDestructible() const;
  bool HasRed() const;  // true if something on it is deadly

  // ---- for callers outside this game ----
  static void ClearPrefabCache();  // call after a change of templates
};

// When and how often generated levels get a special ring, or special pieces in a ring.
struct FeatureRule {
  FeatureKind kind = FeatureKind::SlimNormal;
  float fromDifficulty = 0;
  Curve chance = {};    // for each ring that can have the feature, by its difficulty
  int maxPerLevel = 0;  // in a level of 25 rings
  int minRingsApart = 0;
  float score = 0.5f;          // difficulty of a ready-made ring, 0 to 1
  std::vector<int> arcs = {};  // sizes of the pieces that can be special, in degrees; if empty, all
  float share = 0;             // share of these pieces that becomes special
  std::vector<FeatureVariant> variants = {};

  // A feature is either pieces of another style, or a ready-made ring.
  struct Style {
    SegmentType type;
    const char* text;
  };
  std::optional<Style> PieceStyle() const;

  bool Has(const RingData& ring) const;
  int Cap(int ringCount) const;
  bool Allows(const LevelData& level, int ring, float difficulty) const;  // checks the level's other rings
  bool CanStyle(bool mustBreak, bool spikes) const;
  bool Restylable(const SegmentData& segment) const;
  std::vector<const FeatureVariant*> UsableVariants(bool mustBreak, bool spikes) const;
};

}  // namespace game
