// The part of LevelAssist that tries edits and keeps the useful ones.
#include <algorithm>
#include <numeric>
#include <utility>

#include "game/levels/difficulty/LevelAssist.h"

namespace game {

LevelAssist::Scorer::Scorer(std::vector<RingData>& scored, const BallModel& model, const DifficultyEstimator& judge)
    : rings_(scored), ball_(model), estimator_(judge), checks_(scored.size()), scores_(scored.size()) {
  Update(0, static_cast<int>(rings_.size()) - 1);
}

// Rechecks rings from `from` down to at least `last`, then goes on until a ring leaves its exits
// and next arrivals as they were. The rings below such a ring get the same input as before, so
// their stored results still hold.
void LevelAssist::Scorer::Update(int from, int last) {
  LevelDataValidator validator(ball_);
  // Feeds in the stored result of the ring above, so the rings further up need no new check.
  if (from > 0) validator.Accept(checks_[static_cast<std::size_t>(from) - 1]);
  for (std::size_t i = static_cast<std::size_t>(from); i < rings_.size(); ++i) {
    const RingCheck before = std::exchange(checks_[i], validator.CheckRing(rings_[i]));
    const RingCheck& now = checks_[i];
    scores_[i] = estimator_.ScoreRing(now);
    validator.Accept(now);
    const bool isSameBelow = now.exits == before.exits && now.nextArrivals == before.nextArrivals;
    if (static_cast<int>(i) >= last && isSameBelow) return;
  }
}

float LevelAssist::Scorer::Score() const {
  return scores_.empty() ? 0
                         : std::accumulate(scores_.begin(), scores_.end(), 0.0f) / static_cast<float>(scores_.size());
}

bool LevelAssist::Scorer::Beatable() const {
  return std::all_of(checks_.begin(), checks_.end(), [](const RingCheck& check) { return check.reachable; });
}

void LevelAssist::Scorer::Restore(Saved saved) {
  checks_ = std::move(saved.checks);
  scores_ = std::move(saved.scores);
}

// Passing the target counts as reaching it, in the direction of `easier`.
bool LevelAssist::Search::Reached() const { return easier ? scorer.FailRate() <= target : scorer.FailRate() >= target; }

void LevelAssist::Search::Apply(int ring, const Edit& edit) {
  if (!edit) return;
  rings[static_cast<std::size_t>(ring)] = *edit;
  scorer.Update(ring, ring);
}

// Measures how much closer the edit brings the fail rate to the target. With target 0.30, going
// from 0.40 to 0.33 gains 0.07, while 0.40 to 0.15 overshoots and gives 0. The edit stays in place
// whatever the result, so the caller must save before and restore after.
float LevelAssist::Search::Gain(int ring, const RingData& edit, const Test& allowed) {
  const float before = std::abs(scorer.FailRate() - target);
  Apply(ring, edit);
  const float gain = before - std::abs(scorer.FailRate() - target);
  return gain > 0 && allowed(scorer) ? gain : 0;
}

bool LevelAssist::Search::TryReplace(int ring, const Edit& edit, const Test& allowed) {
  // The order matters: an empty edit or a reached target uses up no step.
  if (!edit || Reached() || ++steps_ > maxSteps) return false;
  RingData before = rings[static_cast<std::size_t>(ring)];
  // Saves the results of all rings, since one edit can change the checks of rings below it.
  Scorer::Saved saved = scorer.Save();
  if (Gain(ring, *edit, allowed) > 0) return true;
  rings[static_cast<std::size_t>(ring)] = std::move(before);
  scorer.Restore(std::move(saved));
  return false;
}

// Like TryReplace, but undoes the edit even if it helps. It does not look at maxSteps, so callers
// have to.
float LevelAssist::Search::Trial(int ring, const Edit& edit, const Test& allowed) {
  if (!edit) return 0;
  ++steps_;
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
    // Builds the edit only when the ring's turn comes, so that it starts from the edits kept so
    // far.
    kept += TryReplace(ring, edit(ring), allowed) ? 1 : 0;
  }
  return kept;
}

int LevelAssist::Search::Repeat(const std::function<int()>& pass) {
  int total = 0;
  for (int i = 0; i < MaxPasses && !Reached(); ++i) {
    const int kept = pass();
    if (kept == 0) break;
    total += kept;
  }
  return total;
}

}  // namespace game
