#include "engine/tween/PlayingTween.h"

#include "base/Log.h"
#include "engine/platform/Clock.h"

namespace engine {

PlayingStep::PlayingStep(std::shared_ptr<const TweenData> data, TweenTime start)
    : data_(std::move(data)), start_(start) {
  static unsigned lastSeed = 0;
  if (data_->motion) motion_ = data_->motion->Copy();
  if (data_->swings.randomness > 0) seed_ = ++lastSeed;
  steps_.reserve(data_->steps.size());
  for (const TweenData::Step& step : data_->steps) steps_.emplace_back(step.tween, step.start);
}

TweenTime PlayingStep::NextStart() const {
  if (data_->linked && !data_->link) return endless;
  if (time_ < data_->delay) return data_->delay;
  if (steps_.empty()) return endless;
  const TweenTime runStart = data_->delay + run_ * data_->RunLength();
  const bool isLastRun = data_->runs != Tween::Forever && run_ + 1 >= data_->runs;
  TweenTime next = isLastRun ? endless : runStart + data_->RunLength();
  if (data_->IsBack(run_)) return next;
  for (const PlayingStep& step : steps_) next = std::min(next, runStart + step.start_ + step.NextStart());
  return next;
}

bool PlayingStep::IsGone() const {
  if (data_->linked && !data_->link) return true;
  if (motion_) return failed_ || motion_->IsGone();
  return !steps_.empty() && std::ranges::all_of(steps_, &PlayingStep::IsGone);
}

bool PlayingStep::Changes(const Question& isMeant) const {
  if (motion_) return isMeant(motion_->Target());
  return std::ranges::any_of(steps_, [&](const PlayingStep& step) { return step.Changes(isMeant); });
}

void PlayingStep::Prepare(PlayingTween& whole) {
  if (motion_ && data_->backwards) ShowMotion(1, whole);
  for (PlayingStep& step : steps_) step.Prepare(whole);
}

void PlayingStep::GoTo(TweenTime time, PlayingTween& whole, bool silent) {
  time = std::clamp<TweenTime>(time, -1, data_->End());
  if (time == time_ || whole.IsOver() || (data_->linked && !data_->link)) return;
  const bool hadStarted = time_ >= data_->delay, hasStarted = time >= data_->delay;
  time_ = time;
  if (motion_) {  // does not touch the value during its delay, also in later runs
    if (hadStarted || hasStarted) ShowMotion(data_->Progress(time - data_->delay, seed_), whole);
  } else if (!data_->call) {
    RunSteps(time - data_->delay, whole, silent);
  } else if (hasStarted && !hadStarted && !silent) {
    try {
      data_->call();
    } catch (...) {
      base::LogException(whole.LogName());
    }
  }
}

void PlayingStep::ShowMotion(float progress, PlayingTween& whole) {
  if (IsGone()) return;
  try {
    if (!begun_) motion_->Begin(data_->relative);
    begun_ = true;
    motion_->Show(progress);
  } catch (...) {
    failed_ = true;
    base::LogException(whole.LogName());
  }
}

void PlayingStep::RunSteps(TweenTime time, PlayingTween& whole, bool silent) {
  if (time < 0) return GoInRun(-1, whole, true);
  const TweenTime length = data_->RunLength();
  TweenTime run = length > 0 ? time / length : 0;
  if (data_->runs != Tween::Forever) run = std::min<TweenTime>(run, data_->runs - 1);
  while (run_ < run) {
    GoInRun(data_->IsBack(run_) ? -1 : length, whole, silent);
    if (!data_->backAndForth) RewindSteps(whole);
    ++run_;
  }
  run_ = static_cast<int>(run);
  const TweenTime inRun = time - run * length;
  GoInRun(data_->IsBack(run_) ? length - inRun : inRun, whole, silent);
}

void PlayingStep::GoInRun(TweenTime time, PlayingTween& whole, bool silent) {
  const bool forth = time > inRun_;
  inRun_ = time;
  if (forth) {
    for (PlayingStep& step : steps_) step.GoTo(time - step.start_, whole, silent);
  } else {
    for (std::size_t i = steps_.size(); i-- > 0;) steps_[i].GoTo(time - steps_[i].start_, whole, true);
  }
}

// Returns to the start values for the next run. Relative tweens continue from the present value.
void PlayingStep::RewindSteps(PlayingTween& whole) {
  for (std::size_t i = steps_.size(); i-- > 0;) steps_[i].Rewind(whole);
  inRun_ = -1;
}

void PlayingStep::Rewind(PlayingTween& whole) {
  RewindSteps(whole);
  if (data_->relative) {
    begun_ = false;
  } else if (begun_ && !whole.IsOver()) {
    ShowMotion(data_->Progress(-1, seed_), whole);
  }
  time_ = -1;
  run_ = 0;
}

constexpr double longestStep = 1.0 / 3;  // seconds; endless tweens do not catch up on hours in the background

static double TimeNow(const TweenData& data) { return data.realTime ? Clock::RealTime() : Clock::GameTime(); }

PlayingTween::PlayingTween(const Tween& tween, base::Ref<base::Referable> owner)
    : data_(tween.data_), owner_(owner), all_(data_, 0), clock_(TimeNow(*data_)) {
  all_.Prepare(*this);
  if (data_->motion && data_->End() == 0) Finish();
}

Playback PlayingTween::Handle() {
  Playback playback;
  if (!over_) playback.playing_ = this;
  return playback;
}

void PlayingTween::RunFrame() {
  if (running_) return;
  const double now = TimeNow(*data_);
  double passed = now - std::exchange(clock_, now);
  if (data_->End() == endless) passed = std::min(passed, longestStep);
  seconds_ += passed * speed_;
  goal_ = ToTweenTime(seconds_);
  if (ConditionHolds()) GoToGoal();
}

bool PlayingTween::ConditionHolds() {
  if (!data_->condition) return true;
  bool holds = false;
  running_ = true;
  try {
    holds = data_->condition();
  } catch (...) {
    base::LogException(LogName());
    End();
  }
  running_ = false;
  return holds && !IsOver();
}

void PlayingTween::Finish() {
  if (IsOver()) return;
  if (data_->End() == endless) return End();
  goal_ = data_->End();
  if (!running_) GoToGoal();
}

// Advances from the start of one step to the start of the next, so that everything happens in order, even after a long
// frame. Callbacks may change the goal during the loop.
void PlayingTween::GoToGoal() {
  const bool canComplete = !data_->lastCalls.empty() && !all_.IsGone();
  running_ = true;
  TweenTime next = 0;
  do {
    next = std::min(goal_, all_.NextStart());
    all_.GoTo(next, *this, false);
  } while (next < goal_ && !IsOver());
  if (canComplete && next >= data_->End() && !over_) RunLastCalls();
  running_ = false;
  if (goal_ >= data_->End() || all_.IsGone()) End();
}

void PlayingTween::RunLastCalls() {
  for (const std::function<void()>& call : data_->lastCalls) {
    try {
      call();
    } catch (...) {
      base::LogException(LogName());
    }
  }
}

void PlayingTween::End() {
  over_ = true;
  Expire();
}

void PlayingTween::SetSpeed(float factor) { speed_ = std::max(factor, 0.0f); }

bool PlayingTween::Concerns(const Question& isMeant) const { return isMeant(owner_.Get()) || all_.Changes(isMeant); }

}  // namespace engine
