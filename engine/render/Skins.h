#pragma once
#include <array>
#include <string>
#include <vector>

#include "base/Maths.h"
#include "base/Record.h"

namespace engine {

// The looks of the ball, from assets/skins.json. Their order there is their number in the material's "_Skin".
struct Skin {
  int id = 0;
  std::string name;
  std::string pattern;        // in assets/skins; none: plain paints
  std::string mesh = "ball";  // the same
  std::vector<std::string> paints;
  std::vector<float> gloss, glow, soft, relief, drift, flutter;
  float depth = 0, clear = 0, through = 0, sheen = 0, rim = 0.55f, burn = 0.93f, swell = 0, blur = 0;
  float squash = 1;         // how much it gives way when it lands
  std::string turns;        // "upright": it does not spin
  std::vector<float> pose;  // in which the shop shows it
  std::vector<std::string> splat;
  std::string trail;
  static const base::Record& Fields();

  static constexpr int rows = 13, patternRow = 12, most = 40;  // the last row is the renderer's
  using Numbers = std::array<std::array<float, 4>, rows>;      // as skins.glsl has them
  Numbers ToNumbers() const;

  static const std::vector<Skin>& All();
};

}  // namespace engine
