#pragma once
#include "base/Maths.h"

namespace scenes {

// The way of the levels over the map: along +Z, winding from side to side. It comes again every ten levels.
inline constexpr float levelSpacing = 3;  // along Z
float PathX(int level);                   // of a level, counted from 0

// A place on the way, in levels: 2.5 is half-way between levels 2 and 3. Level 0 lies at Z 0.
base::Vec3 PathAt(float level);
base::Vec3 PathDirection(float level);

// Where chests stand: beside a level, toward the middle of its island.
inline constexpr base::Vec3 besideLevel{2.15f, 0,
                                        -0.35f};  // seen from levels on the left; X turns round for the others
base::Vec3 BesideLevel(int level, base::Vec3 from = besideLevel);
// There neither the ball one level below nor the name of the level one above hides them.
inline constexpr base::Vec3 bonusBesideLevel{3.55f, 0, 0}, bossBesideLevel{2.15f, 0, 0.6f};

}  // namespace scenes
