#pragma once
#include <string>
#include <vector>

#include "game/common/Game.h"

namespace game {
class ShopButton;

// The older skin menu: a row that scrolls by touch and stops at the nearest item, which can be chosen or bought.
class SideScrollPanel : public Component {
 public:
  enum class SkinType { Skin, Splash };

  // ---- set in the scene ----
  SkinType skinType = SkinType::Skin;
  // The items are children of `nativeContainer`. At the start, they move into `scrollableContainer`, which scrolls.
  Ref<Rect> nativeContainer, scrollableContainer;
  Ref<Button> applyButton, closeButton, buyButton;
  Ref<Transform> selectionTransform;  // marks the item in use
  Ref<GameObject> description;        // of an item that is not bought
  Ref<Label> descriptionText, statsText;

  void UpdatePanel();
  void ShowDescription(const std::string& text, const std::string& stats);
  void HideDescription();
  void SetSelection(ShopButton& item);
  void ApplySkin();
  void ResetSkin();
  void BuyItem();
  int Chosen() const { return appliedItemIndex_; }  // index of the item in the middle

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
