#include "game/meta/rewards/collections/SeasonalSkinPreview.h"

#include <cmath>
#include <numbers>

#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Picture.h"

namespace game {
static constexpr double perSecond = 30;  // pictures of the ball

void SeasonalSkinPreview::OnCreated() {
  if (target) restPosition_ = target->Area().Position();
}

void SeasonalSkinPreview::Show(const Template& model) {
  if (model == skinPrefab_) return;
  Clear();
  if (!model || !target) return;
  skinPrefab_ = model;
  shownSince_ = Clock::RealTime();
  shownStep_ = 0;
  target->SetEnabled(true);
  Render();
}

void SeasonalSkinPreview::Clear() {
  if (!std::exchange(skinPrefab_, {}) || !target) return;
  if (bobHeight > 0) target->Area().SetPosition(restPosition_);
  target->SetEnabled(false);
}

void SeasonalSkinPreview::Render() {
  if (!skinPrefab_) return;
  const auto turn = static_cast<float>(std::fmod(shownStep_ / perSecond * spinSpeed, 360));
  Graphics::Portray(picture, skinPrefab_, reach, textureSize, turn);
  target->SetSprite(picture);
}

void SeasonalSkinPreview::OnFrame() {
  const double time = Clock::RealTime() - shownSince_;
  if (flare) {
    const auto angle = static_cast<float>(std::fmod(Clock::RealTime() * flareSpeed, 360));
    flare->SetLocalRotation(Rotation::Euler(0, 0, angle));
  }
  if (!skinPrefab_ || !target) return;
  if (bobHeight > 0) {
    const float width = target->Area().Size().x;
    const double swing = std::sin(2 * std::numbers::pi * time / bobPeriod);
    const float height = static_cast<float>(swing) * bobHeight * width / (2 * reach);
    target->Area().SetPosition(restPosition_ + Vec2{0, height});
  }
  const int step = static_cast<int>(time * perSecond);
  if (std::exchange(shownStep_, step) != step) Render();
}

}  // namespace game
