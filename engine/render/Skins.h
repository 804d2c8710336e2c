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

// The looks of the ball, from assets/skins.json. Their order there is their number in the material's "_Skin". The
// channels of a pattern (red, green, blue, alpha) say where the second to fifth paint lie over the first one; a mesh
// can have parts with a paint of their own, the sixth among them. What is said for each paint is in this order.
struct Skin {
  int id = 0;  // the same in assets/tables/skins.json
  std::string name;
  std::string pattern;        // in assets/skins; none: only the first paint
  std::string mesh = "ball";  // the same
  // "FFB21E"; "theme" and "band" are colours of the level; "lighter 0.5" and "darker 0.3" change the paint below.
  std::vector<std::string> paints;
  std::vector<float> gloss;         // of each paint: 0 matt, 0.5 moulded, 1 metal
  std::vector<float> glow;          // of the second to fifth paint; below 0: only in fever, as embers
  std::vector<float> soft, relief;  // the same: how soft its edge is, how high it stands out
  std::vector<float> drift;         // the pattern flows: how far, how fast
  std::vector<float> flutter;       // wings and spikes: how far, how fast
  float depth = 0;                  // of the pattern below a clear surface
  float clear = 0;                  // 1: the first paint is glass
  float through = 0;                // light that comes through
  float sheen = 0;                  // rainbow
  float rim = 0.55f;                // how bright its edge is
  float burn = 0.93f, swell = 0;    // how much it does so in fever
  float blur = 0;                   // of the pattern while it spins
  float squash = 1;                 // how much it gives way when it lands
  std::string turns;                // "upright": it does not spin
  std::vector<float> pose;          // in which the shop shows it, in degrees
  std::vector<std::string> splat;   // colours of its splats and its trail; "theme" and "ring" are the level's
  std::string trail;                // one of the "trails" in the same file
  static const base::Record& Fields();

  // As skins.glsl has them: together 16 kB, which every phone can take. The last row is the renderer's.
  static constexpr int rows = 13, patternRow = 12, most = 78;
  using Numbers = std::array<std::array<float, 4>, rows>;
  Numbers ToNumbers() const;

  // A picture without transparency has no fifth paint.
  static constexpr int patternSize = 192;
  gl::Pixels ReadPattern() const;

  static const std::vector<Skin>& All();
  static std::vector<Skin> Read(const std::string& json);
};

}  // namespace engine
