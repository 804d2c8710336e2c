// The colours of boss, bonus and mission levels.
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/levels/ThemeManager.h"
#include "scenes/levels/LevelThemes.h"

namespace game {
namespace {

// As eyes see it.
float Brightness(Color color) {
  const auto linear = [](float part) {
    return part <= 0.04f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
  };
  return 0.2126f * linear(color.r) + 0.7152f * linear(color.g) + 0.0722f * linear(color.b);
}

class LevelThemeTest : public testing::Test {
 protected:
  LevelThemeTest() {
    MainThread::Adopt();
    GameObject& object = Scenes::Active().AddObject("Themes");
    themes = object.Add<ThemeManager>();
    themes->bgPlaneMat = Material::Named("sky");
    themes->platformMat = Material::Named("ring");
    themes->dangerMat = Material::Named("danger");
  }
  ~LevelThemeTest() override { Loop::Quit(); }
  static Color ColourOf(const char* material, const char* property) {
    return Material::Named(material).Color(property);
  }
  Ref<ThemeManager> themes;
};

TEST_F(LevelThemeTest, ColourTheSkyAndLetDangerStandOut) {
  const ColorThemeConfig& config = scenes::LevelThemes();
  for (const auto* list : {&config.BossThemes, &config.AsmrThemes, &config.MissionThemes}) {
    ASSERT_FALSE(list->empty());
    for (const ColorTheme* theme : *list) {
      themes->SetColorTheme(theme);
      themes->ApplyColorsNow();
      EXPECT_EQ(ColourOf("sky", "_TopColor"), theme->bgColor.mid) << theme->name;
      EXPECT_EQ(ColourOf("sky", "_BottomColor"), theme->bgColor.main) << theme->name;
      const float ring = Brightness(ColourOf("ring", "_MidColor")),
                  danger = Brightness(ColourOf("danger", "_MidColor"));
      EXPECT_GE((ring + 0.05f) / (danger + 0.05f), 3.95f) << theme->name;
    }
  }
}

}  // namespace
}  // namespace game
