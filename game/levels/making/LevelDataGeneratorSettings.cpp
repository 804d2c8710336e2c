/*
 * Answers which piece lengths a kind may use and which feature rule owns a ready-made ring, from
 * authored lists that SnapArcs can first round in place.
 */
#include "game/levels/making/LevelDataGeneratorSettings.h"

#include <algorithm>

namespace game {

std::vector<int> LevelDataGeneratorSettings::AllowedArcs(PieceKind kind) const {
  const auto listed =
      std::find_if(pieceArcs.begin(), pieceArcs.end(), [&](const PieceArcs& entry) { return entry.kind == kind; });
  std::vector<int> arcs;
  if (listed != pieceArcs.end()) arcs = listed->arcs;
  // A kind that is missing or has an empty list gets every multiple of ArcStep up to its maximum:
  // 15 to 180 for gaps, 15 to 90 for other kinds.
  if (arcs.empty()) {
    for (int arc = ArcStep; arc <= MaxArc(kind); arc += ArcStep) arcs.push_back(arc);
  }
  std::sort(arcs.begin(), arcs.end());
  arcs.erase(std::unique(arcs.begin(), arcs.end()), arcs.end());
  return arcs;
}

void LevelDataGeneratorSettings::SnapArcs() {
  for (auto& [kind, arcs] : pieceArcs) {
    for (int& arc : arcs) {
      // Rounds to the nearest step, then clamps: 50 becomes 45, and 0 becomes 15. Two entries may
      // become equal; AllowedArcs removes such duplicates.
      arc = std::clamp(RoundToInt(static_cast<double>(arc) / ArcStep) * ArcStep, ArcStep, MaxArc(kind));
    }
  }
}

const FeatureRule* LevelDataGeneratorSettings::RuleFor(const Template& prefab) const {
  if (!prefab) return nullptr;
  // The first match wins. The result points into `features`, so changing that vector can leave it
  // dangling.
  const auto found = std::find_if(features.begin(), features.end(), [&](const FeatureRule& rule) {
    return !rule.PieceStyle() && std::any_of(rule.variants.begin(), rule.variants.end(),
                                             [&](const FeatureVariant& variant) { return variant.prefab == prefab; });
  });
  return found == features.end() ? nullptr : &*found;
}

}  // namespace game
