#pragma once
#include <vector>

#include "base/Curve.h"
#include "base/Record.h"
#include "game/levels/making/FeatureRule.h"

namespace game {

// The wanted properties of a generated level.
struct LevelRequest {
  int ringCount = 25;
  float difficulty = 0.3f;  // 0 to 1
  bool useCurve = false;
  Curve curve = Curve::Linear(0, 0.5f, 1, 1);  // multiplies the difficulty, from the first ring to the last
  int seed = 1;
  float spacing = 15;
  std::vector<FeatureKind> include = {};  // allows these special rings and pieces, and no others
  bool spikes = true;                     // allows deadly pieces
  // True: these three values replace those of LevelDataGeneratorSettings, which explains them.
  bool overrideFever = false;
  int feverWindows = 1;
  int feverLength = 3;
  float feverDifficulty = 0.1f;

  float DifficultyAt(int ring) const;
  static const base::Record& Fields();
};

}  // namespace game
