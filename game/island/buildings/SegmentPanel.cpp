#include "game/island/buildings/SegmentPanel.h"

#include "engine/ui/Rect.h"
#include "game/parts/widgets/Parts.h"

namespace game {

void SegmentPanel::SetData(const std::string& text, const std::string& picture, bool enableButton, int level,
                           bool isComplete, bool repair) {
  SetText(buttonText, text);
  SetText(greyText, text);
  constexpr std::size_t longest = 4;  // letters of a price that has room beside the icon
  for (const Ref<Picture>& icon : cashIcons) icon->Object().SetActive(text.size() <= longest);
  SetSprite(thumbnail, "sprites/thumbs/" + picture);
  isEnabled_ = enableButton;
  ShowButton();
  isComplete_ = isComplete;
  isDamaged_ = repair;
  if (ground) ground->Repaint();
  Show(checkMark, isComplete);
  Show(repairIcon, repair);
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
  Show(upgradeButton, isEnabled_ && !(isGreyed_ && greyButton));
  Show(greyButton, isEnabled_ && isGreyed_);
}

}  // namespace game
