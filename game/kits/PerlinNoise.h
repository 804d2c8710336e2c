#pragma once

namespace game {

// Smooth noise in the plane, from 0 to 1; 0.5 at whole numbers.
float PerlinNoise(float x, float y);

}  // namespace game
