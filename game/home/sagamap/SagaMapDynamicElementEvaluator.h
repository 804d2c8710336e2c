#pragma once
#include <set>
#include <string>

#include "base/Text.h"
#include "engine/scene/GameObject.h"
#include "game/common/Game.h"
#include "game/common/helpers/ClassName.h"
#include "game/home/mapchests/ChestPositions.h"

namespace game {

enum class SagaMapDynamicElementType { BossLevel = 0, AsmrLevel = 1, Chest = 2, RaceStartLine = 3, RaceFinishLine = 4 };

struct SagaMapRaceVisibility {
  bool ShowStartLine = false, ShowFinishLine = false;
};

// Rules for the objects beside the levels: bonus and boss levels, the lines of a race. ChestPositions has those for
// chests. Level indices count from 0. A missing reference is logged once for each level.
class SagaMapDynamicElementEvaluator {
 public:
  using Type = SagaMapDynamicElementType;

  static bool IsScheduled(int levelIndex, Type elementType);                      // for bonus and boss levels
  static bool ShouldShowExotic(int levelIndex, bool unlocked, Type elementType);  // the same; ignores `unlocked`
  static SagaMapRaceVisibility EvaluateRace(int levelIndex);

  // Shows or hides `visual`. Returns false if `visual` is null, and logs this if it should be shown.
  static bool SetVisualActive(Ref<GameObject> visual, bool active, Type elementType, int levelIndex,
                              const std::string& referenceName);
  template <class T>
  static Ref<T> TryGetComponent(Ref<GameObject> visual, Type elementType, int levelIndex) {
    const Ref<T> found = visual ? visual->Get<T>() : nullptr;
    if (!found) {
      LogValidationFailure(
          elementType, levelIndex,
          Format("visual '{}' is missing component {}", visual ? visual->Name() : "null", ClassName<T>()));
    }
    return found;
  }
  static void LogValidationFailure(Type elementType, int levelIndex, const std::string& reason);

  // ---- for callers outside this game ----
  static const std::set<std::string>& LoggedValidationFailures();  // such as "Chest:4:..."
  static bool IsChestPosition(int levelIndex, int chestSpacing) {
    return ChestPositions::IsChestPosition(levelIndex, chestSpacing);
  }
  static bool ShouldShowChest(int levelIndex, bool unlocked, bool isChestPosition, int chestSpacing, int aheadRange) {
    return ChestPositions::ShouldShowChest(levelIndex, unlocked, isChestPosition, chestSpacing, aheadRange);
  }
};

}  // namespace game
