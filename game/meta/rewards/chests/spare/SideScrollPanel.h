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
  int Chosen() const { return appliedItemIndex; }  // in the middle

 private:
  void OnCreated() override;
  void OnFrame() override;
  void Follow();
  void Choose(int item);
  void ShowButtons();
  const char* Key() const;

  std::vector<Ref<ShopButton>> buttons;
  float touchPivotCoordX = 0, baseCoordX = 0, targeteCoordX = 0;
  int baseItemIndex = 0, appliedItemIndex = 0;
  bool isBaseCoordDefined = false, isFirstItemReached = false;
};

}  // namespace game
