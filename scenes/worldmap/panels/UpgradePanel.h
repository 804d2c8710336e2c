#pragma once
#include <vector>

#include "game/Game.h"
#include "game/meta/worldmap/WorldV3CountryModel.h"

namespace scenes {

// One of the player's countries: what it earns, and gems that make it earn more. Comes up from below.
class WorldV3UpgradePanelView : public engine::Component {
 public:
  base::Ref<engine::Picture> flag;
  base::Ref<engine::Label> title, currentYield, upgradeYield;
  base::Ref<engine::Button> upgradeButton, leftButton, rightButton, closeButton;
  std::vector<base::Ref<engine::Picture>> pips;  // the first is there from the beginning

  void Show(const game::WorldV3CountryModel& country);
  void Hide();

 private:
  void UpdateView();
  void Navigate(int direction);
  void OnUpgradeClicked();
  void OnCreated() override;
  const game::WorldV3CountryModel* country = nullptr;
};

WorldV3UpgradePanelView& AddUpgradePanel(engine::Rect& area);

}  // namespace scenes
