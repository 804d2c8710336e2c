#pragma once
#include "base/Record.h"
#include "engine/scene/Template.h"
#include "game/common/Game.h"

namespace game {

// A ring of a classic level: a copy of a ring template, which is either in a pool or given directly.
class PlatformData {
 public:
  PlatformData() = default;
  PlatformData(int difficulty, int id, float angle, float step);
  PlatformData(const Template& prefab, float angle, float step);

  float platformAngle = 0;
  mutable float offset = 0;  // distance upwards to the next ring, so it is usually negative; 0 becomes -15 on first use

  int PlatformDifficulty() const { return platformDifficulty; }  // index of the pool
  int PlatformID() const { return platformID; }                  // index in that pool
  const Template& PlatformPrefab() const { return platformPrefab; }
  // Returns `offset`. An offset between -30 and -10 is first multiplied by LevelDataBuilder::OffsetFactor.
  float GetOffset() const;

  static const base::Record& Fields();

 private:
  int platformDifficulty = 0;
  int platformID = 0;
  Template platformPrefab;
};

}  // namespace game
