#pragma once
#include "game/parts/islandcommands/GSUIPanel.h"

namespace game {
class BottomBar;
class RaidNotificationPopup;
class TopHud;

// "PanelMenu", which is always open: the two bars, and notices of raids.
class PanelMenuController : public GSUIPanelController {
 public:
  Ref<TopHud> topHud;
  Ref<BottomBar> bottomBar;
  Ref<RaidNotificationPopup> damagedRaidNotificationPopup, shieldedRaidNotificationPopup, stolenRaidNotificationPopup;

  void SetData(const std::vector<std::string>& arguments) override;
  void OnBottomButton(const std::string& wanted);  // `wanted`: the screen to open
  void OnFront() override;                         // shows a hint that waited until the lobby is visible
  void OnBackKey() override;  // leads from shop and island to the lobby, and from the lobby to the map
  void OnTowerInfoChanged();  // requests whether bets and the symbol event are unlocked now; SetData gets the answers
  // Called when collected symbols have filled the bar. Opens "PanelSymbolRewards" with the rewards in `arguments`.
  static void OnAnimationCompleted(const std::vector<std::string>& arguments);
  // Reports a tap to analytics; `button` is the name of the screen that it opens.
  void Report(const std::string& button) const;

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  static void ShowRaid(const Ref<RaidNotificationPopup>& notice, const std::vector<std::string>& arguments);
  void HideRaids();
  void CollectSymbols(const std::vector<std::string>& arguments);
  std::string mode_;  // what the bars show now, such as "lobby" or "shop"
};

}  // namespace game
