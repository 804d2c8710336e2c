#pragma once
#include <string>
#include <vector>

#include "base/Gradient.h"
#include "base/Record.h"
#include "engine/scene/Template.h"
#include "game/Game.h"

namespace game {

// As the materials have them: in the shadow, in the light, the highlight.
struct ColorSet {
  Color main, mid, spec;
};

// What a level can change about the looks of the tower. Authored once, lives as long as the game.
struct ColorTheme {
  std::string name;
  bool useBackgroundImage = false;
  Ref<Material> backgroundMat;
  bool useGradient = false;  // over the rings of bonus levels, from top to bottom
  Gradient gradient;
  ColorSet bgColor, baseColor, mcColor, platformColor, dangerColor;
  bool usePillarMat = false;
  Ref<Material> pillarMat;
  Template playerSkin;  // what the ball wears meanwhile

  static void Add(const ColorTheme& theme);                 // so that levels can name it
  static const ColorTheme* Named(const std::string& name);  // logs and gives null when there is none
};
const base::FieldType& FieldTypeOf(const ColorTheme* const*);  // in records: its name

struct ColorThemeConfig {
  std::vector<const ColorTheme*> AsmrThemes, BossThemes, MissionThemes;
};

}  // namespace game
