#pragma once
#include <string>
#include <vector>

#include "game/Game.h"

namespace engine {
class Drawing;
}

namespace game {

// The card of one building, with its level and the price of the next one.
class SegmentPanel : public Component {
 public:
  // ---- placed by the author; any may be missing ----
  Ref<Button> upgradeButton, greyButton;  // the same button; the second one when there is not the cash for it
  Ref<Label> buttonText, greyText;
  Ref<GameObject> checkMark, repairIcon;
  Ref<Picture> thumbnail;
  std::vector<Ref<Picture>> stars;
  Ref<Drawing> ground;  // its colour depends on the two below

  void SetData(const std::string& text, const std::string& thumbnail, bool enableButton, int level, bool checkMark,
               bool repair);
  void SetEffectMode(bool isGrey);  // it can still be pressed
  bool IsComplete() const { return isComplete_; }
  bool IsDamaged() const { return isDamaged_; }

 private:
  void ShowButton();
  bool isEnabled_ = true, isGreyed_ = false;
  bool isComplete_ = false, isDamaged_ = false;
};

}  // namespace game
