// The colours of levels, as the scene has them.
#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/config/LookConfigs.h"
#include "game/levels/ThemeManager.h"
#include "game/tower/Base.h"
#include "game/tower/colorSchemen.h"
#include "scenes/gameplay/Colours.h"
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

TEST_F(ColourTest, DangerIsAlwaysMuchDarkerThanItsRing) {
  const colorSchemen& colours = AddColours(0);
  for (const ColorSchemeAsset* scheme : colours.colorSchemes().schemes) {
    EXPECT_GE(Contrast(scheme->platform.Mid, scheme->badass.Mid), 3.95f) << scheme->name;
  }
}

TEST_F(ColourTest, LevelsGoThroughTheSchemesAndBeginAgain) {
  colorSchemen& colours = AddColours(61);
  const ColorSchemeAsset& second = *colours.colorSchemes()[1];
  EXPECT_EQ(colours.GetCurrentColorScheme(), &second);
  EXPECT_EQ(ColourOf("ring"), second.platform.Mid);
  EXPECT_EQ(ColourOf("danger", "_ColorMain"), second.badass.Main);
  EXPECT_EQ(ColourOf("sky", "_TopColor"), second.background.Mid);
  EXPECT_EQ(ColourOf("sky", "_BottomColor"), second.background.Main);

  colours.ApplyColorScheme(*colours.colorSchemes()[2], false, 0.5f);
  Loop::RunFrame(0.2);
  EXPECT_NE(ColourOf("ring"), colours.colorSchemes()[2]->platform.Mid) << "it fades";
  colours.CompleteSchemeTweens();
  EXPECT_EQ(ColourOf("ring"), colours.colorSchemes()[2]->platform.Mid);

  Base::SetCurrentLevel(3);
  colours.ResetForNewLevel();
  EXPECT_EQ(ColourOf("ring"), colours.colorSchemes()[3]->platform.Mid);

  Base::SetCurrentLevel(-1);  // a damaged save
  colours.ResetForNewLevel();
  EXPECT_EQ(ColourOf("ring"), colours.colorSchemes()[0]->platform.Mid);
}

TEST_F(ColourTest, AnUnknownCollectionGivesTheFirst) {
  const ConfigOverride wrong(ColorSchemesConfig{.colorSchemeIndex = 99});
  const LogCapture log;
  const colorSchemen& colours = AddColours(0);
  EXPECT_EQ(&colours.colorSchemes(), (*colours.colorSchemePool)[0]);
  EXPECT_TRUE(log.Has("'99' but only 5"));
}

TEST_F(ColourTest, TheBallGlowsInFeverAndGetsItsColourBack) {
  colorSchemen& colours = AddColours(1);
  const Color before = ColourOf("ball");
  colours.GlowOn(FeverTypes::Default);
  EXPECT_EQ(ColourOf("ball"), colours.mcRefSuper->Color("_MidColor"));
  colours.GlowOn(FeverTypes::Gold);  // it glows already
  EXPECT_EQ(ColourOf("ball"), colours.mcRefSuper->Color("_MidColor"));
  colours.GlowOff();
  EXPECT_EQ(ColourOf("ball"), before);
}

TEST_F(ColourTest, ThemesOfSpecialLevelsColourSplatsAtOnceAndTheBallAfterAFever) {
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
