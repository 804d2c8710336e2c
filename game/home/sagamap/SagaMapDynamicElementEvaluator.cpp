#include "game/home/sagamap/SagaMapDynamicElementEvaluator.h"

#include "base/Log.h"
#include "base/Record.h"
#include "engine/platform/Preferences.h"
#include "game/common/config/Config.h"
#include "game/common/config/RaceConfigs.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/home/races/Race.h"
#include "game/levels/nextlevel/ExoticLevelSchedule.h"
#include "game/run/tower/Base.h"

namespace game {
using Keys = PlayerPrefsKeys;

bool SagaMapDynamicElementEvaluator::IsScheduled(int levelIndex, Type elementType) {
  if (elementType == Type::BossLevel) return ExoticLevelSchedule::IsScheduled(levelIndex, LevelType::BOSS);
  if (elementType == Type::AsmrLevel) return ExoticLevelSchedule::IsScheduled(levelIndex, LevelType::ASRM);
  return false;
}
bool SagaMapDynamicElementEvaluator::ShouldShowExotic(int levelIndex, bool, Type elementType) {
  return IsScheduled(levelIndex, elementType);
}

SagaMapRaceVisibility SagaMapDynamicElementEvaluator::EvaluateRace(int levelIndex) {
  if (!Config<KWZRaceModeRemoteConfig>().RaceMode) return {};
  if (Preferences::GetInt(Keys::RACE_IN_PROGRESS, 0) != 0 || Preferences::GetInt(Keys::RACE_JUST_FINISHED, 0) != 0) {
    return {.ShowStartLine = Preferences::GetInt(Keys::RACE_START_LEVEL, 0) == levelIndex,
            .ShowFinishLine = Preferences::GetInt(Keys::RACE_END_LEVEL, 0) == levelIndex};
  }
  return {.ShowStartLine = std::max(Race::NextLevelToAsk(), Base::currentLevel()) == levelIndex};
}

bool SagaMapDynamicElementEvaluator::SetVisualActive(Ref<GameObject> visual, bool active, Type elementType,
                                                     int levelIndex, const std::string& referenceName) {
  if (visual) {
    visual->SetActive(active);
    return true;
  }
  if (active) {
    LogValidationFailure(elementType, levelIndex, Format("missing prefab/visual reference '{}'", referenceName));
  }
  return false;
}

static std::set<std::string>& Logged() {
  static std::set<std::string>& logged = *new std::set<std::string>();
  return logged;
}
const std::set<std::string>& SagaMapDynamicElementEvaluator::LoggedValidationFailures() { return Logged(); }

void SagaMapDynamicElementEvaluator::LogValidationFailure(Type elementType, int levelIndex, const std::string& reason) {
  constexpr const char* names[] = {"BossLevel", "AsmrLevel", "Chest", "RaceStartLine", "RaceFinishLine"};
  const char* const name = names[static_cast<std::size_t>(elementType)];
  if (!Logged().insert(Format("{}:{}:{}", name, levelIndex, reason)).second) return;
  LogError("[SagaMap] Skipping dynamic element '{}' at level {}: {}.", name, levelIndex + 1, reason);
}

}  // namespace game
