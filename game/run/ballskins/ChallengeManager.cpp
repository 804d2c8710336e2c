/*
 * Keeps a done flag and a counter for each task in the preferences, and turns tasks into texts. A
 * task is known by its index in tasks. Find checks that index, so availability and texts give
 * false or empty for an unknown one, while the functions for flags and counters use any number as
 * it is. Claimed rewards stay in memory.
 */
#include "game/run/ballskins/ChallengeManager.h"

#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {
using engine::Preferences;
ENUM_NAMES(ChallengeType, CT_Level, CT_Score, CT_Game_Start, CT_Days, CT_Skins, CT_FEVER_PLATFORMS, CT_BOOST_IN_ROW,
           CT_REWARD_LEVEL_NO_BOUNCE, CT_BOUNCE_ONLY_ONE_TIME, CT_FINISH_LEVEL_TIME)

static const ChallengeTask* Find(int task) {
  const bool isThere = task >= 0 && task < static_cast<int>(ChallengeManager::tasks.size());
  return isThere ? &ChallengeManager::tasks[static_cast<std::size_t>(task)] : nullptr;
}
// The key holds the index, so moving a task within tasks gives it the stored progress of another
// one.
static std::string DoneKey(int task) { return PlayerPrefsKeys::CHALLENGE_DONE + std::to_string(task); }
static std::string CounterKey(int task) { return PlayerPrefsKeys::CHALLENGE_COUNTER + std::to_string(task); }

void ChallengeManager::SetChallengeStatus(int task, bool done) {
  Preferences::Set(DoneKey(task), static_cast<int>(done));
}

bool ChallengeManager::WasBought(int task) { return Preferences::GetInt(DoneKey(task)) == 1; }

void ChallengeManager::ClaimReward(int task) {
  challengeRewarded.insert(task);
  Save();
}

void ChallengeManager::ClearData() {
  challengeUnlocked = 0;
  // Resets just the indices that tasks holds now, so tasks must be filled before the call.
  for (int task = 0; task < static_cast<int>(tasks.size()); ++task) {
    Preferences::Set(CounterKey(task), 0);
    Preferences::Set(DoneKey(task), 0);
  }
}

int ChallengeManager::Counter(int task) { return Preferences::GetInt(CounterKey(task)); }
bool ChallengeManager::ChallengeAvailable(int task) {
  const ChallengeTask* const what = Find(task);
  // With a goal of 30, a counter of 29 is still available and 30 is not.
  return what && Counter(task) < what->value;
}

std::string ChallengeManager::Describe(int task) {
  const ChallengeTask* const what = Find(task);
  if (!what) return "";
  std::string text = LocalizationManager::GetString(what->description);
  const std::string value = std::to_string(what->value);
  // Each replacement removes one marker, and digits can't form a new one, so the loop ends.
  for (std::size_t place = 0; (place = text.find("XXX", place)) != std::string::npos;) text.replace(place, 3, value);
  return text;
}
std::string ChallengeManager::GetChallengeDescription(int task) {
  const ChallengeTask* const what = Find(task);
  return what ? base::NameOf(what->challengeType) + " " + std::to_string(what->value) : "";
}

}  // namespace game
