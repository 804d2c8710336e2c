/*
 * Works out the difficulty of each ring of a request and lists its record fields.
 */
#include "game/levels/making/LevelRequest.h"

#include <algorithm>

namespace game {
RECORD_FIELDS(LevelRequest, ringCount, difficulty, useCurve, curve, seed, spacing, include, spikes, overrideFever,
              feverWindows, feverLength, feverDifficulty)

float LevelRequest::DifficultyAt(int ring) const {
  // A single ring would make the divisor below zero.
  if (!useCurve || ringCount <= 1) return difficulty;
  const float place = static_cast<float>(ring) / static_cast<float>(ringCount - 1);
  // With the default curve and difficulty 0.3, ring 12 of 25 gets 0.3 * 0.75 = 0.225.
  return std::clamp(difficulty * curve.At(place), 0.0f, 1.0f);
}

}  // namespace game
