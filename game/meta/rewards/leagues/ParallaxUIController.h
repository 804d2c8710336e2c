#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/Game.h"

namespace game {
class ParallaxUI;

// The artwork of a league. What is empty stays as its author placed it.
struct ParallaxUIData {
  std::string titleSprite, gemStoneSprite, trophySprite;
  std::string frameColor, frameInsideColor, frameGlowColor, gemStoneGlowColor;
  std::string bgGradientColor, bgTrailsColor, bgShadowColor, screenBgColor;
  static const base::Record& Fields();
};

// Shows a league's artwork, which tilts with the device.
class ParallaxUIController : public Component {
 public:
  // ---- placed by the author; any of them may be missing ----
  Ref<Picture> titleImage, trophyImage, gemStoneImage, gemStoneGlow1Image, gemStoneGlow2Image;
  Ref<Picture> frameImage, frameInsideImage, frameGlowImage, bgGradientImage, bgTrailsImage, bgShadowImage;
  Ref<ParallaxUI> parallaxUI;

  void SetUp(const ParallaxUIData& data);  // and shows it
  void Show();
  void Hide();
  void ScaleComplete();  // it is there: now it tilts

 private:
  void OnStart() override;

  std::vector<std::function<void()>> undo_;  // what the last league has changed
};

}  // namespace game
