// Levels with colours of their own.
#include "TowerTest.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/levels/ASMRPlatform.h"
#include "game/levels/ThemeManager.h"

namespace game {
namespace {

ColorSet Colours(float red) { return {{red, 0, 0, 1}, {red, 1, 0, 1}, {red, 0, 1, 1}}; }

class ThemeTest : public TowerTest {
 protected:
  ThemeTest() {
    GameObject& object = Scenes::Active().AddObject("Themes");
    object.SetActive(false);
    themes = object.Add<ThemeManager>();
    themes->bg = object.AddChild("Sky").Add<Renderer>();
    themes->bg->SetMaterial(usualSky);
    themes->platformMat = ring;
    themes->bgPlaneMat = usualSky;
    themes->bossRibbon = object.AddChild("Ribbon");
    themes->bossRibbon->SetActive(false);
    themes->progressBar = object.AddChild("Progress");
    object.SetActive(true);
    for (std::size_t i = 0; i < std::size(made); ++i) {
      made[i].platformColor = Colours(static_cast<float>(i + 1) / 10);
      made[i].bgColor = Colours(0.9f);
      list.push_back(&made[i]);
    }
  }
  ~ThemeTest() override {
    for (Material* material : {&ring, &usualSky, &otherSky}) material->Destroy();
  }
  static void Run(double seconds) {
    for (double time = 0; time < seconds; time += 0.01) Loop::RunFrame(0.01);
  }

  Material& ring = Material::Named("ring").Copy("themed ring");
  Material& usualSky = Material::Named("ring").Copy("usual sky");
  Material& otherSky = Material::Named("ring").Copy("other sky");
  ColorTheme made[3];
  std::vector<const ColorTheme*> list;
  Ref<ThemeManager> themes;
};

TEST_F(ThemeTest, ColoursTheTowerAMomentLater) {
  tower->Object().SetActive(false);  // it would build a level
  themes->SelectColorTheme(7, list, LevelType::BOSS, true);
  EXPECT_EQ(themes->colorTheme, &made[1]);
  EXPECT_TRUE(themes->used);
  EXPECT_NE(ring.Color("_ColorMain"), made[1].platformColor.main);
  Run(0.15);
  EXPECT_EQ(ring.Color("_ColorMain"), made[1].platformColor.main);
  EXPECT_EQ(ring.Color("_MidColor"), themes->GetPlatformColor());
  EXPECT_EQ(usualSky.Color("_SpecColor"), made[1].bgColor.spec);

  themes->SetColorTheme(&made[2]);
  themes->ApplyColorsNow();
  EXPECT_EQ(ring.Color("_ColorMain"), made[2].platformColor.main);
}

TEST_F(ThemeTest, BossLevelsShowTheirRibbonEvenWithoutAnyTheme) {
  themes->SelectColorTheme(2, {}, LevelType::BOSS, true);
  EXPECT_TRUE(themes->bossRibbon->IsActive());
  EXPECT_FALSE(themes->progressBar->IsActive());
  themes->PrepareForNewLevel();
  EXPECT_FALSE(themes->bossRibbon->IsActive());
  EXPECT_TRUE(themes->progressBar->IsActive());
}

TEST_F(ThemeTest, NextLevelGetsTheUsualSkyBack) {
  made[0].useBackgroundImage = true;
  made[0].backgroundMat = otherSky;
  themes->SetColorTheme(&made[0]);
  EXPECT_EQ(themes->bg->SharedMaterial(), Ref<Material>(otherSky));
  themes->PrepareForNewLevel();
  EXPECT_EQ(themes->bg->SharedMaterial(), Ref<Material>(usualSky));
  EXPECT_EQ(themes->colorTheme, nullptr);
}

TEST_F(ThemeTest, RingsOfBonusLevelsTakeTheirPlaceInAGradient) {
  made[0].useGradient = true;
  made[0].gradient = Gradient({{0, Color::Black}, {1, {1, 0.5f, 0, 1}}});
  std::vector<Ref<Renderer>> looks;
  for (int i = 0; i < 3; ++i) {
    GameObject& object = Scenes::Active().AddObject("Ring");
    looks.push_back(object.Add<Renderer>());
    object.Add<ASMRPlatform>().meshes = {looks.back(), nullptr};
    tower->platforms.push_back(object);
  }
  themes->SetColorTheme(&made[0]);
  EXPECT_EQ(looks[0]->overrides.Color("_SpecColor"), (Color{0.5f, 0.25f, 0, 1}));
  EXPECT_EQ(looks[1]->overrides.Color("_MidColor"), (Color{1.5f, 0.75f, 0, 1.5f}));
  EXPECT_EQ(looks[1]->overrides.Color("_ColorMain"), (Color{0.55f, 0.275f, 0, 0.55f}));
  EXPECT_TRUE(looks[2]->overrides.IsEmpty()) << "the finish";
}

}  // namespace
}  // namespace game
