#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"

namespace engine {
class Animator;

// The movements that an animator knows, each with a name. Several animators can have the same ones.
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
// The first state is the one to begin with; let it start with the pose that everything returns to. A state that should
// lead on to another one calls Play at its end.
class AnimatorStates {
 public:
  using Describe = std::function<Tween(Animator& animator)>;            // asked whenever the state begins
  void Add(std::string name, Describe describe, std::string tag = "");  // several may have the same tag
  void OnTrigger(std::string trigger, std::string state);               // from whatever state it is in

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

// Moves its object and what is below it through named states. Disabled it keeps its pose, and goes on from there; when
// its object was inactive it begins anew with the first state.
class Animator : public Component {
 public:
  void SetStates(AnimatorStates states);  // begins with the first one
  bool HasStates() const { return !states_.states_.empty(); }
  const AnimatorStates& States() const { return states_; }

  void Play(const std::string& state);  // from its start, also when it plays already; while asleep, on waking up
  // On: plays it, unless it does so already. Off: back to the first pose.
  void Switch(const std::string& state, bool on);
  const std::string& CurrentState() const { return current_; }
  std::string CurrentTag() const;
  bool IsInTransition() const { return waits_; }                      // the current state begins when it wakes up
  bool IsPlaying() const { return playback_.IsPlaying() || waits_; }  // false when the state has come to its end

  // Begins the state that the trigger leads to. While asleep it is remembered; ResetTrigger forgets it.
  void Trigger(const std::string& trigger);
  void ResetTrigger(const std::string& trigger);

  void Rebind();  // back to the first pose, at once while it is awake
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
  bool anew_ = false;   // begins with the first state when it wakes up
};

}  // namespace engine
