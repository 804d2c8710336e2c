// How LevelAssist tries edits.
#include <algorithm>
#include <numeric>
#include <utility>

#include "game/levels/LevelAssist.h"

namespace game {

LevelAssist::Scorer::Scorer(std::vector<RingData>& scored, const BallModel& model, const DifficultyEstimator& judge)
    : rings(scored), ball(model), estimator(judge), checks(scored.size()), scores(scored.size()) {
  // Going to the last ring keeps the early stop in Update from leaving a ring unchecked. Without
  // rings, the last index is -1 and nothing runs.
  Update(0, static_cast<int>(rings.size()) - 1);
}

// Resumes the validator from the stored check of the ring above `from`. Beyond `last` it goes on
// until a ring passes the same exits and next arrivals down as before, since the results below
// then still hold. After an edit of ring 5, ring 6 is rechecked only if those of ring 5 changed.
void LevelAssist::Scorer::Update(int from, int last) {
  LevelDataValidator validator(ball);
  if (from > 0) validator.Accept(checks[static_cast<std::size_t>(from) - 1]);
  for (std::size_t i = static_cast<std::size_t>(from); i < rings.size(); ++i) {
    const RingCheck before = std::exchange(checks[i], validator.CheckRing(rings[i]));
    const RingCheck& now = checks[i];
    scores[i] = estimator.ScoreRing(now);
    validator.Accept(now);
    const bool isSameBelow = now.exits == before.exits && now.nextArrivals == before.nextArrivals;
    if (static_cast<int>(i) >= last && isSameBelow) return;
  }
}

float LevelAssist::Scorer::Score() const {
  return scores.empty() ? 0 : std::accumulate(scores.begin(), scores.end(), 0.0f) / static_cast<float>(scores.size());
}

bool LevelAssist::Scorer::Beatable() const {
  return std::all_of(checks.begin(), checks.end(), [](const RingCheck& check) { return check.reachable; });
}

// Checks nothing again, so the rings must be put back to what they were when this was saved.
void LevelAssist::Scorer::Restore(Saved saved) {
  checks = std::move(saved.checks);
  scores = std::move(saved.scores);
}

bool LevelAssist::Search::Reached() const { return easier ? scorer.FailRate() <= target : scorer.FailRate() >= target; }

void LevelAssist::Search::Apply(int ring, const Edit& edit) {
  if (!edit) return;
  rings[static_cast<std::size_t>(ring)] = *edit;
  scorer.Update(ring, ring);
}

// Leaves the edit applied; callers undo it. With target 0.3, going from 0.5 to 0.35 gains 0.15,
// while overshooting to 0.05 gives 0.
float LevelAssist::Search::Gain(int ring, const RingData& edit, const Test& allowed) {
  const float before = std::abs(scorer.FailRate() - target);
  Apply(ring, edit);
  const float gain = before - std::abs(scorer.FailRate() - target);
  return gain > 0 && allowed(scorer) ? gain : 0;
}

// Keeps the edit only if it gains and is allowed. A missing edit or a reached target costs no
// step.
bool LevelAssist::Search::TryReplace(int ring, const Edit& edit, const Test& allowed) {
  if (!edit || Reached() || ++steps > maxSteps) return false;
  RingData before = rings[static_cast<std::size_t>(ring)];
  Scorer::Saved saved = scorer.Save();
  if (Gain(ring, *edit, allowed) > 0) return true;
  rings[static_cast<std::size_t>(ring)] = std::move(before);
  scorer.Restore(std::move(saved));
  return false;
}

// Measures an edit and always takes it back, so that candidates can be compared from the same
// state. It counts a step but does not stop at the limit.
float LevelAssist::Search::Trial(int ring, const Edit& edit, const Test& allowed) {
  if (!edit) return 0;
  ++steps;
  RingData before = rings[static_cast<std::size_t>(ring)];
  Scorer::Saved saved = scorer.Save();
  const float gain = Gain(ring, *edit, allowed);
  rings[static_cast<std::size_t>(ring)] = std::move(before);
  scorer.Restore(std::move(saved));
  return gain;
}

int LevelAssist::Search::Each(const std::vector<int>& order, const EditOf& edit, const Test& allowed) {
  int kept = 0;
  for (const int ring : order) {
    if (IsOver()) break;
    // The edit is made only at its ring's turn, so it can build on those kept before.
    kept += TryReplace(ring, edit(ring), allowed) ? 1 : 0;
  }
  return kept;
}

int LevelAssist::Search::Repeat(const std::function<int()>& pass) {
  constexpr int maxPasses = 4;
  int total = 0;
  for (int i = 0; i < maxPasses && !Reached(); ++i) {
    const int kept = pass();
    // A pass that kept nothing left the rings unchanged, so another is not worth its steps.
    if (kept == 0) break;
    total += kept;
  }
  return total;
}

}  // namespace game
