#pragma once
#include <string>
#include <vector>

#include "game/Game.h"

namespace game {
class ShopButton;

// The older menu for skins: a row that the finger moves, and stops at the nearest thing. That one can be put on, or
// bought.
class SideScrollPanel : public Component {
 public:
  enum class SkinType { Skin, Splash };

  // ---- placed by the author ----
  SkinType skinType = SkinType::Skin;
  Ref<Rect> nativeContainer, scrollableContainer;  // where the things are placed, and where they are shown
  Ref<Button> applyButton, closeButton, buyButton;
  Ref<Transform> selectionTransform;  // marks the one in use
  Ref<GameObject> description;        // of a thing that is not bought
  Ref<Label> descriptionText, statsText;

  void UpdatePanel();
  void ShowDescription(const std::string& text, const std::string& stats);
  void HideDescription();
  void SetSelection(ShopButton& item);
  void ApplySkin();
  void ResetSkin();
  void BuyItem();
  int Chosen() const { return appliedItemIndex_; }  // in the middle

 private:
  void OnCreated() override;
  void OnFrame() override;
  void Follow();
  void Choose(int item);
  void ShowChosen();
  void ShowButtons();
  const char* Key() const;

  std::vector<Ref<ShopButton>> buttons_;
  float touchPivotCoordX_ = 0, baseCoordX_ = 0, targeteCoordX_ = 0;
  int baseItemIndex_ = 0, appliedItemIndex_ = 0;
  bool isBaseCoordDefined_ = false, isFirstItemReached_ = false;
};

}  // namespace game
