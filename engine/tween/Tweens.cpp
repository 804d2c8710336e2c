#include "engine/tween/Tweens.h"

#include "engine/tween/PlayingTween.h"

namespace engine {
namespace {
struct State {
  std::vector<std::unique_ptr<PlayingTween>> all;  // in starting order; null for ended tweens
  int depth = 0;                                   // number of running loops over `all`
  int begun = 0;
};
State& Now() {
  static State& state = *new State;
  return state;
}

// Freeing a tween runs destructors, which may play and stop other tweens. So it is removed from the list first.
void Sweep() {
  State& now = Now();
  ++now.depth;
  for (std::size_t i = 0; i < now.all.size(); ++i) {
    if (now.all[i] && now.all[i]->IsOver() && !now.all[i]->IsRunning()) const auto ended = std::move(now.all[i]);
  }
  if (--now.depth == 0) std::erase(now.all, nullptr);
}

template <class Action>
void ForEach(Action action) {
  State& now = Now();
  ++now.depth;
  const std::size_t count = now.all.size();  // tweens that start during the loop are skipped
  for (std::size_t i = 0; i < count; ++i) {
    if (now.all[i] && !now.all[i]->IsOver()) action(*now.all[i]);
  }
  --now.depth;
  Sweep();
}
}  // namespace

void Tweens::Run() {
  ForEach([](PlayingTween& tween) { tween.RunFrame(); });
}

int Tweens::Begun() { return Now().begun; }

Playback Tween::Play(base::Ref<base::Referable> owner) const {
  if (!owner) return {};
  auto playing = std::make_unique<PlayingTween>(*this, owner);
  const Playback handle = playing->Handle();
  if (!handle.IsPlaying()) return handle;
  Now().all.push_back(std::move(playing));
  ++Now().begun;
  return handle;
}

void Playback::Stop() {
  if (!playing_) return;
  playing_->End();
  Sweep();
}
void Playback::Finish() {
  if (!playing_) return;
  playing_->Finish();
  Sweep();
}
bool Playback::IsPlaying() const { return playing_ && !playing_->IsOver(); }
void Playback::SetSpeed(float factor) {
  if (playing_) playing_->SetSpeed(factor);
}
void Playback::ShowNow() {
  if (!playing_) return;
  playing_->RunFrame();
  Sweep();
}
base::Wait Playback::Ended() const {
  return base::Until([handle = *this] { return !handle.IsPlaying(); });
}

void StopTweens(base::Ref<base::Referable> ownerOrTarget) {
  if (!ownerOrTarget) return;
  ForEach([&](PlayingTween& tween) {
    if (tween.Concerns(*ownerOrTarget)) tween.End();
  });
}
void FinishTweens(base::Ref<base::Referable> ownerOrTarget) {
  ForEach([&](PlayingTween& tween) {
    if (ownerOrTarget && tween.Concerns(*ownerOrTarget)) tween.Finish();
  });
}

}  // namespace engine
