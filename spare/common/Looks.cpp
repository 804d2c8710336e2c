/*
 * Reads the state of animators, maps world points to a canvas, and changes the alpha or emission
 * of visible objects, without keeping any state. For one state, at most one of the playing and
 * transition answers is true, since they differ only in IsInTransition.
 */
#include "spare/common/Looks.h"

#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/Particles.h"
#include "engine/tween/Animator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {

bool IsPlayingAnimation(const Animator& animator, const std::string& state) {
  return animator.CurrentState() == state && !animator.IsInTransition();
}
bool IsPlayingAnimationTag(const Animator& animator, const std::string& tag) {
  return animator.CurrentTag() == tag && !animator.IsInTransition();
}
bool IsTransitioningToAnimation(const Animator& animator, const std::string& state) {
  return animator.CurrentState() == state && animator.IsInTransition();
}
bool IsTransitioningToAnimationTag(const Animator& animator, const std::string& tag) {
  return animator.CurrentTag() == tag && animator.IsInTransition();
}

Vec2 WorldToCanvas(const Canvas& canvas, Vec3 worldPosition, Ref<Camera> camera) {
  const Vec3 pixel = (camera ? camera : Camera::Main())->ToScreen(worldPosition);
  const Vec2 screen = Window::Size(), size = canvas.Area().Size();
  // The quotient runs from 0 to 1 across the window, and 0.5 moves zero to the middle. With a
  // window 1000 wide and a canvas 800 wide, pixel 750 gives (0.75 - 0.5) * 800 = 200.
  return {(pixel.x / screen.x - 0.5f) * size.x, (pixel.y / screen.y - 0.5f) * size.y};
}

void SetAlpha(Picture& graphic, float alpha) { graphic.SetColor(graphic.Color().WithAlpha(alpha)); }
void SetAlpha(Label& graphic, float alpha) { graphic.SetColor(graphic.Color().WithAlpha(alpha)); }

void ToggleEmissionRecursive(Particles& system, bool enabled) { system.SetEmitting(enabled); }

}  // namespace game
