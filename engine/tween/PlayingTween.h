#pragma once
#include "engine/tween/TweenData.h"

namespace engine {

// A playing tween, or a step of a playing sequence: its progress and its start value.
class PlayingStep {
 public:
  using Question = std::function<bool(const base::Referable* object)>;
  PlayingStep(std::shared_ptr<const TweenData> data, TweenTime start);

  TweenTime Start() const { return start_; }  // its start in the surrounding sequence; all other times count from there
  // The next time at which this step, another run of it, or a step inside it starts; `endless` if there is none.
  TweenTime NextStart() const;
  bool IsGone() const;                          // its target or linked object was destroyed, or its motion has thrown
  bool Changes(const Question& isMeant) const;  // true if the target, or that of a step inside it, is meant

  void Prepare(PlayingTween& whole);                            // shows the first value of tweens with `Backwards`
  void GoTo(TweenTime time, PlayingTween& whole, bool silent);  // `silent`: does not run calls

 private:
  void ShowMotion(float progress, PlayingTween& whole);
  void RunSteps(TweenTime time, PlayingTween& whole, bool silent);
  void GoInRun(TweenTime time, PlayingTween& whole, bool silent);
  void RewindSteps(PlayingTween& whole);
  void Rewind(PlayingTween& whole);

  std::shared_ptr<const TweenData> data_;
  TweenTime start_;
  TweenTime time_ = -1;  // -1: not started

  std::unique_ptr<Motion> motion_;
  bool begun_ = false;
  bool failed_ = false;
  unsigned seed_ = 0;

  std::vector<PlayingStep, detail::PoolAllocator<PlayingStep>> steps_;
  int run_ = 0;
  TweenTime inRun_ = -1;
};

// A tween or sequence started by Tween::Play.
class PlayingTween final : public base::Referable, public base::detail::Pooled {
 public:
  using Question = PlayingStep::Question;
  PlayingTween(const Tween& tween, base::Ref<base::Referable> owner);
  Playback Handle();

  void RunFrame();
  void Finish();
  void End();
  void SetSpeed(float factor);
  bool Concerns(const Question& isMeant) const;  // true if the owner or a target is meant

  bool IsOver() const { return over_ || !owner_; }
  bool IsRunning() const { return running_; }  // one of its calls is running: it cannot be freed now
  std::string LogName() const override { return owner_ ? owner_->LogName() : "tween"; }

 private:
  bool ConditionHolds();
  void GoToGoal();
  void RunLastCalls();

  std::shared_ptr<const TweenData> data_;
  base::Ref<base::Referable> owner_;
  PlayingStep all_;
  double clock_;  // time of its last update
  double seconds_ = 0;
  float speed_ = 1;
  TweenTime goal_ = 0;
  bool running_ = false;
  bool over_ = false;
};

}  // namespace engine
