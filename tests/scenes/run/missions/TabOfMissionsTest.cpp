/*
 * Builds a navigation bar by itself and checks that its missions button follows a saved
 * preference, in the old and the new layout alike.
 */
#include "game/common/config/MissionConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/run/navbarandclouds/NavBarCanvasSwitcher.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "scenes/run/navbarandclouds/NavBarTemplates.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

using TabOfMissions = KitTest;

TEST_F(TabOfMissions, AppearsWithTheFirstMissionsInBothLayoutsOfTheBar) {
  const ConfigOverride withMissions(KWZMissionConfig{.Mission = true});
  GameObject& object = AddObject("Navigation bar");
  object.SetActive(false);
  scenes::AddNavBar(object);
  object.SetActive(true);
  const auto isThere = [&object](bool isNewBar) {
    // The override ends with the lambda, so the bar must be shown and its active layout read
    // before it returns.
    const ConfigOverride layout(KWNewUIButtonsConfig{.IsNewNavBar = isNewBar});
    object.Get<NavBarManager>()->ShowNavBar();
    return object.Get<NavBarCanvasSwitcher>()->Active().challengeButtonTransform->Object().IsActive();
  };
  // Both layouts must lack the button here, and both must have it below.
  EXPECT_FALSE(isThere(true) || isThere(false));
  Preferences::Set("MissionNavBarButton", 1);
  EXPECT_TRUE(isThere(true) && isThere(false));
}

}  // namespace
}  // namespace game
