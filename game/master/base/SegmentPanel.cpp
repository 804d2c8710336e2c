#include "game/master/base/SegmentPanel.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {

void SegmentPanel::SetData(const std::string& text, const std::string& thumbnail, bool enableButton, int level,
                           bool checkMark, bool repair) {
  _buttonText->SetText(text);
  _greyText->SetText(text);
  _thumbnail->SetSprite("sprites/thumbs/" + thumbnail);
  isEnabled = enableButton;
  ShowButton();
  isComplete = checkMark;
  isDamaged = repair;
  _ground->Repaint();
  _checkMark->SetActive(checkMark);
  _repairIcon->SetActive(repair);
  for (std::size_t i = 0; i < _stars.size(); ++i) {
    const bool isWon = static_cast<int>(i) < level;
    _stars[i]->SetSprite(isWon ? "icons/star" : "glyphs/star");
    _stars[i]->SetTints(!isWon);
    _stars[i]->SetColor(isWon ? Color::White : Color::Hex("C3B7EC"));
  }
}

void SegmentPanel::SetEffectMode(bool isGrey) {
  isGreyed = isGrey;
  ShowButton();
}

void SegmentPanel::ShowButton() {
  _upgradeButton->Object().SetActive(isEnabled && !isGreyed);
  _greyButton->Object().SetActive(isEnabled && isGreyed);
}

}  // namespace game
