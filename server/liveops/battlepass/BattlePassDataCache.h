#pragma once
#include "base/Time.h"
#include "server/liveops/battlepass/BattlePassData.h"
#include "server/storage/StorageObject.h"

namespace server {

// What the device keeps of the containers, so that a season goes on without a connection.
class BattlePassDataCache : public StorageObject<BattlePassDataCache> {
 public:
  static constexpr int CurrentSchemaVersion = 3;
  int SchemaVersion = CurrentSchemaVersion;                    // of the file; written anew, whoever has made it
  std::map<std::string, BattlePassData> DataByContainerId;     // as it was last
  std::map<std::string, std::string> InstanceIdByContainerId;  // the season it was bound with last
  std::map<std::string, bool> HasSyncedOnceByContainerId;
  std::map<std::string, base::Date> LastSyncTrustedAtUtcByContainerId;  // by the trusted clock
  // The highest step of each track that the analytics have heard of.
  std::map<std::string, std::map<std::string, int>> LastStepReachedEmittedByContainerAndTrack;

  bool HasSyncedOnce(const std::string& containerId) const;
  void Forget(const std::string& containerId);  // its season is over
  // Of the others nothing stays but which season they had last: a later list may leave that out.
  std::size_t KeepOnly(const std::vector<std::string>& containerIds);
  bool IsEmpty() const;
  void OnLoaded() override { SchemaVersion = CurrentSchemaVersion; }
  static const base::Record& Fields();
};

}  // namespace server
