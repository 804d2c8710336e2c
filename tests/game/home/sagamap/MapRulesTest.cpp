#include "SmallMap.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Material.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/config/Config.h"
#include "game/common/config/MapConfigs.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/SkinConfigs.h"
#include "game/home/mapchests/SagaMapChestTween.h"
#include "game/home/navbar/NavBarLegacyGenericButton.h"
#include "game/home/sagamap/SagaMapButton.h"
#include "game/home/sagamap/SagaMapCloudsController.h"
#include "game/home/sagamap/SagaMapCurrency.h"
#include "game/home/sagamap/SagaMapDynamicElementEvaluator.h"
#include "game/home/sagamap/SagaMapMainMenuManager.h"
#include "game/home/sagamap/SagaMapShopButton.h"
#include "game/home/sagamap/SagaMapZoningManager.h"
#include "game/save/CurrencyManager.h"

namespace game {
namespace {
using Rules = SagaMapDynamicElementEvaluator;
using Keys = PlayerPrefsKeys;

class MapRules : public KitTest {};

TEST_F(MapRules, RaceLinesStandAtTheCurrentOrNextRace) {
  const auto lines = [] {
    std::pair<int, int> found{-1, -1};
    for (int level = 0; level < 40; ++level) {
      const SagaMapRaceVisibility race = Rules::EvaluateRace(level);
      if (race.ShowStartLine) found.first = level;
      if (race.ShowFinishLine) found.second = level;
    }
    return found;
  };
  EXPECT_EQ(lines(), std::pair(5, -1));
  Preferences::Set(Keys::RACE_NEXT_TIME_TO_ASK, 18);
  EXPECT_EQ(lines(), std::pair(18, -1));
  Preferences::Set(Keys::VORTEL_CURRENT_MAX_LEVEL, 20);
  EXPECT_EQ(lines(), std::pair(20, -1))
      << "the line must stand at the newest level, even after the player has played an older one";
  Preferences::Set(Keys::RACE_IN_PROGRESS, 1);
  Preferences::Set(Keys::RACE_START_LEVEL, 12);
  Preferences::Set(Keys::RACE_END_LEVEL, 27);
  EXPECT_EQ(lines(), std::pair(12, 27));
}

TEST_F(MapRules, AMissingReferenceIsLoggedOnce) {
  LogCapture log;
  for (int i = 0; i < 3; ++i) Rules::SetVisualActive(nullptr, i > 0, Rules::Type::BossLevel, 7, "bossLevelPlatform");
  EXPECT_EQ(log.text,
            "Error: [SagaMap] Skipping dynamic element 'BossLevel' at level 8: missing prefab/visual reference "
            "'bossLevelPlatform'.\n");
}

// Zones have five levels, and begin after the level at which the player first meets them.
TEST_F(MapRules, TheMenuIsFoundWhileItIsHidden) {
  const ConfigOverride menus(KWZCasualUIConfig{.IsSagaMapMainMenu = false});
  SagaMapMainMenuManager& menu = AddObject("Menu").Add<SagaMapMainMenuManager>();
  Run(0.01);
  EXPECT_FALSE(menu.Object().IsActive());
  EXPECT_EQ(SagaMapMainMenuManager::Instance(), &menu);
}

TEST_F(SmallMap, ZonesStartAfterTheLevelWhereThePlayerFirstSeesThem) {
  const ConfigOverride zoning(KWZSagaMapZoningConfig{.SagaMapZoning = true, .AppearLevel = 10});
  const std::tuple<int, int, int> players[] = {{8, -1, -1}, {9, 10, 10}, {10, 15, 15}, {37, 15, 35}, {9, 20, 20}};
  for (const auto& [highest, from, own] : players) {
    Preferences::DeleteAll();
    // The first player has seen all four zones, and they repeat. The second player's level was set back.
    if (highest == 37 || from == 20) Preferences::Set(Keys::SAGAMAP_ZONING_APPEAR_LEVEL, from);
    Open(highest);
    SagaMapZoningManager& zones = Scenes::Active().AddObject("Zones").Add<SagaMapZoningManager>();
    zones.zonesParent = zones.Object().AddChild("All").Place();
    for (int i = 0; i < 4; ++i) {
      const Pose place{.position = {0, 0, 7.5f * static_cast<float>(i)}};
      zones.zonesRuntimeObjects.push_back(zones.zonesParent->Object().AddChild("Zone", place));
    }
    zones.liesAhead = true;
    zones.InitZoning();
    EXPECT_EQ(Preferences::GetInt(Keys::SAGAMAP_ZONING_APPEAR_LEVEL, -1), from) << highest;
    if (own < 0) continue;
    const float begin = Level(highest).Place().Position().z + static_cast<float>(own - highest) * spacing;
    EXPECT_NEAR(zones.zonesRuntimeObjects[0]->Place().Position().z, begin, 0.01f) << highest;
  }
}

TEST_F(SmallMap, ZonesAppearAndRepeatWhileTheMapStaysOpen) {
  const ConfigOverride zoning(KWZSagaMapZoningConfig{.SagaMapZoning = true, .AppearLevel = 10});
  SagaMapZoningManager& zones = Scenes::Active().AddObject("Zones").Add<SagaMapZoningManager>();
  zones.zonesParent = zones.Object().AddChild("All").Place();
  zones.zonesParent->Object().SetActive(false);
  zones.zonesRuntimeObjects.push_back(zones.zonesParent->Object().AddChild("Zone"));
  Open(8);
  EXPECT_FALSE(zones.zonesParent->Object().IsActive());
  for (const int highest : {9, 10, 15}) {
    Return(highest);
    Run(0.1);
    EXPECT_TRUE(zones.zonesParent->Object().IsActive());
  }
  EXPECT_NEAR(zones.zonesParent->Position().z, Level(12).Place().Position().z + 3 * spacing, 0.01f);
}

TEST_F(SmallMap, ZonesLieAtTheirLevelsWhenLevelsCountDown) {
  const ConfigOverride zoning(KWZSagaMapZoningConfig{.SagaMapZoning = true});
  Preferences::Set(Keys::SAGAMAP_ZONING_APPEAR_LEVEL, 10);
  countsDown = true;
  Open(12);
  countsDown = false;
  SagaMapZoningManager& zones = Scenes::Active().AddObject("Zones").Add<SagaMapZoningManager>();
  zones.zonesParent = zones.Object().AddChild("All").Place();
  zones.zonesRuntimeObjects.push_back(zones.zonesParent->Object().AddChild("Zone"));
  zones.InitZoning();
  EXPECT_NEAR(zones.zonesParent->Position().z, Level(10).Place().Position().z, 0.01f);
}

TEST_F(SmallMap, ZonesKeepTheirPlaceBeforeTheFirstZoneLevel) {
  const ConfigOverride zoning(KWZSagaMapZoningConfig{.SagaMapZoning = true});
  Open(7);
  SagaMapZoningManager& zones = Scenes::Active().AddObject("Zones").Add<SagaMapZoningManager>();
  zones.zonesParent = zones.Object().AddChild("All", {.position = {0, 0, 3}}).Place();
  zones.zonesRuntimeObjects.push_back(zones.zonesParent->Object().AddChild("Zone"));
  zones.zonesNames = {"Windmills"};
  zones.InitZoning();
  EXPECT_EQ(zones.zonesParent->Position().z, 3);
  Run(0.1);
  EXPECT_EQ(zones.currentZoneName, "Windmills");
}

TEST_F(SmallMap, EachZoneShowsItsNameAndColoursTheWater) {
  const ConfigOverride zoning(KWZSagaMapZoningConfig{.SagaMapZoning = true});
  Open(1);
  SagaMapZoningManager& zones = Scenes::Active().AddObject("Zones").Add<SagaMapZoningManager>();
  // No parent to move the zones, and one zone is destroyed.
  zones.zonesRuntimeObjects = {AddObject("First"), AddObject("Second"), nullptr};
  zones.zonesNames = {"Windmills", "Balloons"};
  zones.zonesColors = {Color::Hex("19B3E6"), Color::Hex("6A93F7")};
  const Ref<Material> water = Material::Named("water").Copy("Water of the test");
  water->SetNumber("_ColorFade", 0);
  zones.waterGround = water;
  Picture& ribbon = AddObject("Ribbon").Add<Picture>();
  zones.zoneRibbon = ribbon.Place();
  zones.zoneRibbonImage = ribbon;
  zones.zoneNameText = AddObject("Name").Add<Label>();
  zones.InitZoning();

  const float camera = SagaMapCameraController::Instance()->Place().Position().z + zones.zoneSwitchOffset.z;
  for (const std::size_t i : {0u, 1u, 0u}) {
    zones.zonesRuntimeObjects[i]->Place().SetPosition({0, 0, camera});
    zones.zonesRuntimeObjects[1 - i]->Place().SetPosition({0, 0, camera + 8});
    const bool toNew = water->Number("_ColorFade") < 0.5f;
    for (int frame = 0; frame < 20 && zones.currentZoneName != zones.zonesNames[i]; ++frame) Run(0.01);
    EXPECT_LT(ribbon.Place().Scale().x, 0.5f);
    Run(0.3);
    EXPECT_EQ(ribbon.Place().Scale().x, 1);
    EXPECT_EQ(ribbon.Color(), zones.zonesColors[i]);
    EXPECT_EQ(zones.zoneNameText->Text(), zones.zonesNames[i]);
    EXPECT_EQ(water->Number("_ColorFade"), toNew ? 1 : 0);
    EXPECT_EQ(water->Color(toNew ? "_NewColor" : "_OldColor"), zones.zonesColors[i]);
  }
  water->Destroy();
}

TEST_F(SmallMap, TheMapTabIsHiddenWhileTheMapIsShown) {
  Open(20);
  const auto add = [](bool stays) -> GameObject& {
    GameObject& object = AddObject("Tab");
    object.Add<NavBarLegacyGenericButton>().buttonType = NavBarButtonType::Map;
    object.Add<SagaMapButton>().staysOnMap = stays;
    return object;
  };
  GameObject &tab = add(false), &litTab = add(true);
  Run(0.01);
  for (const bool isShown : {true, false}) {
    Flow().OnSagaMapActiveChanged.Raise(isShown);
    EXPECT_EQ(tab.IsActive(), !isShown);
    EXPECT_TRUE(litTab.IsActive());
  }
}

TEST_F(MapRules, AChestReturnsToItsPlaceWhenItsIdleAnimationStops) {
  GameObject& parent = AddObject("Road");
  parent.SetActive(false);
  GameObject& object = parent.AddChild("Chest", {.position = {1, 2, 3}});
  SagaMapChestTween& chest = object.Add<SagaMapChestTween>();
  chest.SetIdlePlaying(false);
  EXPECT_EQ(object.Place().LocalPosition(), (Vec3{1, 2, 3}));
  parent.SetActive(true);
  chest.SetIdlePlaying(true);
  Run(0.3);
  EXPECT_GT(object.Place().LocalPosition().y, 2.1f);
  parent.SetActive(false);
  EXPECT_EQ(object.Place().LocalPosition(), (Vec3{1, 2, 3})) << "the chest must return to its place";
  parent.SetActive(true);
  Run(0.3);
  chest.SetIdlePlaying(true);
  EXPECT_GT(object.Place().LocalPosition().y, 2.1f) << "the chest must continue its animation without a jump";
  chest.SetIdlePlaying(false);
  EXPECT_EQ(object.Place().LocalPosition(), (Vec3{1, 2, 3}));
}

TEST_F(SmallMap, AColumnOfCloudsFollowsTheViewOnTheNewMap) {
  for (const bool isRework : {true, false}) {
    const ConfigOverride rework(SagaMapReworkConfig{.IsEnabled = isRework});
    Open(10);
    const Vec2 seen = camera->VisibleRange();
    SagaMapCloudsController& column = AddObject("Clouds").Add<SagaMapCloudsController>();
    column.spacing = (seen.y - seen.x) / 4;
    if (isRework) column.clouds = {nullptr};  // destroyed
    for (int i = 0; i < 4; ++i) {
      column.clouds.push_back(column.Object().AddChild("Cloud"));
      column.clouds.back()->Place().SetPosition({0, 0, seen.x + column.spacing * (static_cast<float>(i) + 0.5f)});
    }
    for (const float spacings : {1.0f, -2.0f}) {
      camera->Place().SetPosition(camera->Place().Position() + Vec3{0, 0, spacings * column.spacing});
      Run(0.05);
      const Vec2 now = camera->VisibleRange();
      const auto isSeen = [now](const Ref<GameObject>& cloud) {
        const float z = cloud->Place().Position().z;
        return z >= now.x && z <= now.y;
      };
      EXPECT_EQ(std::ranges::all_of(column.clouds, isSeen), isRework) << spacings;
    }
  }
}

TEST_F(SmallMap, TheMapsCoinCounterFollowsTheBalance) {
  Open(3);
  const ConfigOverride none(CurrencyConfig{.CoinsEnabled = false});
  GameObject& object = AddObject("Coins");
  object.SetActive(false);
  GameObject& seen = object.AddChild("Purse");
  SagaMapCurrency& purse = object.Add<SagaMapCurrency>();
  purse.currencyText = AddObject("Text").Add<Label>();
  object.SetActive(true);
  Run(0.02);
  Flow().sagaMapShowed.Raise();
  EXPECT_FALSE(seen.IsActive());
  EXPECT_EQ(purse.currencyText->Text(), "");
  CurrencyManager::CurrencyChanged.Raise(125);
  EXPECT_EQ(purse.currencyText->Text(), "125");
}

TEST_F(SmallMap, TheShopHasABadgeWhileThereAreNewBalls) {
  Open(3);
  SagaMapShopButton& shop = AddObject("Shop").Add<SagaMapShopButton>();
  shop.isOnNavBar = false;
  shop.newSkinNotification = shop.Object().AddChild("Badge");
  Run(0.02);
  for (const int isNew : {0, 1, 0}) {
    Preferences::Set(Keys::VORTEL_SKIN_NEW_UNLOCKED, isNew);
    Flow().sagaMapShowed.Raise();
    EXPECT_EQ(shop.newSkinNotification->IsActive(), isNew == 1);
  }
}

}  // namespace
}  // namespace game
