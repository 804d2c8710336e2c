#pragma once
#include "game/Game.h"

namespace game {

// A thing in the older menu for skins: a ball, or the splats or the trunk that go with it. All but the first have to be
// bought.
class ShopButton : public Component {
 public:
  // ---- placed by the author ----
  int iD = 0;  // the place in its menu
  int price = 0;
  bool isPlatform = false, isColumn = false;  // splats, the trunk; otherwise a ball
  bool interactable = true;
  Ref<GameObject> overlay;  // over what is not bought
  Ref<Transform> selectBg;  // shared by the menu: lies on the one in use
  Ref<Picture> progressionBarImage;
  Ref<GameObject> priceBlock;
  bool isNewSkinMenu = false;

  bool IsUnblocked() const;
  void Clicked();
  void ApplySkin();
  void PreviewSkin();
  void BuySkin();
  void TakeMark(Transform& mark);  // it lies on this one from now on
  std::string GetDescription() const;
  std::string GetStats() const;  // "3 / 10"

 private:
  void OnStart() override;
  void OnFrame() override;
  bool IsInUse() const;
};

}  // namespace game
