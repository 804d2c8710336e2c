#pragma once
#include "engine/tween/TweenData.h"

namespace engine {

// A tween, or a step of a sequence, while it plays: how far it is, and the value it began with.
class PlayingStep {
 public:
  PlayingStep(std::shared_ptr<const TweenData> data, TweenTime start);

  // All times are its own: 0 is where it starts in the sequence around it.
  TweenTime Start() const { return start_; }
  TweenTime NextStart() const;  // of anything in it that has not started; endless when there is nothing
  bool IsGone() const;          // what it changes was destroyed
  bool Changes(const base::Referable& object) const;

  void Prepare(PlayingTween& whole);  // shows the first value of those that go backwards
  void GoTo(TweenTime time, PlayingTween& whole, bool silent);

 private:
  void ShowMotion(float progress, PlayingTween& whole);
  void RunSteps(TweenTime time, PlayingTween& whole, bool silent);
  void GoInRun(TweenTime time, PlayingTween& whole, bool silent);
  void RewindSteps(PlayingTween& whole);
  void Rewind(PlayingTween& whole);

  std::shared_ptr<const TweenData> data_;
  TweenTime start_;
  TweenTime time_ = -1;  // not started

  std::unique_ptr<Motion> motion_;
  bool begun_ = false;
  bool failed_ = false;
  unsigned seed_ = 0;

  std::vector<PlayingStep, detail::PoolAllocator<PlayingStep>> steps_;
  int run_ = 0;
  TweenTime inRun_ = -1;
};

// Something that Tween::Play has started.
class PlayingTween final : public base::Referable, public base::detail::Pooled {
 public:
  PlayingTween(const Tween& tween, base::Ref<base::Referable> owner);
  Playback Handle();

  void RunFrame();
  void Finish();
  void End();
  void SetSpeed(float factor);
  bool Concerns(const base::Referable& object) const;

  bool IsOver() const { return over_ || !owner_; }
  bool IsRunning() const { return running_; }  // inside one of its own calls: it cannot be released now
  std::string LogName() const override { return owner_ ? owner_->LogName() : "tween"; }

 private:
  bool ConditionHolds();
  void GoToGoal();
  void RunLastCalls();

  std::shared_ptr<const TweenData> data_;
  base::Ref<base::Referable> owner_;
  PlayingStep all_;
  double clock_;        // when it was moved last
  double seconds_ = 0;  // that it has played
  float speed_ = 1;
  TweenTime goal_ = 0;
  bool running_ = false;
  bool over_ = false;
};

}  // namespace engine
