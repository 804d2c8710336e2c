#pragma once
#include "game/Game.h"
#include "game/kits/View.h"

namespace game {

// Stands over a level that waits for the first touch, with its number.
class MainMenuView : public View<MainMenuView> {
 public:
  Ref<Label> title, levelText;
  Ref<GameObject> notificationImage;  // there is something new in the shop
  bool hidesKnownLevel = false;       // where the HUD of a level tells which one it is

  using View::Show;
  void Show(int level);
  void Hide() override;  // the level starts
  void ShowNotification(bool show);
  void SetTitleColor(Color color);
  void OnSkinButtonClicked();  // opens the shop
};

}  // namespace game
