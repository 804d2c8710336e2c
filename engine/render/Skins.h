#pragma once
#include <array>
#include <string>
#include <vector>

#include "base/Maths.h"
#include "base/Record.h"

namespace engine {
namespace gl {
struct Pixels;
}

// The looks of the ball, from assets/skins/looks.json. The index in that file is the material's "_Skin". The channels
// of a pattern (red, green, blue, alpha) show where the second to fifth paint cover the first. A mesh can give some of
// its parts, such as wings, another paint in place of the first; the sixth paint is only for such parts. Lists with a
// value for each paint have the same order.
struct Skin {
  int id = 0;  // the same in assets/tables/skins.json
  std::string name;
  std::string pattern;        // in assets/skins; empty: only the first paint
  std::string mesh = "ball";  // in assets/skins
  // "FFB21E"; "theme" and "band" are the colours that the level gives to the body and the stripe of the first skin;
  // "lighter 0.5" and "darker 0.3" change the colour of what the paint covers.
  std::vector<std::string> paints;
  std::vector<float> gloss;         // of each paint: 0 matt, 0.5 plastic, 1 metal
  std::vector<float> glow;          // of the second to fifth paint; below 0: only in fever, like embers
  std::vector<float> soft, relief;  // of the second to fifth paint: softness of its edge, and its height
  // The pattern (drift), and wings and spikes (flutter), swing to and fro. The first value is the distance, 1 for the
  // radius of the ball. The second is the speed: 6.28 for one swing per second.
  std::vector<float> drift;
  std::vector<float> flutter;
  float depth = 0;                // how deep the pattern lies below a clear surface: 0 to 1, the centre of the ball
  float clear = 0;                // 1: the first paint is glass
  float through = 0;              // light that shines through
  float sheen = 0;                // rainbow colours
  float rim = 0.55f;              // brightness of the ball's edge
  float burn = 0.93f, swell = 0;  // how much it glows and grows in fever
  float blur = 0;                 // of the pattern while the ball spins
  float squash = 1;               // multiplies how much the ball is flattened when it lands
  std::string turns;              // "upright": the ball does not spin
  std::vector<float> pose;        // rotation before the ball spins, and in the shop; in degrees
  // Colours of its splats and trail. "theme": those of the first skin, which follow the level; "ring": a deeper colour
  // of the rings.
  std::vector<std::string> splat;
  std::string trail;  // one of the "trails" in the same file; not used if `splat` is "theme"
  static const base::Record& Fields();

  // The data for skins.glsl: 16 kB in total, which fits on every phone. The renderer fills the last row.
  static constexpr int rows = 13, patternRow = 12, most = 78;
  using Numbers = std::array<std::array<float, 4>, rows>;
  Numbers ToNumbers() const;

  // Width and height of the patterns' pictures in pixels. A picture without transparency has no fifth paint.
  static constexpr int patternSize = 192;
  gl::Pixels ReadPattern() const;

  static const std::vector<Skin>& All();
  static std::vector<Skin> Read(const std::string& json);
};

}  // namespace engine
