#pragma once
#include "game/master/ui/GSUIPanel.h"

namespace game {
class BottomBar;
class RaidNotificationPopup;
class TopHud;

// "PanelMenu", which is always there: the two bars, and notices of raids.
class PanelMenuController : public GSUIPanelController {
 public:
  Ref<TopHud> topHud;
  Ref<BottomBar> bottomBar;
  Ref<RaidNotificationPopup> damagedRaidNotificationPopup, shieldedRaidNotificationPopup, stolenRaidNotificationPopup;

  void SetData(const std::vector<std::string>& arguments) override;
  void OnBottomButton(const std::string& wanted);  // a screen to go to
  void OnFront() override;                         // at the tower, a hint may have waited
  void OnBackKey() override;                       // from shop and island to the tower, from there to the map
  void OnTowerInfoChanged();                       // asks what the player may have now
  static void OnAnimationCompleted(const std::vector<std::string>& arguments);  // of "SYMBOL_ACQUIRED"
  void Report(const std::string& button) const;  // that it was pressed; it bears the name of what it opens

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void ShowRaid(const Ref<RaidNotificationPopup>& notice, const std::vector<std::string>& arguments);
  void CollectSymbols(const std::vector<std::string>& arguments);
  std::string mode_;  // that is shown
};

}  // namespace game
