#pragma once
#include <vector>

#include "base/Record.h"
#include "engine/scene/Template.h"
#include "game/common/Game.h"

namespace game {
struct RingData;

// A boost that floats in a level.
class BoostData {
 public:
  BoostData() = default;
  BoostData(int id, Vec3 position, const base::Rotation& rotation);
  BoostData(const Template& prefab, Vec3 position, const base::Rotation& rotation);  // sets the id to -1

  int BoostID() const { return boostId_; }  // index in LevelGenerator::boosters; only used if BoostPrefab is empty
  // The position in the tower. Use it only if the configuration scales all distances between rings by the same factor.
  Vec3 Position() const;
  // The position in a tower of these rings, even if the configuration scales only some distances: the boost is between
  // the same two rings as in the level file.
  Vec3 Position(const std::vector<RingData>& rings) const;
  const base::Rotation& Rotation() const { return boostRotation_; }
  std::size_t RingAbove(const std::vector<RingData>& rings) const;  // index of the next ring above the boost
  void TurnAroundTower(float degrees);                              // like RingData::rotation
  void Mirror();                                                    // to the place with the opposite angle
  void Move(float height);                                          // up, or down if it is negative
  const Template& BoostPrefab() const { return boostPrefab_; }

 private:
  friend struct BoostDataFields;
  int boostId_ = 0;
  Vec3 boostPosition_;
  base::Rotation boostRotation_;
  Template boostPrefab_;
};
const base::FieldType& FieldTypeOf(const BoostData*);

}  // namespace game
