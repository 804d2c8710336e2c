#pragma once
#include <string>

#include "game/common/Game.h"

namespace engine {
class Animator;
class Canvas;
}  // namespace engine

// Functions that ask an animator for its state, and small changes of visible objects.
namespace game {

// An inactive animator does not begin its new state. Until it becomes active, the functions for transitions return true
// for this state, and the functions for playing return false.
bool IsPlayingAnimation(const Animator& animator, const std::string& state);
bool IsPlayingAnimationTag(const Animator& animator, const std::string& tag);
bool IsTransitioningToAnimation(const Animator& animator, const std::string& state);
bool IsTransitioningToAnimationTag(const Animator& animator, const std::string& tag);

// Returns where the camera sees a point of the world, relative to the middle of the canvas, in canvas units. Uses the
// main camera if `camera` is null.
Vec2 WorldToCanvas(const Canvas& canvas, Vec3 worldPosition, Ref<Camera> camera = nullptr);

void SetAlpha(Picture& graphic, float alpha);
void SetAlpha(Label& graphic, float alpha);

// Calls Particles::SetEmitting: `false` pauses the emission, `true` continues it. After Particles::Stop, `true` has no
// effect.
void ToggleEmissionRecursive(Particles& system, bool enabled);

}  // namespace game
