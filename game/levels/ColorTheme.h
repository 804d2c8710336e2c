#pragma once
#include <string>
#include <vector>

#include "base/Gradient.h"
#include "base/Record.h"
#include "engine/scene/Template.h"
#include "game/Game.h"

namespace game {

// As in the materials: in the shadow, in the light, the highlight.
struct ColorSet {
  Color main, mid, spec;
};

// What a level can change about the look of the tower. Authored once, lives as long as the game.
struct ColorTheme {
  std::string name;
  bool useBackgroundImage = false;
  Ref<Material> backgroundMat;
  bool useGradient = false;  // over the rings of bonus levels, from top to bottom
  Gradient gradient;
  ColorSet bgColor, baseColor, mcColor, platformColor, dangerColor;
  bool usePillarMat = false;
  Ref<Material> pillarMat;
  Template playerSkin;  // the ball's skin during the level

  static void Add(const ColorTheme& theme);                 // lets levels refer to it by name
  static const ColorTheme* Named(const std::string& name);  // logs and returns null if there is none
};
const base::FieldType& FieldTypeOf(const ColorTheme* const*);  // stored in records as its name

struct ColorThemeConfig {
  std::vector<const ColorTheme*> AsmrThemes, BossThemes, MissionThemes;
};

}  // namespace game
