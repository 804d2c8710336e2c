/*
 * Draws a model into a named picture and shows it in target, turning and bobbing. Show starts
 * this, OnFrame advances angle and height by real time, and Clear restores the position and hides
 * target. A set skinPrefab_ marks the preview as running.
 */
#include "game/run/ballskins/SeasonalSkinPreview.h"

#include <cmath>
#include <numbers>

#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Picture.h"

namespace game {
static constexpr double perSecond = 30;  // rendered pictures

void SeasonalSkinPreview::Show(const Template& model) {
  if (model == skinPrefab_) return;
  Clear();
  if (!model || !target) return;
  skinPrefab_ = model;
  time_ = 0;
  turned_ = spinStart;
  target->SetEnabled(true);
  Render();
}

void SeasonalSkinPreview::Clear() {
  if (!std::exchange(skinPrefab_, {}) || !target) return;
  Lift(0);
  target->SetEnabled(false);
}

void SeasonalSkinPreview::Render() {
  if (!skinPrefab_) return;
  Graphics::Portray(picture, skinPrefab_, reach, textureSize, turned_);
  target->SetSprite(picture);
}

// Moves relative to the position in the scene.
void SeasonalSkinPreview::Lift(float height) {
  // Adds just the difference to the last lift: going from 3 to 5 moves the target by 2.
  const float change = height - std::exchange(lifted_, height);
  if (change != 0) target->Area().SetPosition(target->Area().Position() + Vec2{0, change});
}

void SeasonalSkinPreview::OnFrame() {
  const float passed = Clock::RealFrameTime();
  if (flare) flare->Turn(flare->Forward(), flareSpeed * passed);
  if (!skinPrefab_ || !target) return;
  const double before = std::exchange(time_, time_ + passed);
  const double swing = bobPeriod > 0 ? std::sin(2 * std::numbers::pi * time_ / bobPeriod) : 0;
  // The picture's width covers 2 * reach units. With width 400, reach 2 and bobHeight 0.25, the
  // peak is 0.25 * 400 / 4 = 25.
  Lift(static_cast<float>(swing) * bobHeight * target->Area().Size().x / (2 * reach));
  turned_ = std::fmod(turned_ + spinSpeed * passed, 360.0f);
  // Draws when a new thirtieth of a second begins, while the position changes in each frame.
  if (std::floor(time_ * perSecond) != std::floor(before * perSecond)) Render();
}

}  // namespace game
