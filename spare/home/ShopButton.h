#pragma once
#include "game/common/Game.h"

namespace game {

// An item in the older skin menu: a ball, its splats or a trunk. The player buys it with coins; the first item is free.
class ShopButton : public Component {
 public:
  // ---- set in the scene ----
  int iD = 0;  // index in the menu
  int price = 0;
  bool isPlatform = false, isColumn = false;  // splats; trunk; otherwise a ball
  bool interactable = true;
  Ref<GameObject> overlay;  // covers a locked item
  Ref<Transform> selectBg;  // shared by the menu; marks the item in use
  Ref<Picture> progressionBarImage;
  Ref<GameObject> priceBlock;
  bool isNewSkinMenu = false;

  bool IsUnblocked() const;
  void Clicked();
  void ApplySkin();
  void PreviewSkin();
  void BuySkin();
  void TakeMark(Transform& mark);  // moves the mark to this item
  std::string GetDescription() const;
  std::string GetStats() const;  // progress of the item's former task, such as "3 / 10"; runs no longer count it

 private:
  void OnStart() override;
  void OnFrame() override;
  bool IsInUse() const;
};

}  // namespace game
