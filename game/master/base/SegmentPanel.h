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
  // ---- placed by the author ----
  Ref<Button> _upgradeButton, _greyButton;  // the same button, when there is the cash for it and when not
  Ref<Label> _buttonText, _greyText;
  Ref<GameObject> _checkMark, _repairIcon;
  Ref<Picture> _thumbnail;
  std::vector<Ref<Picture>> _stars;
  Ref<Drawing> _ground;  // its colour depends on the two below

  void SetData(const std::string& text, const std::string& thumbnail, bool enableButton, int level, bool checkMark,
               bool repair);
  void SetEffectMode(bool isGrey);  // it can still be pressed
  bool IsComplete() const { return isComplete; }
  bool IsDamaged() const { return isDamaged; }

 private:
  void ShowButton();
  bool isEnabled = true, isGreyed = false;
  bool isComplete = false, isDamaged = false;
};

}  // namespace game
