#pragma once
#include <vector>

#include "game/levels/LevelData.h"

// The gaps of rings as angles in world space, and the relation between the gaps of two rings.
namespace game {

std::vector<Arc> WorldGaps(const RingData& ring);
std::vector<Arc> RingGaps(const RingData* ring);  // empty if `ring` is null or ready-made
float MainGapCenter(const RingData& ring);        // world angle of the centre of the ring's widest gap

// Returns how many degrees of the lower ring's deadly pieces lie below gaps of the upper ring. Returns 0 if one of the
// rings is ready-made.
float RedBelow(const RingData& upper, const RingData& lower);

// True if the main gap of the lower ring is straight below that of the upper ring.
bool Aligned(const RingData& upper, const RingData& lower);
// Returns the direction in which the main gap turns from ring to ring: 1, -1, or 0 for no turn.
int FeverStep(const RingData& upper, const RingData& lower);

// CentreTurn compares the gaps of a ring that is turned by `rotation` with those of the ring above it. Returns the
// smallest turn from the centre of a gap above to the centre of a gap of this ring.
struct CentreTurnResult {
  float distance = 0;
  int direction = 0;  // 1, -1, or 0 for straight below
};
CentreTurnResult CentreTurn(const std::vector<Arc>& localGaps, float rotation, const std::vector<Arc>& above);

}  // namespace game
