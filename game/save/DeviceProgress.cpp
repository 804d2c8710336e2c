#include "game/save/DeviceProgress.h"

#include "engine/platform/Preferences.h"
#include "game/kits/PlayerPrefsKeys.h"

namespace game {
using engine::Preferences;
using Names = PlayerPrefsKeys;

static std::vector<std::string> AllKeys() {
  std::vector<std::string> all = {Names::MASTER_UNLOCKED_FIRST_TIME,
                                  Names::MASTER_POPUP_SHOWED,
                                  Names::MASTER_TOKENS,
                                  Names::MASTER_PAID_PURCHASES,
                                  Names::MASTER_PAID_ORDERS,
                                  Names::WORLD_NEWS_SHOWED,
                                  Names::WORLD_SAVE_FILE,
                                  Names::WORLD_QUESTS,
                                  Names::WORLD_PAINT_BUCKETS,
                                  Names::WORLD_GAMES_AT_LAST_GIFT};
  for (const std::string record : {Names::MASTER_PLAYER, Names::MASTER_PLAYER_SNAPSHOT, Names::MASTER_SYMBOL_EVENT,
                                   Names::MASTER_SYMBOL_EVENT_SNAPSHOT, Names::MASTER_OWED_ROUND}) {
    all.push_back(record);
    all.push_back(record + Names::MASTER_DAMAGED_SUFFIX);
  }
  // Those of WorldV3PersistenceController.
  for (const char* value : {"FtueGamesPlayed", "IsFtueCompleted", "HasUserCompletedWorld",
                            "IsUpgradeFromExistingUserAttempted", "CurrentCountryProgress", "CurrentCountryCode",
                            "GamesPlayedSinceLastSimulationStep", "CurrentMaxOpponentCountDeduction", "LastClaimDate",
                            "QuestIndex", "PaintBucketRvShownOnce", "IsGoldenShieldActive", "GoldenShieldActivatedTime",
                            "AccurateRegionName", "IsWinWaiting", "IsQuestWinWaiting", "UnfinishedCountryCode"})
    all.push_back(std::string(Names::WORLD_PREFIX) + value);
  return all;
}

const std::vector<std::string>& DeviceProgress::Keys() {
  static const std::vector<std::string> keys = AllKeys();
  return keys;
}

static std::string Aside(const std::string& key, const std::string& accountId) { return key + " of " + accountId; }

void DeviceProgress::SetAside(const std::string& accountId) {
  if (accountId.empty()) return;
  for (const std::string& key : Keys()) Preferences::Rename(key, Aside(key, accountId));
}
void DeviceProgress::BringBack(const std::string& accountId) {
  for (const std::string& key : Keys()) Preferences::Rename(Aside(key, accountId), key);
}

}  // namespace game
