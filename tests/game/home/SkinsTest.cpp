// The player's balls, and the skin of the ball in the run.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/common/config/RemoteConfigsLoader.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/SkinConfigs.h"
#include "game/home/ballshop/SkinManager.h"
#include "game/home/ballshop/SkinShopTabNotificationWidget.h"
#include "game/home/sagamap/SagaMapShopButton.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "sdk/facade/MorvikTevlaBehaviour.h"

namespace game {
namespace {

template <class Kind = SkinData>
std::unique_ptr<Kind> Make(int id, const char* name, ESkinType type, const Template& mesh) {
  auto skin = std::make_unique<Kind>();
  skin->m_ID = id;
  skin->m_SkinName = name;
  skin->m_SkinType = type;
  skin->meshSkinData.meshSkinPrefab = mesh;
  return skin;
}

class SkinsTest : public testing::Test {
 protected:
  SkinsTest() {
    MainThread::Adopt();
    Files::SetPlayerFolder(testing::TempDir() + "skins");
    Preferences::DeleteAll();
    static const bool added = [] {
      for (const char* name : {"Test skin", "Test theme"}) Templates().Add(name, [](GameObject&) {});
      return true;
    }();
    EXPECT_TRUE(added);
  }
  ~SkinsTest() override { Loop::Quit(); }

