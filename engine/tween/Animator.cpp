#include "engine/tween/Animator.h"

#include "base/Log.h"
#include "engine/scene/GameObject.h"

namespace engine {

void AnimatorStates::Add(std::string name, Describe describe, std::string tag) {
  states_.push_back({std::move(name), std::move(describe), std::move(tag)});
}
void AnimatorStates::OnTrigger(std::string trigger, std::string state) {
  triggers_.push_back({std::move(trigger), std::move(state)});
}

void Animator::SetStates(AnimatorStates states) {
  states_ = std::move(states);
  current_.clear();
  trigger_.clear();
  waits_ = false;
  playback_.Stop();
  if (HasStates()) Play(states_.states_.front().name);
}

void Animator::Play(const std::string& state) {
  const auto& all = states_.states_;
  if (std::ranges::find(all, state, &AnimatorStates::State::name) == all.end()) {
    return base::LogWarning("{} has no state '{}'", LogName(), state);
  }
  current_ = state;
  anew_ = false;
  playback_.Stop();
  if (IsAwake()) {
    Begin();
  } else {
    waits_ = true;
  }
}

std::string Animator::CurrentTag() const {
  const auto state = std::ranges::find(states_.states_, current_, &AnimatorStates::State::name);
  return state == states_.states_.end() ? "" : state->tag;
}

void Animator::Begin() {
  waits_ = false;
  const auto state = std::ranges::find(states_.states_, current_, &AnimatorStates::State::name);
  const auto describe = state->describe;  // a copy: it may set other states
  playback_ = describe(*this).Play(this);
  playback_.SetSpeed(speed_);
}

void Animator::Trigger(const std::string& trigger) {
  const auto found = std::ranges::find(states_.triggers_, trigger, &AnimatorStates::Trigger::name);
  if (found == states_.triggers_.end()) {
    base::LogWarning("{} has no trigger '{}'", LogName(), trigger);
  } else if (IsAwake()) {
    Play(std::string(found->state));
  } else {
    trigger_ = trigger;
  }
}
void Animator::ResetTrigger(const std::string& trigger) {
  if (trigger_ == trigger) trigger_.clear();
}

void Animator::Rebind() {
  trigger_.clear();
  if (!HasStates()) return;
  Play(std::string(states_.states_.front().name));
  playback_.ShowNow();
}

void Animator::Switch(const std::string& state, bool on) {
  if (IsAwake() && on == (current_ == state)) return;
  on ? Play(state) : Rebind();
}

void Animator::SetSpeed(float factor) {
  speed_ = factor;
  if (IsAwake()) playback_.SetSpeed(factor);
}

void Animator::OnEnabled() {
  if (anew_ && HasStates()) {
    Play(std::string(states_.states_.front().name));
  } else if (waits_) {
    Begin();
  } else {
    playback_.SetSpeed(speed_);
  }
  if (!trigger_.empty()) Trigger(std::exchange(trigger_, ""));
}

void Animator::OnDisabled() {
  playback_.SetSpeed(0);
  anew_ = !Object().IsActiveInScene();
}

}  // namespace engine
