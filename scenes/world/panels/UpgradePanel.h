#pragma once
#include <vector>

#include "base/Event.h"
#include "engine/ui/Button.h"
#include "game/common/Game.h"
#include "game/parts/widgets/TapGuard.h"
#include "game/world/state/WorldV3CountryModel.h"

namespace scenes {

// The mark of one level of a country's upgrades. Add this component to the object of `fill`.
class WorldV3UpgradePipView : public engine::Component {
 public:
  base::Ref<engine::Picture> fill;

  void SetFilled(bool isFilled, bool instantly);
};

// Shows the income of one of the player's countries, which the player can raise for gems. Slides in from below.
class WorldV3UpgradePanelView : public engine::Component {
 public:
  // ---- placed in the scene ----
  base::Ref<engine::Picture> countryFlag;
  base::Ref<engine::Label> countryTitle, currentYield, upgradeYield;
  base::Ref<game::GuardedGroup> upgradableState;  // visible only before the last upgrade
  base::Ref<engine::Rect> completedState;         // visible only after it
  base::Ref<engine::Button> upgradeButton, leftButton, rightButton, closeButton;
  base::Ref<engine::TouchArea> ground;  // behind everything; a swipe on the panel leads to the next country
  std::vector<base::Ref<WorldV3UpgradePipView>> pips;  // the first is filled from the beginning

  base::Event<int> NavigateClick;  // direction of the next country: 1 right, -1 left
  base::Event<> CloseClick;

  void SetEnabled(bool isEnabled, bool instantly);
  bool IsShowing() const { return isShowing_; }
  void SetPipCount(int count);
  void SetState(const game::WorldV3CountryModel& country);
  void ShowBySwipe(const game::WorldV3CountryModel& country, int direction);  // slides in from that side
  // Shows the country's present level and income. `upgraded`: the player has just paid for this level, so its mark is
  // filled with an animation.
  void UpdateView(bool upgraded);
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
