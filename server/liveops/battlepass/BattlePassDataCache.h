#pragma once
#include "base/Time.h"
#include "server/liveops/battlepass/BattlePassData.h"
#include "server/storage/StorageObject.h"

namespace server {

// The stored state of the containers, so that a season continues without a connection.
class BattlePassDataCache : public StorageObject<BattlePassDataCache> {
 public:
  static constexpr int CurrentSchemaVersion = 3;
  // The version of the file. A loaded file gets the current version when it is written again.
  int SchemaVersion = CurrentSchemaVersion;
  std::map<std::string, BattlePassData> DataByContainerId;     // the latest state
  std::map<std::string, std::string> InstanceIdByContainerId;  // the season that the container was last bound with
  std::map<std::string, bool> HasSyncedOnceByContainerId;
  std::map<std::string, base::Date> LastSyncTrustedAtUtcByContainerId;  // by sdk::ITrustedTimeService
  // The highest step of each track that was reported to analytics.
  std::map<std::string, std::map<std::string, int>> LastStepReachedEmittedByContainerAndTrack;

  bool HasSyncedOnce(const std::string& containerId) const;
  void Forget(const std::string& containerId);  // call when the container gets another season
  // Removes the data of all other containers, and returns how many had any. Keeps InstanceIdByContainerId, since a
  // later list may have such a container again, but without its instance id.
  std::size_t KeepOnly(const std::vector<std::string>& containerIds);
  bool IsEmpty() const;
  void OnLoaded() override { SchemaVersion = CurrentSchemaVersion; }
  static const base::Record& Fields();
};

}  // namespace server
