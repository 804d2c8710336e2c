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
  float spacing = 0;  // down to the next ring; 0: as usual

  bool IsUsable() const { return enabled && prefab; }
  bool IsDestructible() const;
  bool HasRed() const;             // something on it is deadly
  static void ClearPrefabCache();  // whoever changes templates asks anew
};

// When and how often generated levels have a special ring, or special pieces in a ring.
struct FeatureRule {
  FeatureKind kind = FeatureKind::SlimNormal;
  float fromDifficulty = 0;
  Curve chance = {};    // for each ring that can have it, by its difficulty
  int maxPerLevel = 0;  // of 25 rings
  int minRingsApart = 0;
  float score = 0.5f;          // how hard such a ring is, 0 to 1
  std::vector<int> arcs = {};  // which pieces can be special; empty: all
  float share = 0;             // of these pieces
  std::vector<FeatureVariant> variants = {};

  // Features are of two sorts: pieces of another style, or a ring of its own.
  struct Style {
    SegmentType type;
    const char* text;
  };
  std::optional<Style> PieceStyle() const;

  bool Has(const RingData& ring) const;
  int Cap(int ringCount) const;
  bool Allows(const LevelData& level, int ring, float difficulty) const;  // by what the other rings have
  bool CanStyle(bool mustBreak, bool spikes) const;
  bool Restylable(const SegmentData& segment) const;
  std::vector<const FeatureVariant*> UsableVariants(bool mustBreak, bool spikes) const;
};

}  // namespace game
