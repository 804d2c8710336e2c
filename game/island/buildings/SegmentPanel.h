#pragma once
#include <string>
#include <vector>

#include "game/common/Game.h"

namespace engine {
class Drawing;
}

namespace game {

// A building's card, with its level and the price of the next level.
class SegmentPanel : public Component {
 public:
  // ---- set in the scene; each may be null ----
  Ref<Button> upgradeButton, greyButton;  // the button, and its variant if the player cannot afford the price
  Ref<Label> buttonText, greyText;
  std::vector<Ref<Picture>> cashIcons;  // beside the price; hidden if the price is long, so that it stays readable
  Ref<GameObject> checkMark, repairIcon;
  Ref<Picture> thumbnail;
  std::vector<Ref<Picture>> stars;
  Ref<Drawing> ground;  // its colour depends on the state

  void SetData(const std::string& text, const std::string& thumbnail, bool enableButton, int level, bool checkMark,
               bool repair);
  void SetEffectMode(bool isGrey);  // a grey button can still be pressed
  bool IsComplete() const { return isComplete_; }
  bool IsDamaged() const { return isDamaged_; }

 private:
  void ShowButton();
  bool isEnabled_ = true, isGreyed_ = false;
  bool isComplete_ = false, isDamaged_ = false;
};

}  // namespace game
