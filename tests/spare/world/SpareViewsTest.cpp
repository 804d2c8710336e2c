// Components that no scene places yet.
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/world/country/CountryShapesController.h"
#include "spare/world/Minimap.h"
#include "spare/world/WorldV3BezierControlPointModel.h"
#include "spare/world/WorldV3LandmarkView.h"
#include "spare/world/WorldV3ShieldCollectionPanelView.h"

namespace game {
namespace {

class SpareViews : public testing::Test {
 protected:
  SpareViews() { MainThread::Adopt(); }
  ~SpareViews() override { Loop::Quit(); }
  static void Frames(double seconds) {
    for (double time = 0; time < seconds; time += 1.0 / 60) Loop::RunFrame(1.0 / 60);
  }

  static WorldV3ShieldCollectionPanelView& AddShieldPanel() {
    Rect& area = Scenes::Active().AddObject("Canvas").Add<Canvas>().Area().AddPanel("Shields", Layout::Center({9, 9}));
    WorldV3ShieldCollectionPanelView& panel = area.Object().Add<WorldV3ShieldCollectionPanelView>();
    panel.shieldContainer = area.AddPanel("Row", Layout::Center({9, 9}));
    panel.shieldContainerHigh = 50;
    panel.shieldButton = area.AddChild<Button>("Log", Layout::Fill());
    panel.rvButton = area.AddChild<Button>("Video", Layout::Fill());
    panel.rvButtonShield = panel.rvButton->Area().AddChild<Picture>("Shield", Layout::Center({30, 30}));
    panel.newShieldContainer = area.AddChild<Group>("Next", Layout::Fill());
    panel.countdownText = area.AddChild<Label>("Time", Layout::Fill());
    panel.shieldAnimationCenterPosition = area.AddPanel("Rest", Layout::Center({9, 9}));
    panel.blocker = area.AddPanel("Blocker", Layout::Fill()).Object();
    for (int i = 0; i < 3; ++i) {
      auto& shield = panel.shieldContainer->AddChild<WorldV3ShieldHudView>("Shield", Layout::Center({9, 9}));
      shield.shieldBackground = shield.Get<Rect>()->AddChild<Picture>("Ground", Layout::Fill());
      shield.shieldFill = shield.Get<Rect>()->AddChild<Picture>("Fill", Layout::Fill());
      panel.shieldViews.emplace_back(shield);
    }
    return panel;
  }
  static int Filled(const WorldV3ShieldCollectionPanelView& panel) {
    return static_cast<int>(std::ranges::count_if(
        panel.shieldViews, [](const auto& shield) { return shield->shieldFill->Object().IsActive(); }));
  }
};

TEST_F(SpareViews, AnEarnedShieldFliesToItsPlaceAndTheLastOneEndsTheOffer) {
  WorldV3ShieldCollectionPanelView& panel = AddShieldPanel();
  panel.SetShields(2, true);
  EXPECT_EQ(Filled(panel), 2);
  EXPECT_TRUE(panel.rvButton->Object().IsActive());
  int hidden = 0, shown = 0;
  panel.PlayAddShieldFromRv(*panel.rvButtonShield, [&] { ++hidden; }, [&] { ++shown; });
  Frames(0.5);
  EXPECT_TRUE(panel.blocker->IsActive());
  EXPECT_EQ(Filled(panel), 2);
  Frames(1);
  EXPECT_EQ(Filled(panel), 3) << "the shield must count while it flies";
  Frames(2);
  EXPECT_FALSE(panel.blocker->IsActive());
  EXPECT_EQ(panel.newShieldContainer->Alpha(), 0);
  EXPECT_EQ(hidden, 1);
  EXPECT_EQ(shown, 0);
  panel.PlayAddShieldFromRv();  // with full shields, fills the last one again
  Frames(4);
  EXPECT_EQ(Filled(panel), 3);

  panel.SetShields(1, true);
  panel.PlayAddShieldFromRv(*panel.rvButtonShield, [&] { ++hidden; }, [&] { ++shown; });
  Frames(0.5);
  panel.SetEnabled(false);  // the player leaves the map
  panel.SetEnabled(true);
  EXPECT_EQ(shown, 1) << "the callback that shows the button again must also be called after an interruption";
  EXPECT_FALSE(panel.blocker->IsActive());
  EXPECT_EQ(Filled(panel), 2);

  const std::size_t pictures = panel.Object().FindAllBelow<Picture>().size();
  panel.SetShields(0, true);
  for (int i = 0; i < 2; ++i) {  // the second time, the player leaves during the flight
    panel.PlayAddShieldFromRv();
    Frames(0.5);
  }
  EXPECT_EQ(Filled(panel), 1);
  panel.SetEnabled(false);
  Frames(0.1);
  EXPECT_EQ(panel.Object().FindAllBelow<Picture>().size(), pictures);
  EXPECT_EQ(Filled(panel), 2);
}

TEST_F(SpareViews, AnEarnedShieldArrivesAfterAnInterruptionOrError) {
  WorldV3ShieldCollectionPanelView& panel = AddShieldPanel();
  const std::size_t pictures = panel.Object().FindAllBelow<Picture>().size();
  panel.SetShields(0, true);
  panel.SetEnabled(false);
  panel.PlayAddShieldFromRv();  // the map was closed during the video
  panel.SetEnabled(true);
  EXPECT_EQ(Filled(panel), 1);
  const auto fails = [] { throw std::runtime_error("no button"); };
  EXPECT_THROW(panel.PlayAddShieldFromRv(*panel.rvButtonShield, fails, fails), std::runtime_error);
  Frames(4);
  EXPECT_EQ(Filled(panel), 2);
  EXPECT_FALSE(panel.blocker->IsActive()) << "otherwise the player could not tap anything";
  EXPECT_EQ(panel.Object().FindAllBelow<Picture>().size(), pictures);
}

TEST_F(SpareViews, ANewShieldShakesAndReturnsToItsPlace) {
  WorldV3ShieldCollectionPanelView& panel = AddShieldPanel();
  const Rect& shield = panel.shieldViews[1]->shieldFill->Area();
  for (int time = 0; time < 8; ++time) {  // each animation starts before the last one ends
    panel.SetShields(2, false);
    for (int frame = 0; frame < 7; ++frame) {
      Frames(0.01);
      EXPECT_LT(shield.Position().Length(), 15);
    }
  }
  Frames(0.3);
  EXPECT_EQ(shield.Position(), Vec2());
}

TEST_F(SpareViews, TheControlPointsOfACurveTurnWithTheirObject) {
  GameObject& object =
      Scenes::Active().AddObject("Way", {.position = {10, 0, 0}, .rotation = Rotation::Euler(0, 0, 90)});
  auto& piece = object.Add<WorldV3BezierControlPointModel>();
  piece.a = {1, 0, 0};
  piece.b = {0, 1, 0};
  const auto points = piece.GetControlPoints();
  EXPECT_NEAR((points[1] - Vec3{10, 1, 0}).Length(), 0, 1e-4);
  EXPECT_NEAR((points[2] - Vec3{9, 0, 0}).Length(), 0, 1e-4);
}

TEST_F(SpareViews, ALandmarkGetsItsOwnMaterialsBack) {
  GameObject& object = Scenes::Active().AddObject("Tower");
  Renderer& tower = object.Add<Renderer>();
  const Ref<Material> roof = Material::Named("plain"), grey = Material::Named("plain fading");
  tower.SetMaterial(roof, 1);  // its first part has no material
  auto& landmark = object.Add<WorldV3LandmarkView>();
  landmark.meshRenderers = {nullptr, tower};
  landmark.lockedMaterial = grey;
  for (const bool isColored : {true, false, false, true}) {
    landmark.SetColored(isColored);
    EXPECT_EQ(tower.SharedMaterial(0), isColored ? nullptr : grey);
    EXPECT_EQ(tower.SharedMaterial(1), isColored ? roof : grey);
  }
}

TEST_F(SpareViews, OnlyOneMinimapExistsAndItLiesOverTheBanner) {
  Rect& area = Scenes::Active().AddObject("Canvas").Add<Canvas>().Area();
  const auto add = [&area]() -> Minimap& {
    GameObject& object = area.AddPanel("Minimap", Layout::At({0, 0}, {9, 9}, {30, 7})).Object();
    object.SetActive(false);
    Minimap& map = object.Add<Minimap>();
    map.mask = area.AddPanel("Mask", {}).Object();
    map.mask->SetActive(false);
    map.offsetBanner = 40;
    return map;
  };
  const Ref<Minimap> first = add(), second = add();
  for (const Ref<Minimap>& map : {first, second}) map->Initialize();
  Frames(0.02);
  EXPECT_TRUE(first && first->mask->IsActive());
  EXPECT_EQ(first->Get<Rect>()->Position(), (Vec2{30, 40}));
  EXPECT_FALSE(second);
  EXPECT_EQ(Minimap::Instance(), first);
}

}  // namespace
}  // namespace game
