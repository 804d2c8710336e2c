#include "engine/tween/Tweens.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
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

// The object itself, or that of a component. Null for anything else.
const GameObject* ObjectOf(const base::Referable* who) {
  if (const auto* object = dynamic_cast<const GameObject*>(who)) return object;
  const auto* component = dynamic_cast<const Component*>(who);
  return component ? &component->Object() : nullptr;
}

// Asks whether somebody is this object or one of its components.
PlayingTween::Question BelongsTo(const base::Referable& object) {
  const auto* whole = dynamic_cast<const GameObject*>(&object);
  return [&object, whole](const base::Referable* who) { return who == &object || (whole && ObjectOf(who) == whole); };
}
}  // namespace

void Tweens::Run() {
  ForEach([](PlayingTween& tween) { tween.RunFrame(); });
}

void Tweens::StopBelow(std::span<const base::Ref<GameObject>> tops) {
  const auto isBelow = [tops](const base::Referable* who) {
    const GameObject* const object = ObjectOf(who);
    base::Ref<Transform> place = object ? &object->Place() : nullptr;
    while (place && std::ranges::find(tops, base::Ref<GameObject>(place->Object())) == tops.end())
      place = place->Parent();
    return place != nullptr;
  };
  ForEach([&](PlayingTween& tween) {
    if (tween.Concerns(isBelow)) tween.End();
  });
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
  ForEach([isMeant = BelongsTo(*ownerOrTarget)](PlayingTween& tween) {
    if (tween.Concerns(isMeant)) tween.End();
  });
}
void FinishTweens(base::Ref<base::Referable> ownerOrTarget) {
  if (!ownerOrTarget) return;
  ForEach([&, isMeant = BelongsTo(*ownerOrTarget)](PlayingTween& tween) {
    if (ownerOrTarget && tween.Concerns(isMeant)) tween.Finish();
  });
}

}  // namespace engine
