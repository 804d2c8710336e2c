#pragma once

namespace game {

// Returns smooth two-dimensional noise from 0 to 1. It is 0.5 where both `x` and `y` are whole numbers.
float PerlinNoise(float x, float y);

}  // namespace game
