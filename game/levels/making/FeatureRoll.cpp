// The part of LevelDataGenerator that decides which rings become special.
#include <algorithm>

#include "engine/scene/GameObject.h"
#include "game/levels/making/LevelDataGenerator.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"
#include "game/levels/rings/GamePlatformView.h"

namespace game {

// Gives each combination of seed, kind and ring its own repeatable sequence. The rolls of one rule
// or ring therefore do not shift those of another. The arithmetic is unsigned because it is meant
// to wrap around, and the last step leaves the top bit clear, so the seed is never negative.
Random LevelDataGenerator::KindRandom(int seed, FeatureKind kind, int ring) {
  std::uint32_t hash = static_cast<std::uint32_t>(seed) * 0x9E3779B1u + static_cast<std::uint32_t>(kind) * 0x85EBCA77u +
                       static_cast<std::uint32_t>(ring) * 0xC2B2AE3Du + 0x489E78B4u;
  hash = (hash ^ (hash >> 15)) * 0x2C1B3C6Du;
  hash = (hash ^ (hash >> 12)) * 0x297A2D39u;
  return Random(static_cast<std::int32_t>((hash & 0x7FFFFFFFu) ^ (hash >> 15)));
}

// Rules out the first and the last ring, fever rings, and the ring just before a fever ring. The
// ring just after one is allowed. The range test comes first, as it protects the access to the
// next ring.
bool LevelDataGenerator::CanPlace(const std::vector<RingTarget>& targets, int ring) {
  const int count = static_cast<int>(targets.size());
  return ring >= 1 && ring < count - 1 && !targets[static_cast<std::size_t>(ring)].fever &&
         !targets[static_cast<std::size_t>(ring) + 1].fever;
}

namespace {
// The ring has no pieces of its own, since the prefab supplies the shape. A variant without a
// spacing takes that of the ring it replaces.
RingData MakeTemplateRing(const FeatureVariant& variant, int rotation, float usualSpacing) {
  RingData ring;
  ring.prefab = variant.prefab;
  ring.rotation = static_cast<float>(rotation);
  ring.spacing = variant.spacing > 0 ? variant.spacing : usualSpacing;
  ring.sourceId = variant.prefab.Name();
  if (const Ref<GamePlatformView> view = variant.prefab.Prototype().Get<GamePlatformView>()) {
    ring.legacyPlatformType = view->platformType;
  }
  return ring;
}

void Restyle(RingData& ring, const FeatureRule& rule, Random& random) {
  std::vector<SegmentData*> candidates;
  for (SegmentData& segment : ring.segments) {
    if (rule.Restylable(segment)) candidates.push_back(&segment);
  }
  // Leaving here also skips the flag at the end, so a ring without suitable pieces does not become
  // indestructible.
  if (rule.share <= 0 || candidates.empty()) return;
  const int count = static_cast<int>(candidates.size());
  // Changes at least one piece: a share of 0.1 of 2 pieces rounds to 0 and is raised to 1. A share
  // of 0.5 of 4 pieces changes 2.
  for (int i = std::clamp(RoundToInt(rule.share * static_cast<float>(count)), 1, count); i > 0; --i) {
    const auto chosen = candidates.begin() + random.Below(static_cast<int>(candidates.size()));
    (*chosen)->style = rule.PieceStyle()->text;
    // Removes only the pointer, so that no piece is drawn twice.
    candidates.erase(chosen);
  }
  if (rule.kind == FeatureKind::Unbreakable) ring.indestructible = true;
}
}  // namespace

// The rules keep the order of the settings, whatever the order in the request.
std::vector<const FeatureRule*> LevelDataGenerator::IncludedRules(const LevelRequest& request) const {
  std::vector<const FeatureRule*> rules;
  for (const FeatureRule& rule : settings_.features) {
    const auto& kinds = request.include;
    if (std::find(kinds.begin(), kinds.end(), rule.kind) != kinds.end()) rules.push_back(&rule);
  }
  return rules;
}

// First lets the rules without a piece style compete to replace the whole ring. Only if none
// succeeds do the style rules change pieces of the ring.
RingData LevelDataGenerator::RollFeatures(const RingData& ring, const LevelData& level, int index,
                                          const std::vector<RingTarget>& targets, const LevelRequest& request,
                                          const std::vector<const FeatureRule*>& rules, int seed) const {
  // Also guarantees that a ring exists before this one, which the fever test below reads.
  if (!CanPlace(targets, index)) return ring;
  const float difficulty = targets[static_cast<std::size_t>(index)].difficulty;
  // The ball arrives in fever and must break this ring.
  const bool mustBreak = targets[static_cast<std::size_t>(index) - 1].fever;

  std::optional<RingData> chosen;
  double highest = -1;
  for (const FeatureRule* rule : rules) {
    if (rule->PieceStyle() || !rule->Allows(level, index, difficulty)) continue;
    const auto variants = rule->UsableVariants(mustBreak, request.spikes);
    Random random = KindRandom(seed, rule->kind, index);
    if (variants.empty() || random.Real() >= static_cast<double>(rule->chance.At(difficulty))) continue;
    const double priority = random.Real();
    const int variant = random.Below(static_cast<int>(variants.size())), rotation = random.Below(360);
    // Among the rules that pass their chance, the highest random priority wins, so the order of
    // the rules gives no advantage. Only an exact tie goes to the earlier rule.
    if (priority <= highest) continue;
    highest = priority;
    chosen = MakeTemplateRing(*variants[static_cast<std::size_t>(variant)], rotation, ring.spacing);
  }
  if (chosen) return *chosen;

  RingData styled = ring;
  for (const FeatureRule* rule : rules) {
    if (!rule->PieceStyle() || !rule->CanStyle(mustBreak, request.spikes)) continue;
    if (!rule->Allows(level, index, difficulty)) continue;
    Random random = KindRandom(seed, rule->kind, index);
    // Styles add up: each rule works on the ring as the earlier rules left it. Restyle continues
    // the random sequence of this rule.
    if (random.Real() < static_cast<double>(rule->chance.At(difficulty))) Restyle(styled, *rule, random);
  }
  return styled;
}

}  // namespace game
