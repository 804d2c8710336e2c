#pragma once
#include <bitset>
#include <optional>
#include <vector>

#include "engine/scene/Template.h"
#include "game/Game.h"
#include "game/levels/BallModel.h"

namespace game {
struct LevelData;
struct RingData;

// One flag for each degree round the tower.
using AngleSet = std::bitset<360>;

// How the ball gets through one ring.
struct RingCheck {
  bool reachable = false;     // it can get through
  bool opaque = false;        // a ready-made ring, about which nothing more is known
  Template prefab;            // that ring
  float turnNeeded = 0;       // degrees from where it arrives to the nearest way out; -1 when there is none
  float gapSlack = 0;         // degrees that the narrowest gap is wider than the ball
  float exitArc = 0;          // degrees of all ways out
  bool trapUnderGap = false;  // something deadly lies under a way out of the ring above
  float redShare = 0;         // of the solid parts
  AngleSet exits;             // where it can fall through
  AngleSet nextArrivals;      // where it can then be over the next ring
};

struct LevelCheck {
  bool beatable = false;
  int firstFailingRing = -1;
  std::vector<RingCheck> rings;
};

// Goes down a level and tells of each ring whether the ball can get through: CheckRing, then Accept its check, then the
// next ring.
class LevelDataValidator {
 public:
  explicit LevelDataValidator(const BallModel& model) : ball_(model) { arrivals_.set(); }
  static LevelCheck Check(const LevelData& level, const BallModel& ball);

  RingCheck CheckRing(const RingData& ring) const;
  void Accept(const RingCheck& check);
  bool NextReachable(const RingCheck& candidate, const RingData& below) const;  // if that ring is accepted

 private:
  BallModel ball_;
  AngleSet arrivals_;
  std::optional<AngleSet> previousExits_;
};

}  // namespace game
