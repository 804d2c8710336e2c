#pragma once
#include "base/Record.h"

namespace game {

// The kind of a ring, for analytics. Rings of the kind `Group` also break differently: to both sides.
enum class PlatformType {
  Begin = 0,
  Easy = 1,
  Mid = 2,
  Hard = 3,
  Asmr = 4,
  Boss = 5,
  Special = 6,
  Glass = 7,
  Moving = 8,
  Flipping = 9,
  Turning = 10,
  Switch = 11,
  Screw = 12,
  Magnetic = 13,
  InOut = 14,
  Group = 15,
  Generated = 16,
};
const base::EnumNames& NamesOf(PlatformType);

}  // namespace game
