// The part of LevelDataGenerator that tells authors why a generated level lacks a feature.
#include <algorithm>
#include <set>

#include "base/Text.h"
#include "game/levels/making/LevelDataGenerator.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"

namespace game {

namespace {
// If several rules have the same kind, the first one counts. The pointer leads into the settings.
const FeatureRule* FirstRule(const LevelDataGeneratorSettings& settings, FeatureKind kind) {
  const auto found = std::ranges::find(settings.features, kind, &FeatureRule::kind);
  return found == settings.features.end() ? nullptr : &*found;
}

bool CanRestyle(const FeatureRule& rule, const RingData& ring) {
  return std::ranges::any_of(ring.segments, [&](const SegmentData& segment) { return rule.Restylable(segment); });
}

// Call this only for a rule with a piece style, because the optional is read without a test.
std::string NothingToRestyle(const FeatureRule& rule) {
  return rule.PieceStyle()->type == SegmentType::Fail ? "No red pieces to restyle" : "No pieces to restyle";
}

// Reads the curve at 101 points, from 0 to 1 in steps of 0.01, and stops at the first value above
// zero.
bool HasChance(const FeatureRule& rule) {
  for (int i = 0; i <= 100; ++i) {
    if (rule.chance.At(static_cast<float>(i) / 100) > 0) return true;
  }
  return false;
}

// Works in double so that the text stays short: 0.3f is about 0.30000001 as a double, and comes
// out as 0.3.
double InHundredths(float number) { return std::round(static_cast<double>(number) * 100) / 100; }
}  // namespace

std::string LevelDataGenerator::FeatureSummary(const LevelData& level, const LevelRequest& request) const {
  std::string summary;
  std::set<FeatureKind> told;
  for (const FeatureKind kind : request.include) {
    // A kind that is requested twice is reported once.
    if (!told.insert(kind).second) continue;
    const FeatureRule* const rule = FirstRule(settings_, kind);
    const auto has = [rule](const RingData& ring) { return rule && rule->Has(ring); };
    const int count = static_cast<int>(std::ranges::count_if(level.rings, has));
    // This must run first: it gives a reason when there is no rule, and an empty reason is what
    // allows the next two lines to read `rule`.
    std::string reason = WhyNoFeature(kind, request);
    if (reason.empty() && count == 0) reason = WhyNonePlaced(*rule, level, request);
    if (reason.empty() && count >= rule->Cap(static_cast<int>(level.rings.size()))) reason = "cap";
    summary += (summary.empty() ? "" : ", ") + Format("{} {}", NameOf(kind), count);
    if (!reason.empty()) summary += " (" + reason + ")";
  }
  return summary;
}

// Tests go from the settings to the plan and then to sample rings, so the costly steps run only if
// the simple ones find nothing.
std::string LevelDataGenerator::WhyNoFeature(FeatureKind kind, const LevelRequest& request) const {
  const FeatureRule* const rule = FirstRule(settings_, kind);
  if (!rule) return "No rule in the generator settings";
  const auto style = rule->PieceStyle();
  if (style && style->type == SegmentType::Fail && !request.spikes) return "Needs Spike: no red pieces to restyle";
  if (!style && rule->UsableVariants(false, true).empty()) return "No enabled variant";
  // The call above ignored red. If only this one comes back empty, red is what rules the variants
  // out.
  if (!style && rule->UsableVariants(false, request.spikes).empty()) return "Every enabled variant has red; tick Spike";
  if (rule->Cap(request.ringCount) == 0) return "maxPerLevel is 0";
  if (!HasChance(*rule)) return "Chance is 0 at every difficulty";

  const std::vector<RingTarget> targets = PlanLevel(request);
  // Starts below zero so that a usable ring of difficulty 0 still counts as found.
  float highest = -1;
  for (int i = 0; i < static_cast<int>(targets.size()); ++i) {
    if (CanPlace(targets, i)) highest = std::max(highest, targets[static_cast<std::size_t>(i)].difficulty);
  }
  if (highest < 0) return "Level too short: no ring can take it";
  if (highest < rule->fromDifficulty) {
    return Format("Starts at difficulty {}; this level's rings reach {}", InHundredths(rule->fromDifficulty),
                  InHundredths(highest));
  }
  const auto canRestyle = [rule](const RingData& ring) { return CanRestyle(*rule, ring); };
  // Ready-made rings do not depend on the pieces of a ring, so no samples are made for them.
  if (!style || std::ranges::any_of(SampleRings(request, targets), canRestyle)) return "";
  return NothingToRestyle(*rule) + " at this level's difficulty";
}

// Expects that WhyNoFeature found no reason and that no ring has the feature. It goes through the
// rings again and notes what stopped each one.
std::string LevelDataGenerator::WhyNonePlaced(const FeatureRule& rule, const LevelData& level,
                                              const LevelRequest& request) const {
  const std::vector<RingTarget> targets = PlanAsBuilt(level, request);
  bool canRestyle = false, isTooNear = false;
  for (int i = 0; i < static_cast<int>(level.rings.size()); ++i) {
    const float difficulty = targets[static_cast<std::size_t>(i)].difficulty;
    if (!CanPlace(targets, i) || difficulty < rule.fromDifficulty) continue;
    const RingData& ring = level.rings[static_cast<std::size_t>(i)];
    if (!ring.prefab && rule.PieceStyle()) canRestyle |= CanRestyle(rule, ring);
    // The generator depends only on seed, kind and ring, so the draw can be repeated here. With a
    // chance of 0.3, a draw of 0.2 wins and 0.5 loses.
    const bool wins = KindRandom(request.seed, rule.kind, i).Real() < static_cast<double>(rule.chance.At(difficulty));
    // With no ring of this feature in the level, the cap cannot be the obstacle, so a refusal by
    // Allows comes from the distance to other rings.
    isTooNear |= wins && (ring.prefab || !rule.Allows(level, i, difficulty));
  }
  if (rule.PieceStyle() && !canRestyle) return NothingToRestyle(rule);
  return isTooNear ? "spacing" : "chance";
}

const std::vector<RingData>& LevelDataGenerator::SampleRings(const LevelRequest& request,
                                                             const std::vector<RingTarget>& targets) const {
  std::set<int> twentieths;
  for (int i = 0; i < static_cast<int>(targets.size()); ++i) {
    // Groups close difficulties to save work: 0.52 gives 10.4, is rounded to 10, and is sampled as
    // 0.5.
    if (CanPlace(targets, i)) twentieths.insert(RoundToInt(targets[static_cast<std::size_t>(i)].difficulty * 20));
  }
  std::string key = Format("{}|{}|", request.seed, request.spikes);
  for (const int difficulty : twentieths) key += Format("{},", difficulty);
  // An existing entry makes `isNew` false, and the loops below then add nothing. Map entries do
  // not move, so the returned reference stays valid when other keys are added.
  const auto [entry, isNew] = samples_.try_emplace(key);
  Random random(request.seed);
  for (const int difficulty : twentieths) {
    for (int i = 0; isNew && i < SamplesPerDifficulty; ++i) {
      entry->second.push_back(GenerateRing(
          {.targetDifficulty = static_cast<float>(difficulty) / 20, .random = random, .spikes = request.spikes}));
    }
  }
  return entry->second;
}

}  // namespace game
