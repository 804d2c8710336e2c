#include "scenes/worldmap/panels/WorldMapPanels.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Picture.h"
#include "game/meta/worldmap/ServiceLocator.h"
#include "game/meta/worldmap/WorldV3Controller.h"
#include "game/meta/worldmap/WorldV3GoldenShieldController.h"
#include "game/meta/worldmap/WorldV3MapController.h"
#include "scenes/hud/Purse.h"
#include "scenes/worldmap/panels/ActivityLog.h"
#include "scenes/worldmap/panels/ClaimPanel.h"
#include "scenes/worldmap/panels/PanelPieces.h"
#include "scenes/worldmap/panels/QuestPanel.h"
#include "scenes/worldmap/panels/UpgradePanel.h"

namespace scenes {
using namespace game;

namespace {
// Beside the map while it protects the player.
class WorldV3GoldenShieldSmallView : public Component {
 public:
  Ref<GameObject> content;
  Ref<Label> timerText;

 private:
  void OnFrame() override {
    const auto shield = WorldV3GoldenShieldController::Instance();
    const bool isActive = shield && shield->IsGoldenShieldActive();
    content->SetActive(isActive);
    if (isActive) timerText->SetText(ServiceLocator::TimeSpanToString(shield->MissingTime()));
  }
};
}  // namespace

void AddWorldMapPanels(Rect& area, WorldV3MapController& map) {
  Picture& coins = AddCoinPurse(area, Layout::TopRight({290, 72}, {290, 80}));
  AddGemPurse(area, Layout::TopRight({220, 72}, {40, 80}));

  WorldV3GoldenShieldSmallView& badge = area.Object().Add<WorldV3GoldenShieldSmallView>();
  badge.timerText = AddPill(area, "Golden shield", Layout::TopLeft({236, 66}, {36, 320}), Hue::Mango, "icons/shield!");
  badge.content = badge.timerText->Place().Parent()->Object();

  WorldV3ClaimPanelView& income = AddClaimPanel(area);
  WorldV3UpgradePanelView& country = AddUpgradePanel(area);
  // Over everything else that the map shows.
  Rect& popups = area.FindAbove<Canvas>()->Place().Parent()->Object().AddChild("Popups").Add<Canvas>().SafeArea();
  AddQuestPanel(area, popups);
  WorldV3ActivityLogPanelView& log = AddActivityLog(popups);
  income.purse = coins;
  income.coins = AddCurrencyFly(area);

  map.OwnCountryClick.Add(&country, [&country](const WorldV3CountryModel& own) { country.Show(own); });
  if (const auto world = WorldV3Controller::Instance()) {
    world->Open.Add(&log, [&log](bool isOpen, const WorldV3WorldOpenModel& model) {
      if (isOpen && !model.IsChoice()) log.ShowNews();
    });
  }
}

}  // namespace scenes
