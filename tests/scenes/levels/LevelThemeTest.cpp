// The colours of boss, bonus and mission levels.
#include <gtest/gtest.h>

#include "base/MainThread.h"
#include "engine/Loop.h"
#include "engine/render/Material.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "game/run/tower/ThemeManager.h"
#include "scenes/levels/Levels.h"
#include "tests/scenes/Contrast.h"

namespace game {
namespace {

class LevelThemeTest : public testing::Test {
 protected:
  LevelThemeTest() {
    MainThread::Adopt();
    GameObject& object = Scenes::Active().AddObject("Themes");
    themes_ = object.Add<ThemeManager>();
    themes_->bgPlaneMat = Material::Named("sky");
    themes_->platformMat = Material::Named("ring");
    themes_->dangerMat = Material::Named("danger");
  }
  ~LevelThemeTest() override { Loop::Quit(); }
  static Color ColourOf(const char* material, const char* property) {
    return Material::Named(material).Color(property);
  }
  Ref<ThemeManager> themes_;
};

TEST_F(LevelThemeTest, ColourTheSkyAndKeepRingsAndDangerVisible) {
  const ColorThemeConfig& config = scenes::LevelThemes();
  for (const auto* list : {&config.BossThemes, &config.AsmrThemes, &config.MissionThemes}) {
    ASSERT_FALSE(list->empty());
    for (const ColorTheme* theme : *list) {
      themes_->SetColorTheme(theme);
      themes_->ApplyColorsNow();
      EXPECT_EQ(ColourOf("sky", "_TopColor"), theme->bgColor.mid) << theme->name;
      EXPECT_EQ(ColourOf("sky", "_BottomColor"), theme->bgColor.main) << theme->name;
      const Color ring = ColourOf("ring", "_MidColor");
      EXPECT_GE(Contrast(ring, ColourOf("danger", "_MidColor")), 3.95f) << theme->name;
      EXPECT_GE(DifferenceOfRing(ring, theme->baseColor.mid, theme->bgColor.main), leastDifferenceOfRings)
          << theme->name;
    }
  }
}

}  // namespace
}  // namespace game
