#pragma once
#include <vector>

#include "game/levels/LevelData.h"

// Where the gaps of a ring stand in the world, and how two rings lie to each other.
namespace game {

std::vector<Arc> WorldGaps(const RingData& ring);
std::vector<Arc> RingGaps(const RingData* ring);  // none for null and for ready-made rings
float MainGapCenter(const RingData& ring);        // of the widest one, in the world

// Degrees of deadly pieces that lie open below the gaps of the ring above; 0 when one of the two is ready-made.
float RedBelow(const RingData& upper, const RingData& lower);

bool Aligned(const RingData& upper, const RingData& lower);   // the main gaps lie below each other
int FeverStep(const RingData& upper, const RingData& lower);  // the way the main gap turns: 1, -1, or 0 for neither

// From the nearest gap above to one of these gaps, once their ring is turned so far.
struct CentreTurnResult {
  float distance = 0;
  int direction = 0;  // 1, -1, or 0 for straight below
};
CentreTurnResult CentreTurn(const std::vector<Arc>& localGaps, float rotation, const std::vector<Arc>& above);

}  // namespace game
