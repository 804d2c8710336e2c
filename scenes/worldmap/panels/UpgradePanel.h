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

  // Null: it goes. With a direction, the next country comes in from that side.
  void Show(const game::WorldV3CountryModel* country, int direction);

 private:
  void UpdateView();
  void OnUpgradeClicked();
  void OnCreated() override;
  const game::WorldV3CountryModel* country_ = nullptr;
};

WorldV3UpgradePanelView& AddUpgradePanel(engine::Rect& area);

}  // namespace scenes