  static SkinDatabase& AddSkins() {
    SkinDatabase& skins = Scenes::Active().AddObject("Skins").Add<SkinDatabase>();
    skins.loadAssets = [] {
      const Template mesh = Template::Named("Test skin");
      SkinDatabase::Assets all;
      all.push_back(Make(0, "Plain", ESkinType::CURRENCY, mesh));
      all.push_back(Make(7, "Checks", ESkinType::CURRENCY, mesh));
      all.push_back(Make<RVSkinData>(23, "plain", ESkinType::RV, mesh));
      all.push_back(Make(34, "Bird", ESkinType::CURRENCY_NEW, mesh));
      return all;
    };
    return skins;
  }
  static SkinManager& AddManager() {
    GameObject& ball = Scenes::Active().AddObject("Ball");
    ball.SetActive(false);
    SkinManager& manager = ball.Add<SkinManager>();
    manager.skinMeshRoot = ball.AddChild("Root").Place();
    ball.SetActive(true);
    Loop::RunFrame(0.01);
    return manager;
  }
};

TEST_F(SkinsTest, ANewPlayerOwnsTheFirstBall) {
  SkinDatabase& skins = AddSkins();
  std::vector<std::string> names;
  for (const SkinData* skin : skins.Skins()) names.push_back(skin->m_SkinName);
  EXPECT_THAT(names, testing::ElementsAre("Bird", "Checks", "plain", "Plain"));
  EXPECT_TRUE(skins.GetSkinData(0)->isSelected);
  EXPECT_TRUE(skins.IsUnlocked(0));
  EXPECT_FALSE(skins.IsUnlocked(7));
  EXPECT_EQ(Preferences::GetInt("Skin0Unlocked"), 1);
  EXPECT_TRUE(Preferences::Has("SkinSelected"));
  EXPECT_EQ(skins.GetUnlockedSkinAmount(), 0.25f);
  EXPECT_FALSE(skins.HasUnlockedNewSkin());
  EXPECT_TRUE(skins.GetSkinDataByType(ESkinType::TROPHYROAD).empty());
}

TEST_F(SkinsTest, AnUnlockedBallIsNewUntilItWasSelected) {
  Preferences::Set("SkinSelected", 0);
  Preferences::Set("Skin7Unlocked", 2);  // only 1 counts
  SkinDatabase& skins = AddSkins();
  EXPECT_FALSE(skins.IsUnlocked(7));
  SkinData& bird = *skins.GetSkinData(34);
  bird.hasBeenSelectedSinceUnlock = true;
  bird.Unlock();
  EXPECT_TRUE(skins.HasUnlockedNewSkin());
  EXPECT_EQ(Preferences::GetInt("hasUnlockedNewSkin"), 1);
  skins.SetScriptableSkinData();
  EXPECT_TRUE(bird.isUnlocked) << "the unlocked state must be stored";
  EXPECT_FALSE(bird.hasBeenSelectedSinceUnlock);
}

TEST_F(SkinsTest, TheShopBadgeShowsOnlyBallsSinceTheLastVisit) {
  SkinDatabase& skins = AddSkins();
  GameObject& object = Scenes::Active().AddObject("Shop");
  SagaMapShopButton& shop = object.Add<SagaMapShopButton>();
  shop.newSkinNotification = object.AddChild("Badge");
  shop.clearsWhenSeen = true;
  const auto isCalled = [&shop] {
    shop.UpdateNotification();
    return shop.newSkinNotification->IsActive();
  };
  skins.GetSkinData(7)->Unlock();
  EXPECT_TRUE(isCalled());
  skins.MarkAllSeen();
  EXPECT_FALSE(isCalled());
  skins.GetSkinData(34)->Unlock();
  EXPECT_TRUE(isCalled());
}

TEST_F(SkinsTest, AShopTabHasABadgeWhileItsPageHasANewBall) {
  SkinData& checks = *AddSkins().GetSkinData(7);
  Loop::RunFrame(0.01);
  GameObject &tab = Scenes::Active().AddObject("Tab"), &badge = Scenes::Active().AddObject("Badge");
  SkinShopTabNotificationWidget& widget = tab.Add<SkinShopTabNotificationWidget>();
  widget.notificationObject = badge;
  const auto isShown = [&](ESkinType page) {
    widget.skinType = page;
    widget.RefreshNotification();
    return badge.IsActive();
  };
  EXPECT_FALSE(isShown(ESkinType::CURRENCY)) << "the first ball of a player is not new";
  checks.Unlock();
  EXPECT_TRUE(isShown(ESkinType::CURRENCY));
  EXPECT_TRUE(isShown(ESkinType::TROPHYROAD)) << "an unknown page must not change the badge";
  EXPECT_FALSE(isShown(ESkinType::RV));
  checks.hasBeenSelectedSinceUnlock = true;
  EXPECT_FALSE(isShown(ESkinType::CURRENCY));
}

TEST_F(SkinsTest, BallsAreLoadedInTheFirstFrameAndStayBetweenScenes) {
  Preferences::Set("SkinSelected", 7);
  Preferences::Set("Skin7Unlocked", 1);
  for (const char* name : {"One", "Another"}) Scenes().Add(name, [](Scene&) -> Routine { co_return; });
  const auto load = [](const char* scene) {
    Scenes::Load(scene);
    for (int frame = 0; frame < 3; ++frame) Loop::RunFrame(0.01);
  };
  load("One");
  const Ref<SkinDatabase> skins = AddSkins();
  skins->StartRoutine(skins->LoadRoutine());
  EXPECT_TRUE(skins->IsUnlocked(7));
  load("Another");
  EXPECT_TRUE(skins);
}

TEST_F(SkinsTest, TheBallWearsTheChosenSkin) {
  Preferences::Set("SkinSelected", 7);
  AddSkins();
  SkinManager& manager = AddManager();
  EXPECT_EQ(manager.currentSkin, 7);
  ASSERT_TRUE(manager.currentMeshSkin);
  EXPECT_EQ(Preferences::GetText("currenSkin"), "Checks")
      << "the name must follow a ball that another phone has chosen";
  manager.SetBetterSkin(99);
  EXPECT_EQ(manager.currentSkin, 0) << "an unknown ball must be replaced by the first one";
  EXPECT_EQ(Preferences::GetInt("SkinSelected"), 7) << "the chosen ball must stay stored for a release that has it";
  EXPECT_EQ(Preferences::GetInt("VTL_StartingSkinId", -1), 0);
  manager.skinMeshRoot = nullptr;
  manager.SetBetterSkin(7);
  EXPECT_EQ(manager.currentSkin, 7) << "a ball without a body still has splats and effects";
}

TEST_F(SkinsTest, WithoutAShopTheBallWearsTheFirstSkin) {
  const ConfigOverride noShop(KWZCasualUIConfig{.SkinShop = false});
  Preferences::Set("SkinSelected", 7);
  AddSkins();
  EXPECT_EQ(AddManager().currentSkin, 0);
  EXPECT_EQ(SkinDatabase::WornId(), 0) << "the map must show the first ball, too";
  EXPECT_EQ(Preferences::GetInt("SkinSelected"), 7) << "the chosen ball must stay stored until there is a shop again";
}

TEST_F(SkinsTest, ANewPlayerMayStartWithAnotherSkin) {
  Scenes::Active().AddObject("Settings").Add<RemoteConfigsLoader>();
  sdk::MorvikTevlaBehaviour::Start();
  for (int frame = 0; frame < 5; ++frame) Loop::RunFrame(0.01);
  ASSERT_TRUE(RemoteConfigsLoader::IsInitialized());
  const struct {
    int wanted, given;
    bool isNew;
  } cases[] = {{7, 7, true}, {-1, 0, true}, {99, 0, true}, {7, 0, false}};
  for (const auto& [wanted, given, isNew] : cases) {
    Preferences::DeleteAll();
    if (!isNew) Preferences::Set("Morvik_NewSkinFirstSelection", 1);
    const ConfigOverride starting(VTL_SkinConfig{wanted});
    SkinDatabase& skins = AddSkins();
    SkinManager& manager = AddManager();
    EXPECT_EQ(manager.currentSkin, given) << wanted;
    EXPECT_EQ(Preferences::GetInt("VTL_StartingSkinId", -1), given) << wanted;
    EXPECT_TRUE(skins.IsUnlocked(given)) << wanted;
    EXPECT_FALSE(skins.HasUnlockedNewSkin()) << wanted;
    manager.Object().Destroy();
    skins.Object().Destroy();
    Loop::RunFrame(0.01);
  }
  sdk::MorvikTevlaBehaviour::Stop();
}

TEST_F(SkinsTest, OnlyOwnedSkinsCanBeEquipped) {
  SkinDatabase& skins = AddSkins();
  SkinManager& manager = AddManager();
  SkinData* const checks = skins.GetSkinData(7);
  EXPECT_FALSE(manager.EquipRewardSkin(checks));
  EXPECT_FALSE(manager.EquipRewardSkin(nullptr));
  EXPECT_EQ(manager.currentSkin, 0);
  checks->Unlock();
  EXPECT_TRUE(manager.EquipRewardSkin(checks));
  EXPECT_EQ(manager.currentSkin, 7);
  EXPECT_EQ(Preferences::GetInt("SkinSelected"), 7);
  EXPECT_EQ(Preferences::GetInt("hasUnlockedNewSkin"), 0) << "the ball that the player wears must not count as new";
}

TEST_F(SkinsTest, AThemeReplacesTheSkinTemporarily) {
  AddSkins();
  SkinManager& manager = AddManager();
  std::vector<bool> worn;
  SkinManager::OnMCSkinChanged.Add(&manager, [&](const SkinData* skin) { worn.push_back(skin != nullptr); });
  manager.ClearThemeSkin();
  EXPECT_TRUE(worn.empty());
  const Ref<GameObject> chosen = manager.currentMeshSkin;
  chosen->Place().SetLocalPosition({0, 2, 0});
  EXPECT_FALSE(manager.ApplyThemeSkin({}));
  EXPECT_TRUE(manager.ApplyThemeSkin(Template::Named("Test theme")));
  const Ref<GameObject> theme = manager.currentMeshSkin;
  EXPECT_NEAR(theme->Place().Scale().x, 0.25f, 1e-5f);
  EXPECT_EQ(theme->Place().LocalPosition().y, 2);
  EXPECT_FALSE(chosen->IsActive());
  EXPECT_TRUE(manager.ApplyThemeSkin(Template::Named("Test theme")));
  EXPECT_EQ(manager.currentMeshSkin, theme);
  manager.ClearThemeSkin();
  EXPECT_EQ(manager.currentMeshSkin, chosen);
  EXPECT_TRUE(chosen->IsActive());
  EXPECT_THAT(worn, testing::ElementsAre(false, false, true));
}

}  // namespace
}  // namespace game
