#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/Random.h"
#include "engine/physics/Bounds.h"
#include "engine/scene/GameObject.h"
#include "game/common/Game.h"

namespace game {

// ---- layers, as bits of a mask ----

bool IsInMask(int layer, int mask);  // uses only the last five bits of `layer`: 32 is the same as 0
int GetSelectedLayer(int mask);      // returns the highest layer; -1 if there is none

// ---- delayed calls ----

void OnComplete(Component& behaviour, const std::function<void()>& action);  // calls the action at once
// The caller must start the routine.
Routine OnCompleteDelay(Component& behaviour, std::function<void()> action, float delay);

// Returns the text after the last separator. If there is no separator, returns the text from the position
// `separator.size() - 1` on.
std::string SubstringAfterLastIndexOf(const std::string& text, const std::string& separator);

// Functions for ranges, positions on the ground, rotations, and parts of a whole.
class Utility {
 public:
  // LerpCustom returns `a` if t is 0, and `b` if t is 1. InverseLerpCUstom is its inverse. Neither clamps its result.
  static float LerpCustom(float a, float b, float t) { return b * t + (1 - t) * a; }
  static float InverseLerpCUstom(float a, float b, float v) { return (v - a) / (b - a); }
  static float RemapValues(float iMin, float iMax, float oMin, float oMax, float v) {
    return LerpCustom(oMin, oMax, InverseLerpCUstom(iMin, iMax, v));
  }
  static float PerlinNoiseRandomizator(float time);

  // Sets `position` to the ground at a random place up to 120 units away. If that place has no ground within 50 units
  // above or below the source, sets `position` to the source and returns false.
  static bool RandomPositionOnNavmesh(Vec3 source, Vec3& position);
  // Returns the highest ground below a height of 50, or the position itself.
  static Vec3 GetTerrainPosition(Vec3 position, int layerMask = -1);

  // Returns the rotation from `axis` to the cross product of `direction` and `axis`. Ignores `object`.
  static Rotation RotateMyAxisWithThisDirection(Vec3 direction, Vec3 axis, const Transform& object);
  // Rotates the rotor so that its up axis points in the opposite direction of `direction`. Ignores the part of
  // `direction` along one axis of the rotor: the right axis if x of `axisSelector` is 1 or -1, the up axis if y is.
  static void MatchAxisTODirection(Transform& rotor, Vec3 axisSelector, Vec3 direction);
  static void DirectROtation(Transform& object, Vec3 towards, Vec3 cross, Vec3 axis);

  // Return the end of each of `count` parts of a whole. GetEqualChunks makes parts whose lengths differ by at most 1.
  // GetRandomChunksFOrLoop also moves about half of the inner ends towards 0, each by less than the length of its part.
  static std::vector<int> GetEqualChunks(int total, int count);
  static std::vector<int> GetRandomChunksFOrLoop(int total, int count);

  // Returns the bounds of everything visible on and below the object, with particles. If there is nothing, returns
  // bounds of size 0 at the position of the object.
  static Bounds GetMaxBoundsOmniKnowing(const GameObject& object);

  template <class T>
  static int GetRandomIndex(const std::vector<T>& list) {
    return Random::Shared().Below(static_cast<int>(list.size()));
  }
  template <class T>
  static std::vector<T>& ShuffleArray(std::vector<T>& array, int seed) {  // returns the same order for the same seed
    Random random(seed);
    for (std::size_t i = 0; i + 1 < array.size(); ++i) {
      std::swap(array[i], array[i + static_cast<std::size_t>(random.Below(static_cast<int>(array.size() - i)))]);
    }
    return array;
  }
};

}  // namespace game
