#pragma once
#include "base/Maths.h"

namespace scenes {

// The path of the levels over the map: along +Z, winding from side to side. Repeats every ten levels.
inline constexpr float levelSpacing = 3;  // along Z
float PathX(int level);                   // `level` counts from 0

// A place on the path, in levels: 2.5 is half-way between levels 2 and 3. Level 0 is at Z = 0.
base::Vec3 PathAt(float level);
base::Vec3 PathDirection(float level);

// The place of chests: beside a level, towards the middle of its island.
inline constexpr base::Vec3 besideLevel{2.15f, 0, -0.35f};  // for levels on the left; X is negated for others
base::Vec3 BesideLevel(int level, base::Vec3 from = besideLevel);
// Values for the parameter `from` of BesideLevel: the places of platforms that lead to bonus and boss levels. There,
// neither the ball on the level below nor the name of the level above hides the platform.
inline constexpr base::Vec3 bonusBesideLevel{3.55f, 0, 0}, bossBesideLevel{2.15f, 0, 0.6f};

}  // namespace scenes
