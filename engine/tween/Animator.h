#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace engine {
class Animator;

// The named movements of an animator. Several animators can share them.
//
//   AnimatorStates chest;
//   chest.Add("Closed", [](Animator& chest) { return Lid(chest).TurnTo(Rotation(), 0); });
//   chest.Add("Opening", [](Animator& chest) {
//     return Sequence()
//         .Then(Lid(chest).TurnTo(Rotation::Euler(-100, 0, 0), 0.6f).Ease(Ease::OutBack))
//         .Call([&chest] { chest.Get<ChestView>()->ChestOpened(); });
//   });
//   chest.OnTrigger("Open", "Opening");
//   object.Add<Animator>().SetStates(chest);
//
// An animator begins with the first state, and returns to it with Rebind. Every other state begins in the pose that the
// state before has left, so let the first state set everything that the others change. To continue with another state,
// call Play at the end of a state.
class AnimatorStates {
 public:
  using Describe = std::function<Tween(Animator& animator)>;            // called whenever the state begins
  void Add(std::string name, Describe describe, std::string tag = "");  // several states may have the same tag
  void OnTrigger(std::string trigger, std::string state);               // works from any state

 private:
  friend class Animator;
  struct State {
    std::string name;
    Describe describe;
    std::string tag;
  };
  struct Trigger {
    std::string name, state;
  };
  std::vector<State> states_;
  std::vector<Trigger> triggers_;
};

// Moves its object and all below it through named states. Disabling it keeps the pose; enabling it continues from
// there. After its object was inactive, it starts again with the first state.
class Animator : public Component {
 public:
  void SetStates(AnimatorStates states);  // begins with the first state
  bool HasStates() const { return !states_.states_.empty(); }
  const AnimatorStates& States() const { return states_; }

  void Play(const std::string& state);  // restarts a playing state; while asleep, begins on waking up
  // true: plays the state. false: calls Rebind. While awake, does nothing if the state is on, or off, already.
  void Switch(const std::string& state, bool on);
  const std::string& CurrentState() const { return current_; }
  std::string CurrentTag() const;
  bool IsInTransition() const { return waits_; }  // the current state begins only when the animator wakes up
  bool IsPlaying() const { return playback_.IsPlaying() || waits_; }  // false after the state's end

  // Begins the state that belongs to the trigger. While asleep, begins it on waking up, unless ResetTrigger was called
  // before.
  void Trigger(const std::string& trigger);
  void ResetTrigger(const std::string& trigger);

  void Rebind();  // begins the first state again and shows its pose at once; if asleep, on waking up
  void SetSpeed(float factor);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Begin();

  AnimatorStates states_;
  std::string current_;
  std::string trigger_;  // remembered while asleep
  Playback playback_;
  float speed_ = 1;
  bool waits_ = false;  // the current state has not begun
  bool anew_ = false;   // restarts with the first state on waking up
};

}  // namespace engine
