/*
 * Changes a copy of a level until its predicted fail rate reaches a target. Apply scores the copy,
 * works out the target from the decision, lets Ease or Harden search for edits, and reports what
 * was kept. The scorer and the search work directly on the rings of the result, so kept edits need
 * no copying back. Balance is the search that both directions share when edits of all levers
 * compete.
 */
#include "game/levels/difficulty/LevelAssist.h"

#include <algorithm>
#include <sstream>

#include "base/Letters.h"
#include "game/common/config/LevelConfigs.h"
#include "game/levels/LevelDataSettings.h"
#include "game/levels/difficulty/StruggleTracker.h"
#include "game/levels/making/LevelDataGeneratorSettings.h"

namespace game {

namespace {
using Tuning = VTL_DynamicDifficultyConfig;

// Ignores the sign, which only gives the direction. Sizes above 3 use the third value.
float BySize(int assist, float one, float two, float three) {
  const int size = std::abs(assist);
  return size == 0 ? 0 : size == 1 ? one : size == 2 ? two : three;
}

// The name of a lever in the configuration, its name in analytics, and its counter.
struct Lever {
  const char *name, *tag;
  int LevelAssist::Result::* count;
};
constexpr Lever known[] = {
    {"obstacles", "obstacles", &LevelAssist::Result::obstacles},
    {"edgespikes", "edge", &LevelAssist::Result::edgeSpikes},
    {"gap", "gap", &LevelAssist::Result::gaps},
    {"spikes", "spikes", &LevelAssist::Result::spikes},
    {"fever", "fever", &LevelAssist::Result::fever},
};
const Lever* Find(const std::string& name) {
  const auto* const found =
      std::find_if(std::begin(known), std::end(known), [&](auto& lever) { return lever.name == name; });
  return found == std::end(known) ? nullptr : found;
}
}  // namespace

bool LevelAssist::IsBalanced(const Tuning& config) {
  return base::IsSameInAnyCase(base::Trim(config.mode), "balanced");
}

// The share is negative for easier levels and positive or 0 for harder ones, so that Apply can add
// it to 1.
float LevelAssist::TargetShare(int assist, const Tuning& config) {
  if (assist > 0) {
    return -std::clamp(BySize(assist, config.easyTarget1, config.easyTarget2, config.easyTarget3), 0.0f, 1.0f);
  }
  return std::max(BySize(assist, config.hardTarget1, config.hardTarget2, config.hardTarget3), 0.0f);
}

float LevelAssist::HardPoints(int assist, const Tuning& config) {
  return std::max(BySize(assist, config.hardPoints1, config.hardPoints2, config.hardPoints3), 0.0f);
}

float LevelAssist::BonusPoints(int assist, const Tuning& config) {
  return std::max(BySize(assist, config.bonusHardPoints1, config.bonusHardPoints2, config.bonusHardPoints3), 0.0f);
}

// Reads a comma-separated list in any case, and drops unknown names and repeats. "Gap, foo, gap,
// Spikes" gives gap and spikes. The order is kept, since it decides which lever goes first.
std::vector<std::string> LevelAssist::Levers(const std::string& order) {
  std::vector<std::string> levers;
  std::istringstream names(base::ToLower(order));
  for (std::string part; std::getline(names, part, ',');) {
    const std::string name(base::Trim(part));
    if (Find(name) && std::find(levers.begin(), levers.end(), name) == levers.end()) levers.push_back(name);
  }
  return levers;
}

LevelAssist::Result LevelAssist::Apply(const LevelData& source, const AssistDecision& decision, const Tuning& config,
                                       const LevelDataSettings& settings, bool bonus) {
  const int assist = decision.assist;
  Result result;
  result.level = source;
  const BallModel ball = settings.Generator().CreateBallModel();
  const DifficultyEstimator estimator = settings.CreateEstimator();
  // Has to come after the copy of the level, because it scores these rings at once and follows
  // their edits later.
  Scorer scorer(result.level.rings, ball, estimator);
  Search search(result.level.rings, scorer);
  result.baseFail = scorer.FailRate();
  result.balanced = IsBalanced(config) && !bonus;

  float target = result.baseFail;
  if (bonus) {
    if (assist < 0) target += BonusPoints(assist, config);
  } else {
    target *= 1 + TargetShare(assist, config);
    // Takes the higher of the relative and the absolute target. For a base of 0.02, a share of 0.5
    // gives only 0.03, but 0.05 points give 0.07, so very easy levels change noticeably too.
    if (assist < 0) target = std::max(target, result.baseFail + HardPoints(assist, config));
  }
  result.target = search.target = std::clamp(target, 0.0f, 0.99f);
  search.easier = assist > 0;
  if (bonus && assist < 0) search.maxSteps = Search::BonusHardSteps;

  if (assist < 0) {
    Harden(search, source.rings, config, settings, result, bonus ? config.bonusHardOrder : config.hardOrder);
  } else if (assist > 0 && !bonus) {
    // A bonus level is never made easier: its target stays at the base rate and no edit is tried.
    Ease(search, result.level, decision.deathRing, config, settings, ball, estimator, result);
  }

  result.reachedFail = scorer.FailRate();
  result.steps = search.Steps();
  // The tags follow the order of the table, not the order in which the levers were used.
  for (const Lever& lever : known) {
    if (result.*lever.count > 0) result.levers.emplace_back(lever.tag);
  }
  return result;
}

// ---- trying the best edits of all kinds first ----

namespace {
// Limits how many tried edits of one lever wait in the queue, so that one lever does not use up
// all steps at the start.
constexpr std::size_t Pool = 8;
constexpr float OrderStep = 0.05f;  // reduces the value of an edit for each lever that the configuration names earlier

struct Queued {
  std::size_t lever;
  LevelAssist::Candidate candidate;
  float value;
};
bool IsWorthLess(const Queued& a, const Queued& b) { return a.value < b.value; }
}  // namespace

// Makes a stream that asks `list` for new candidates whenever the last ones are used up. It ends
// after `most` rounds, or when `gained` has not changed since the last round began. An empty list
// ends it in the same way. `gained` is held by reference, so the counter must outlive the stream.
LevelAssist::Candidates LevelAssist::Rounds(int most, const std::function<std::vector<Candidate>()>& list,
                                            const int& gained) {
  struct State {
    std::vector<Candidate> candidates;
    std::size_t next = 0;
    int rounds = 0, gainedBefore = 0;
  };
  return [=, &gained, state = State()]() mutable -> std::optional<Candidate> {
    while (state.next == state.candidates.size()) {
      const bool isOver = state.rounds == most || (state.rounds > 0 && gained == state.gainedBefore);
      if (isOver) return {};
      state = {list(), 0, state.rounds + 1, gained};
    }
    return state.candidates[state.next++];
  };
}

void LevelAssist::Balance(Search& search, const std::vector<std::string>& levers,
                          const std::function<Candidates(const std::string&)>& candidates, int deathRing,
                          float deathBonus, const Test& allowed, Result& result) {
  std::vector<Candidates> streams;
  for (const std::string& lever : levers) streams.push_back(candidates(lever));
  std::vector<Queued> queue;

  const auto valueOf = [&](std::size_t lever, int ring, float gain) {
    const bool isNearDeath = deathRing >= 0 && std::abs(ring - deathRing) <= 1;
    // For the third lever, a gain of 0.02 and a bonus of 1.5 beside the death ring, the value is
    // 0.9 * 1.5 * 0.02 = 0.027.
    return (1 - OrderStep * static_cast<float>(lever)) * (isNearDeath ? deathBonus : 1) * gain;
  };
  const auto refill = [&](std::size_t lever) {
    const auto isOfLever = [&](const Queued& entry) { return entry.lever == lever; };
    // Trial does not check the step limit, so it is checked here. Edits without a gain are dropped
    // and do not fill the pool.
    while (streams[lever] && search.Steps() < search.maxSteps &&
           static_cast<std::size_t>(std::count_if(queue.begin(), queue.end(), isOfLever)) < Pool) {
      const std::optional<Candidate> next = streams[lever]();
      if (!next) {
        streams[lever] = nullptr;
        return;
      }
      const float gain = search.Trial(next->ring, next->build(), allowed);
      if (gain > 0) queue.push_back({lever, *next, valueOf(lever, next->ring, gain)});
    }
  };

  for (std::size_t lever = 0; lever < levers.size(); ++lever) refill(lever);
  while (!search.IsOver() && !queue.empty()) {
    const auto best = std::max_element(queue.begin(), queue.end(), IsWorthLess);
    Queued entry = *best;
    queue.erase(best);
    // The edit is built and tried again, because edits applied since it was queued may have
    // changed its ring or its gain.
    const Edit edit = entry.candidate.build();
    const float gain = search.Trial(entry.candidate.ring, edit, allowed);
    if (gain > 0) {
      entry.value = valueOf(entry.lever, entry.candidate.ring, gain);
      // If the fresh value falls behind another entry, this one goes back and the better one gets
      // its turn. It still fills its place in the pool, so no refill is needed.
      if (!queue.empty() && IsWorthLess(entry, *std::max_element(queue.begin(), queue.end(), IsWorthLess))) {
        queue.push_back(entry);
        continue;
      }
      // Trial has undone the edit, so it is applied here for good, along with its scores.
      search.Apply(entry.candidate.ring, edit);
      const Lever* const lever = Find(levers[entry.lever]);
      // Not counted: a single ring is not a fever stretch.
      const bool isCounted = lever && lever->count != &Result::fever;
      if (isCounted) ++(result.*lever->count);
    }
    // Reached when the entry was applied or has lost its gain. Either way its lever has a free
    // place.
    refill(entry.lever);
  }
}

}  // namespace game
