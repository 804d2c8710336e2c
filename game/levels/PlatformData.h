#pragma once
#include "base/Record.h"
#include "engine/scene/Template.h"
#include "game/Game.h"

namespace game {

// A ring in a level of the older kind: a whole ring template, either from a pool or given directly.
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
  float GetOffset() const;  // `offset`; the configuration scales values between -30 and -10

  static const base::Record& Fields();

 private:
  int platformDifficulty = 0;
  int platformID = 0;
  Template platformPrefab;
};

}  // namespace game
