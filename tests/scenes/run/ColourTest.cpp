// The colours of levels in the gameplay scene.
#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/platform/Device.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "game/common/config/LookConfigs.h"
#include "game/run/ball/PlayerPowerUpSystem.h"
#include "game/run/tower/Base.h"
#include "game/run/tower/ThemeManager.h"
#include "game/run/tower/colorSchemen.h"
#include "scenes/run/Colours.h"
#include "tests/scenes/Contrast.h"

namespace game {
namespace {

class ColourTest : public testing::Test {
 protected:
  ColourTest() { MainThread::Adopt(); }
  ~ColourTest() override {
    Loop::Quit();
    Base::SetCurrentLevel(0);
  }
  static colorSchemen& AddColours(int level) {
    Base::SetCurrentLevel(level);
    colorSchemen& colours = scenes::AddColours(Scenes::Active());
    Loop::RunFrame(0.01);
    return colours;
  }
  static Color ColourOf(const char* material, const char* property = "_MidColor") {
    return Material::Named(material).Color(property);
  }
};

TEST_F(ColourTest, DeadlyPiecesAreMuchDarkerThanTheirRing) {
  const colorSchemen& colours = AddColours(0);
  for (const ColorSchemeAsset* scheme : colours.colorSchemes().schemes) {
    EXPECT_GE(Contrast(scheme->platform.Mid, scheme->badass.Mid), 3.95f) << scheme->name;
  }
}

TEST_F(ColourTest, RingsStandOutFromColumnSkyAndClouds) {
  const colorSchemen& colours = AddColours(0);
  for (const ColorSchemeAsset* scheme : colours.colorSchemes().schemes) {
    const float difference = DifferenceOfRing(scheme->platform.Mid, scheme->tower.Mid, scheme->background.Main);
    EXPECT_GE(difference, leastDifferenceOfRings) << scheme->name;
  }
}

TEST_F(ColourTest, TheBallStandsOutFromTheColumnForEverybody) {
  constexpr float least = 7.5f;
  const colorSchemen& colours = AddColours(0);
  for (const ColorSchemeAsset* scheme : colours.colorSchemes().schemes) {
    EXPECT_GE(DifferenceForEverybody(scheme->mc.Mid, scheme->tower.Mid), least) << scheme->name;
  }
}

TEST_F(ColourTest, LevelsUseTheColourSchemesInTurn) {
  colorSchemen& colours = AddColours(61);
  const ColorSchemeAsset& second = *colours.colorSchemes()[1];
  EXPECT_EQ(colours.GetCurrentColorScheme(), &second);
  EXPECT_EQ(ColourOf("ring"), second.platform.Mid);
  EXPECT_EQ(ColourOf("danger", "_ColorMain"), second.badass.Main);
  EXPECT_EQ(ColourOf("sky", "_TopColor"), second.background.Mid);
  EXPECT_EQ(ColourOf("sky", "_BottomColor"), second.background.Main);

  colours.ApplyColorScheme(*colours.colorSchemes()[2], false, 0.5f);
  Loop::RunFrame(0.2);
  EXPECT_NE(ColourOf("ring"), colours.colorSchemes()[2]->platform.Mid) << "the colour must change gradually";
  colours.CompleteSchemeTweens();
  EXPECT_EQ(ColourOf("ring"), colours.colorSchemes()[2]->platform.Mid);

  Base::SetCurrentLevel(3);
  colours.ResetForNewLevel();
  EXPECT_EQ(ColourOf("ring"), colours.colorSchemes()[3]->platform.Mid);

  Base::SetCurrentLevel(-1);  // a damaged save
  colours.ResetForNewLevel();
  EXPECT_EQ(ColourOf("ring"), colours.colorSchemes()[0]->platform.Mid);
}

TEST_F(ColourTest, AnUnknownSchemeCollectionMeansTheFirst) {
  const ConfigOverride wrong(ColorSchemesConfig{.colorSchemeIndex = 99});
  const LogCapture log;
  const colorSchemen& colours = AddColours(0);
  EXPECT_EQ(&colours.colorSchemes(), (*colours.colorSchemePool)[0]);
  EXPECT_TRUE(log.Has("'99' but only 9"));
}

TEST_F(ColourTest, LaterCollectionsHaveASkyThatFollowsTheBall) {
  struct Case {
    int collection, from;
    bool isCurrent, follows;
  };
  for (const Case& one : {Case{5, 6, false, false}, Case{7, 6, true, false}, Case{8, 6, true, true},
                          Case{8, 9, false, true}, Case{99, 6, false, false}}) {
    const ConfigOverride chosen(ColorSchemesConfig{.colorSchemeIndex = one.collection});
    colorSchemen& colours = AddColours(0);
    colours.currentBackgroundFromIndex = one.from;
    Material& legacy = Material::Named("sky").Copy("legacy");
    Material& current = Material::Named("sky").Copy("current");
    legacy.SetNumber("_LevelProgress", 0.9f);
    legacy.SetColor("_TopColor", Color::White);
    colours.backgroundRef = Material::Named("sky").Copy("test");
    colours.legacyBackgroundTemplate = legacy;
    colours.currentBackgroundTemplate = Material::Named("plain");
    colours.ResetForNewLevel();
    EXPECT_EQ(colours.backgroundRef->ShaderName() == "Plain", one.isCurrent) << one.collection;
    colours.currentBackgroundTemplate = current;
    colours.ResetForNewLevel();
    EXPECT_EQ(colours.backgroundRef->Number("_LevelProgress"), 0);
    EXPECT_EQ(colours.backgroundRef->Number("_HorizontalGradient"), one.follows ? 1 : 0) << one.collection;
    colours.Object().Destroy();
    Loop::RunFrame(0.01);
  }
}

TEST_F(ColourTest, GraphicsSettingsReachTheMaterials) {
  const ConfigOverride flat(
      ImprovedGraphicsConfig{.FlatShadingEnabled = true, .FlatShadingShininess = 30, .BgGradientRange = 0.5f});
  const float before = Material::Named("ring").Number("_Gloss");
  AddColours(0);
  const bool wantsFlat = Config<ImprovedGraphicsConfig>().UseFlatShading();
  EXPECT_EQ(Material::Named("danger").Number("_Shininess") == 30, wantsFlat);
  EXPECT_EQ(Material::Named("sky").Number("_GradientRange"), 0.5f);
  for (const char* name : {"ring", "danger", "trunk", "trunk fading"})
    Material::Named(name).SetNumber("_Gloss", before);
}

TEST_F(ColourTest, TheSunsAngleDependsOnShadowsAndTheSpeedOfTheDevice) {
  Device::Pretend("en", true);  // 8 GB, 8 cores with 2.8 GHz
  const struct {
    const char* what;
    KWZAutoQualitySettingsConfig config;
    bool turns, leavesItsParent;
  } cases[] = {{"usually", {}, false, false},
               {"shadows", {.AdaptiveShadows = true}, true, true},
               {"little memory", {.AdaptiveShadows = true, .MinRamMB = 8193}, false, false},
               {"few cores", {.AdaptiveShadows = true, .MinCores = 9}, false, false},
               {"slow cores", {.AdaptiveShadows = true, .MinCpuGhz = 2.9f}, false, false},
               {"only the angle", {.MinCores = 9, .DetachShadowLight = false, .ForceLightAngle = true}, true, false},
               {"half an angle", {.ShadowLightEuler = {50, 330}, .ForceLightAngle = true}, false, true}};
  for (const auto& [what, config, turns, leavesItsParent] : cases) {
    const ConfigOverride tuned(config);
    GameObject& camera = Scenes::Active().AddObject("Camera", {.rotation = Rotation::Yaw(90)});
    Light& sun = camera.AddChild("Sun").Add<Light>();
    colorSchemen& colours = scenes::AddColours(Scenes::Active());
    colours.dLight = sun;
    for (int frame = 0; frame < 3; ++frame) Loop::RunFrame(0.01);
    const Vec3 expected = (turns ? Rotation::Euler(50, 330, 0) : Rotation::Yaw(90)) * Vec3::Forward;
    EXPECT_LT((sun.Place().Forward() - expected).Length(), 0.01f) << what;
    EXPECT_EQ(sun.Place().Parent() == nullptr, leavesItsParent) << what;
    sun.Object().Destroy();
    camera.Destroy();
    colours.Object().Destroy();
    Loop::RunFrame(0.01);
  }
}

TEST_F(ColourTest, TheBallGlowsInFeverAndGetsItsColourBack) {
  colorSchemen& colours = AddColours(1);
  const Color before = ColourOf("ball");
  colours.GlowOn(FeverTypes::Default);
  EXPECT_EQ(ColourOf("ball"), colours.mcRefSuper->Color("_MidColor"));
  colours.GlowOn(FeverTypes::Gold);  // it already glows
  EXPECT_EQ(ColourOf("ball"), colours.mcRefSuper->Color("_MidColor"));
  colours.GlowOff();
  EXPECT_EQ(ColourOf("ball"), before);
}

TEST_F(ColourTest, ALevelThemeColoursSplatsAtOnceAndTheBallAfterAFever) {
  colorSchemen& colours = AddColours(1);
  ThemeManager& themes = Scenes::Active().AddObject("Themes").Add<ThemeManager>();
  ColorTheme theme;
  theme.mcColor = {{0.5f, 0, 0}, {1, 0, 0}, {1, 0.5f, 0.5f}};
  themes.SetColorTheme(&theme);
  EXPECT_EQ(colours.GetSplashColor(), theme.mcColor.mid);
  colours.GlowOn(FeverTypes::Default);
  EXPECT_EQ(colours.GetSplashColor(), ColourOf("ball")) << "fire";
  colours.GlowOff();
  EXPECT_EQ(ColourOf("ball"), theme.mcColor.mid);
  themes.PrepareForNewLevel();
  colours.ResetForNewLevel();
  EXPECT_EQ(colours.GetSplashColor(), ColourOf("ball"));
}

}  // namespace
}  // namespace game
