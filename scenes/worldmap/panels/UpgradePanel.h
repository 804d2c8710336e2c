#pragma once
#include <vector>

#include "base/Event.h"
#include "engine/ui/Button.h"
#include "game/Game.h"
#include "game/meta/worldmap/rules/WorldV3CountryModel.h"

namespace scenes {

// One level that a country can reach. On its picture.
class WorldV3UpgradePipView : public engine::Component {
 public:
  base::Ref<engine::Picture> fill;

  void SetFilled(bool isFilled, bool instantly);
};

// One of the player's countries: what it earns, and gems that make it earn more. Comes up from below.
class WorldV3UpgradePanelView : public engine::Component {
 public:
  // ---- placed by the author ----
  base::Ref<engine::Picture> countryFlag;
  base::Ref<engine::Label> countryTitle, currentYield, upgradeYield;
  base::Ref<engine::Rect> upgradableState, completedState;  // what is there only before or after its last level
  base::Ref<engine::Button> upgradeButton, leftButton, rightButton, closeButton;
  base::Ref<engine::TouchArea> ground;                 // where a swipe leads to the next country, too
  std::vector<base::Ref<WorldV3UpgradePipView>> pips;  // the first is there from the beginning

  base::Event<int> NavigateClick;  // to the next country: 1 to the right, -1 to the left
  base::Event<> CloseClick;

  void SetEnabled(bool isEnabled, bool instantly);
  bool IsShowing() const { return isShowing_; }
  void SetPipCount(int count);
  void SetState(const game::WorldV3CountryModel& country);
  void ShowBySwipe(const game::WorldV3CountryModel& country, int direction);  // it comes in from that side
  void UpdateView(bool upgraded);                                             // its newest level has just been paid
  const game::WorldV3CountryModel* Country() const { return country_; }

 private:
  void OnCreated() override;
  void OnUpgradeClicked();
  const game::WorldV3CountryModel* country_ = nullptr;
  base::Vec2 pressed_;
  bool isShowing_ = false;
};

WorldV3UpgradePanelView& AddUpgradePanel(engine::Rect& area);

}  // namespace scenes
