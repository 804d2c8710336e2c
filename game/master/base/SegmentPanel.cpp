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
  _checkMark->SetActive(checkMark);
  _repairIcon->SetActive(repair);
  for (std::size_t i = 0; i < _stars.size(); ++i) {
    _stars[i]->SetColor(Color::White.WithAlpha(static_cast<int>(i) < level ? 1 : 0.22f));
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
