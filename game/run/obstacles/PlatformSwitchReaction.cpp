#include "game/run/obstacles/PlatformSwitchReaction.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/run/obstacles/TurnBy.h"

namespace game {

void PlatformSwitchReaction::OnCreated() {
  for (const auto* parts : {&reactivePart, &reactivePartReversed}) {
    for (const Ref<Transform>& part : *parts) {
      if (part) authored_.push_back({part, part->Scale(), part->LocalRotation()});
    }
  }
}

void PlatformSwitchReaction::OnEnabled() {
  for (const Part& part : authored_) {
    if (!part.place) continue;
    part.place->SetScale(part.scale);
    part.place->SetLocalRotation(part.rotation);
  }
  direction = startDirection;
  if (!automatic) return;
  const bool grows = movementType == MovementType::Scale;  // if false, the distance is an angle
  const float way = grows ? distance * static_cast<float>(direction) : 0;
  for (const Ref<Transform>& part : reactivePartReversed) {
    if (part) part->SetScale(part->Scale() + Vec3{way, way, 0});
  }
  StartRoutine(MoveBackAndForth());
}

void PlatformSwitchReaction::OnDisabled() {
  StopRoutines();
  for (const auto* parts : {&reactivePart, &reactivePartReversed}) {
    for (const Ref<Transform>& part : *parts) FinishTweens(part);
  }
}

Routine PlatformSwitchReaction::MoveBackAndForth() {
  while (automatic) {
    Move(static_cast<int>(direction));
    co_await Seconds(delay * 1.5f);
    Move(FlipDirection(static_cast<int>(direction)));
    co_await Seconds(delay);
  }
}

int PlatformSwitchReaction::FlipDirection(int way) const {
  if (!flipDirection) return way;
  return way == static_cast<int>(Direction::Left) ? -1 : 1;
}

void PlatformSwitchReaction::ButtonChange(ButtonState state) {
  const int way = static_cast<int>(direction);
  Move(state == ButtonState::On ? way : FlipDirection(way));
}

void PlatformSwitchReaction::Move(int way) {
  for (const Ref<Transform>& part : reactivePart) {
    if (part) MovePart(*part, way);
  }
  for (const Ref<Transform>& part : reactivePartReversed) {
    if (part) MovePart(*part, FlipDirection(way));
  }
}

// Lets the part tremble, then moves it.
void PlatformSwitchReaction::MovePart(Transform& part, int way) {
  constexpr int swings = 10;
  const float change = distance * static_cast<float>(way), tremble = change / 20;
  const auto scaleBy = [&part](float size, float seconds) {
    return StretchTo(part, {size, size, 0}, seconds).Relative();
  };
  Sequence steps;
  if (movementType == MovementType::Scale) {
    steps.Then(scaleBy(tremble, duration / 2).Shake(swings, false));
    steps.Then(scaleBy(change, duration));
  } else {
    steps.Then(TurnBy(part, Vec3::Up, tremble, duration / 2).Shake(swings, false));
    steps.Then(TurnBy(part, Vec3::Up, change, duration));
  }
  steps.Play(part);
}

}  // namespace game
