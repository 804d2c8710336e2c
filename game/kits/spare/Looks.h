#pragma once
#include <string>

#include "game/Game.h"

namespace engine {
class Animator;
class Canvas;
}  // namespace engine

// Questions to animators, and small changes of what is seen.
namespace game {

// An animator is in a transition while its new state waits for it to wake up.
bool IsPlayingAnimation(const Animator& animator, const std::string& state);
bool IsPlayingAnimationTag(const Animator& animator, const std::string& tag);
bool IsTransitioningToAnimation(const Animator& animator, const std::string& state);
bool IsTransitioningToAnimationTag(const Animator& animator, const std::string& tag);

// Where the camera, or else the main one, sees a point of the world: from the middle of the canvas, in its units.
Vec2 WorldToCanvas(const Canvas& canvas, Vec3 worldPosition, Ref<Camera> camera = nullptr);

void SetAlpha(Picture& graphic, float alpha);
void SetAlpha(Label& graphic, float alpha);

void ToggleEmissionRecursive(Particles& system, bool enabled);  // begins and ends nothing; see SetEmitting

}  // namespace game
