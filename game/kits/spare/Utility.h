#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/Random.h"
#include "engine/physics/Bounds.h"
#include "engine/scene/GameObject.h"
#include "game/Game.h"

namespace game {

// ---- layers, as bits of a mask ----

bool IsInMask(int layer, int mask);  // layer 32 is layer 0 again
int GetSelectedLayer(int mask);      // the highest one; -1 when there is none

// ---- later ----

void OnComplete(Component& behaviour, const std::function<void()>& action);                // at once
Routine OnCompleteDelay(Component& behaviour, std::function<void()> action, float delay);  // the caller starts it

// What follows the last separator. Without one, the text from the separator's length less one.
std::string SubstringAfterLastIndexOf(const std::string& text, const std::string& separator);

// What is left over: ranges, places on the ground, turns, parts of a whole.
class Utility {
 public:
  // From a at 0 to b at 1, and back; also beyond both.
  static float LerpCustom(float a, float b, float t) { return b * t + (1 - t) * a; }
  static float InverseLerpCUstom(float a, float b, float v) { return (v - a) / (b - a); }
  static float RemapValues(float iMin, float iMax, float oMin, float oMax, float v) {
    return LerpCustom(oMin, oMax, InverseLerpCUstom(iMin, iMax, v));
  }
  static float PerlinNoiseRandomizator(float time);

  // A place up to 120 away on which things can stand, no more than 50 above or below the source. False, with the source
  // itself, when there is none.
  static bool RandomPositionOnNavmesh(Vec3 source, Vec3& position);
  static Vec3 GetTerrainPosition(Vec3 position, int layerMask = -1);  // the highest below 50, or the position itself

  // From the axis to their cross product. The object itself is not turned.
  static Rotation RotateMyAxisWithThisDirection(Vec3 direction, Vec3 axis, const Transform& object);
  // Turns the rotor's up, away from it, to the direction as far as it stands upright on the rotor's own axis: its right
  // one when the selector's x is 1 or -1, its up one for y.
  static void MatchAxisTODirection(Transform& rotor, Vec3 axisSelector, Vec3 direction);
  static void DirectROtation(Transform& object, Vec3 towards, Vec3 cross, Vec3 axis);

  // Where each of `count` parts of the whole ends; their lengths differ by no more than 1. By chance: inner ends come
  // earlier, by less than their part.
  static std::vector<int> GetEqualChunks(int total, int count);
  static std::vector<int> GetRandomChunksFOrLoop(int total, int count);

  static Bounds GetMaxBoundsOmniKnowing(const GameObject& object);  // particles, too; its place when nothing is drawn

  template <class T>
  static int GetRandomIndex(const std::vector<T>& list) {
    return Random::Shared().Below(static_cast<int>(list.size()));
  }
  template <class T>
  static std::vector<T>& ShuffleArray(std::vector<T>& array, int seed) {  // the same order for the same seed
    Random random(seed);
    for (std::size_t i = 0; i + 1 < array.size(); ++i) {
      std::swap(array[i], array[i + static_cast<std::size_t>(random.Below(static_cast<int>(array.size() - i)))]);
    }
    return array;
  }
};

}  // namespace game
