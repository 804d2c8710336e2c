#include "engine/ui/Group.h"

#include <utility>

#include "engine/tween/Motion.h"

namespace engine {

void Group::SetAlpha(float alpha) {
  if (std::exchange(alpha_, alpha) != alpha) Repaint();
}
void Group::SetInteractable(bool interactable) {
  if (std::exchange(interactable_, interactable) != interactable) Repaint();
}
void Group::SetStaysInteractable(bool stays) {
  if (std::exchange(staysInteractable_, stays) != stays) Repaint();
}
void Group::SetBlocksTouches(bool blocksTouches) {
  if (std::exchange(blocksTouches_, blocksTouches) != blocksTouches) Repaint();
}

Tween Group::FadeTo(float alpha, float seconds) {
  return TweenTo(*this, &Group::Alpha, &Group::SetAlpha, alpha, seconds);
}

}  // namespace engine
