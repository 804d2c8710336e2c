#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/common/Game.h"

namespace game {
class ParallaxUI;

// The artwork of a league. Empty values leave the scene's look unchanged.
struct ParallaxUIData {
  std::string titleSprite, gemStoneSprite, trophySprite;
  std::string frameColor, frameInsideColor, frameGlowColor, gemStoneGlowColor;
  std::string bgGradientColor, bgTrailsColor, bgShadowColor, screenBgColor;
  static const base::Record& Fields();
};

// Shows a league's artwork, which tilts with the device.
class ParallaxUIController : public Component {
 public:
  // ---- set in the scene; each may be null ----
  Ref<Picture> titleImage, trophyImage, gemStoneImage, gemStoneGlow1Image, gemStoneGlow2Image;
  Ref<Picture> frameImage, frameInsideImage, frameGlowImage, bgGradientImage, bgTrailsImage, bgShadowImage;
  Ref<ParallaxUI> parallaxUI;

  void SetUp(const ParallaxUIData& data);  // sets and shows the artwork
  void Show();
  void Hide();
  void ScaleComplete();  // called at the end of Show: lets the artwork tilt with the device

 private:
  void OnStart() override;

  std::vector<std::function<void()>> undo_;  // restores the scene's look
};

}  // namespace game
