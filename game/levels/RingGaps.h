#pragma once
#include <vector>

#include "game/levels/LevelData.h"

// Where the gaps of a ring are in the world, and how two rings lie relative to each other.
namespace game {

std::vector<Arc> WorldGaps(const RingData& ring);
std::vector<Arc> RingGaps(const RingData* ring);  // empty for null and for ready-made rings
float MainGapCenter(const RingData& ring);        // centre of the widest gap, in the world

// Degrees of deadly pieces that lie open below the gaps of the ring above. Returns 0 if one of the rings is ready-made.
float RedBelow(const RingData& upper, const RingData& lower);

// True if the main gap of one ring is below that of the other.
bool Aligned(const RingData& upper, const RingData& lower);
// Direction in which the main gap turns: 1, -1, or 0 for neither.
int FeverStep(const RingData& upper, const RingData& lower);

// The turn from the nearest gap above to one of these gaps, with their ring turned by the given angle.
struct CentreTurnResult {
  float distance = 0;
  int direction = 0;  // 1, -1, or 0 for straight below
};
CentreTurnResult CentreTurn(const std::vector<Arc>& localGaps, float rotation, const std::vector<Arc>& above);

}  // namespace game
