#pragma once
#include <string>
#include <vector>

#include "base/Gradient.h"
#include "base/Record.h"
#include "engine/scene/Template.h"
#include "game/common/Game.h"

namespace game {

// The colours of a material: in the shadow, in the light, and of the highlight.
struct ColorSet {
  Color main, mid, spec;
};

// How a level can change the looks of the tower. Created once, lives as long as the game.
struct ColorTheme {
  std::string name;
  bool useBackgroundImage = false;
  Ref<Material> backgroundMat;
  bool useGradient = false;  // colours the rings of bonus levels from top to bottom
  Gradient gradient;
  ColorSet bgColor, baseColor, mcColor, platformColor, dangerColor;
  bool usePillarMat = false;
  Ref<Material> pillarMat;
  Template playerSkin;  // the ball's skin during the level

  static void Add(const ColorTheme& theme);                 // lets levels refer to the theme by its name
  static const ColorTheme* Named(const std::string& name);  // returns null and logs an error if there is no such theme
};
const base::FieldType& FieldTypeOf(const ColorTheme* const*);  // stored in records as its name

struct ColorThemeConfig {
  std::vector<const ColorTheme*> AsmrThemes, BossThemes, MissionThemes;
};

}  // namespace game
