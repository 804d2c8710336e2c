#pragma once
#include "game/common/Game.h"
#include "game/common/helpers/View.h"

namespace game {

// Shows the title of a level that waits for the first touch: its number, or "BOSS LEVEL".
class MainMenuView : public View<MainMenuView> {
 public:
  Ref<Label> title, levelText;
  Ref<GameObject> notificationImage;  // marks news in the shop, see ShowNotification
  bool hidesKnownLevel = false;       // true: hides the title if other parts of the screen name the level

  using View::Show;
  void Show(int level);
  void Hide() override;  // call when the level starts

  // ---- for callers outside this game ----
  void ShowNotification(bool show);
  void SetTitleColor(Color color);
  void OnSkinButtonClicked();  // opens the shop
};

}  // namespace game
