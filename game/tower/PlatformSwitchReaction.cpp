#include "game/tower/PlatformSwitchReaction.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Motion.h"
#include "game/tower/TurnBy.h"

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
  if (!automatic) return;
  const bool grows = movementType == MovementType::Scale;  // else the distance is an angle
  const float way = grows ? distance * static_cast<float>(startDirection) : 0;
  for (const Ref<Transform>& part : reactivePartReversed) {
    if (part) part->SetScale(part->Scale() + Vec3{way, way, 0});
  }
  StartRoutine(MoveBackAndForth());
}

void PlatformSwitchReaction::OnDisabled() {
  StopRoutines();
  for (const Part& part : authored_) FinishTweens(part.place);
}

Routine PlatformSwitchReaction::MoveBackAndForth() {
  const int direction = static_cast<int>(startDirection);
  while (automatic) {
    Move(direction);
    co_await Seconds(delay * 1.5f);
    Move(Flipped(direction));
    co_await Seconds(delay);
  }
}

int PlatformSwitchReaction::Flipped(int direction) const {
  if (!flipDirection) return direction;
  return direction == static_cast<int>(Direction::Left) ? -1 : 1;
}

void PlatformSwitchReaction::ButtonChange(ButtonState state) {
  const int direction = static_cast<int>(startDirection);
  Move(state == ButtonState::On ? direction : Flipped(direction));
}

void PlatformSwitchReaction::Move(int direction) {
  for (const Ref<Transform>& part : reactivePart) {
    if (part) MovePart(*part, direction);
  }
  for (const Ref<Transform>& part : reactivePartReversed) {
    if (part) MovePart(*part, Flipped(direction));
  }
}

// It trembles, and then it goes.
void PlatformSwitchReaction::MovePart(Transform& part, int direction) {
  constexpr int swings = 10;
  const float way = distance * static_cast<float>(direction), tremble = way / 20;
  const auto scaleBy = [&part](float size, float seconds) {
    return StretchTo(part, {size, size, 0}, seconds).Relative();
  };
  Sequence steps;
  if (movementType == MovementType::Scale) {
    steps.Then(scaleBy(tremble, duration / 2).Shake(swings, false));
    steps.Then(scaleBy(way, duration));
  } else {
    steps.Then(TurnBy(part, Vec3::Up, tremble, duration / 2).Shake(swings, false));
    steps.Then(TurnBy(part, Vec3::Up, way, duration));
  }
  steps.Play(part);
}

}  // namespace game
