#pragma once
#include <bitset>
#include <optional>
#include <vector>

#include "engine/scene/Template.h"
#include "game/common/Game.h"
#include "game/levels/difficulty/BallModel.h"

namespace game {
struct LevelData;
struct RingData;

// One flag for each degree around the tower.
using AngleSet = std::bitset<360>;

// Whether and how the ball can pass one ring.
struct RingCheck {
  bool reachable = false;     // the ball can get through
  bool opaque = false;        // a ready-made ring, whose gaps are unknown
  Template prefab;            // the ready-made ring
  float turnNeeded = 0;       // least turn from an exit of the ring above to an exit here, in degrees; -1: no exit here
  float gapSlack = 0;         // how much wider the narrowest gap is than the ball, in degrees
  float exitArc = 0;          // degrees of all exits
  bool trapUnderGap = false;  // something deadly lies under an exit of the ring above
  float redShare = 0;         // deadly degrees, as a share of all solid degrees
  AngleSet exits;             // angles at which the ball can fall through
  AngleSet nextArrivals;      // angles at which the ball can then be above the next ring
};

struct LevelCheck {
  bool beatable = false;
  int firstFailingRing = -1;
  std::vector<RingCheck> rings;
};

// Goes down a level and checks for each ring whether the ball can pass it. For each ring, call CheckRing, then Accept
// with its result.
class LevelDataValidator {
 public:
  explicit LevelDataValidator(const BallModel& model) : ball_(model) { arrivals_.set(); }
  static LevelCheck Check(const LevelData& level, const BallModel& ball);

  RingCheck CheckRing(const RingData& ring) const;
  void Accept(const RingCheck& check);
  // True if the ball could pass `below` after `candidate`.
  bool NextReachable(const RingCheck& candidate, const RingData& below) const;

 private:
  BallModel ball_;
  AngleSet arrivals_;
  std::optional<AngleSet> previousExits_;
};

}  // namespace game
