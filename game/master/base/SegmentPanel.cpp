#include "game/master/base/SegmentPanel.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"

namespace game {

void SegmentPanel::SetData(const std::string& text, const std::string& picture, bool enableButton, int level,
                           bool isComplete, bool repair) {
  buttonText->SetText(text);
  greyText->SetText(text);
  thumbnail->SetSprite("sprites/thumbs/" + picture);
  isEnabled_ = enableButton;
  ShowButton();
  isComplete_ = isComplete;
  isDamaged_ = repair;
  ground->Repaint();
  checkMark->SetActive(isComplete);
  repairIcon->SetActive(repair);
  for (std::size_t i = 0; i < stars.size(); ++i) {
    const bool isWon = static_cast<int>(i) < level;
    stars[i]->SetSprite(isWon ? "icons/star" : "glyphs/star");
    stars[i]->SetTint(isWon ? Color::White : Color::Hex("C3B7EC"));
  }
}

void SegmentPanel::SetEffectMode(bool isGrey) {
  isGreyed_ = isGrey;
  ShowButton();
}

void SegmentPanel::ShowButton() {
  upgradeButton->Object().SetActive(isEnabled_ && !isGreyed_);
  greyButton->Object().SetActive(isEnabled_ && isGreyed_);
}

}  // namespace game
