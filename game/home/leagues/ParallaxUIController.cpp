#include "game/home/leagues/ParallaxUIController.h"

#include <ranges>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Picture.h"
#include "game/home/leagues/ParallaxUI.h"

namespace game {
RECORD_FIELDS(ParallaxUIData, titleSprite, gemStoneSprite, trophySprite, frameColor, frameInsideColor, frameGlowColor,
              gemStoneGlowColor, bgGradientColor, bgTrailsColor, bgShadowColor, screenBgColor)
static constexpr float seconds = 0.25f;

void ParallaxUIController::OnStart() { Place().SetScale(1); }

void ParallaxUIController::SetUp(const ParallaxUIData& data) {
  if (parallaxUI) parallaxUI->SetMoving(false);
  for (const auto& undo : std::views::reverse(undo_)) undo();
  undo_.clear();
  const auto show = [this](const Ref<Picture>& place, const std::string& sprite) {
    if (!place || sprite.empty()) return;
    undo_.emplace_back([place, own = place->SpriteName(), isShown = place->Object().IsActive()] {
      if (!place) return;
      place->SetSprite(own);
      place->Object().SetActive(isShown);
    });
    place->SetSprite(sprite);
    place->Object().SetActive(true);
  };
  const auto colour = [this](const Ref<Picture>& place, const std::string& color) {
    if (!place || color.empty()) return;
    undo_.emplace_back([place, own = place->Color()] {
      if (place) place->SetColor(own);
    });
    place->SetTint(Color::Hex(color));
  };
  show(titleImage, data.titleSprite);
  show(trophyImage, data.trophySprite);
  show(gemStoneImage, data.gemStoneSprite);
  colour(frameImage, data.frameColor);
  colour(frameInsideImage, data.frameInsideColor);
  colour(frameGlowImage, data.frameGlowColor);
  colour(gemStoneGlow1Image, data.gemStoneGlowColor);
  colour(gemStoneGlow2Image, data.gemStoneGlowColor);
  colour(bgGradientImage, data.bgGradientColor);
  colour(bgTrailsImage, data.bgTrailsColor);
  colour(bgShadowImage, data.bgShadowColor);
  Show();
}

void ParallaxUIController::Show() {
  Object().SetActive(true);
  StopTweens(this);
  Sequence steps;
  steps.Then(Place().ScaleTo(1, seconds));
  steps.Call([this] { ScaleComplete(); });
  steps.Play(this);
}

void ParallaxUIController::ScaleComplete() {
  if (!parallaxUI) return;
  parallaxUI->SetEnabled(true);
  parallaxUI->SetMoving(true);
}

void ParallaxUIController::Hide() {
  if (parallaxUI) {
    parallaxUI->SetMoving(false);
    parallaxUI->SetEnabled(false);
  }
  StopTweens(this);
  Sequence steps;
  steps.Then(Place().ScaleTo(0, seconds));
  steps.Call([this] { Object().SetActive(false); });
  steps.Play(this);
}

}  // namespace game
