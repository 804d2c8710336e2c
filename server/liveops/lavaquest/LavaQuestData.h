#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "base/Time.h"
#include "server/core/clients/TimingData.h"
#include "server/storage/StorageObject.h"

// What the server tells about a lava quest, a run through several levels after each of which fewer participants are
// left, and what the device keeps of it. The names of the fields are in files.
namespace server {

enum class LavaQuestRunState { Unspecified = 0, Active = 1, Won = 2, Lost = 3, Claimed = 4 };  // the server's numbers
const base::EnumNames& NamesOf(LavaQuestRunState);

struct LavaQuestRun {
  int RunId = 0;        // a later run has a higher one
  int CurrentStep = 0;  // from 0
  int CurrentSurvivors = 0;
  LavaQuestRunState State = LavaQuestRunState::Unspecified;
  bool Claimed = false;
  std::map<std::string, int> Prize = {};  // amounts
  std::vector<int> SurvivorsPerStep = {};
  std::map<std::string, int> EarnedReward = {};  // the prize, once the run is won
  int ResurrectCount = 0;
  static const base::Record& Fields();
};

struct LavaQuestResurrectSettings {
  int MaxResurrect = 0;
  static const base::Record& Fields();
};

struct LavaQuestRunFailuresConfig {
  int MaxFailures = 0, FailureCooldownSeconds = 0;
  static const base::Record& Fields();
};

struct LavaQuestInfo {  // the same for all runs of a cycle
  std::optional<TimingData> CurrentCycleTiming = {};
  int TotalLevels = 0;  // 0 when the server did not say
  int TotalParticipants = 0;
  std::map<std::string, int> Prize = {};
  std::map<std::string, std::string> Tags = {};
  std::optional<LavaQuestResurrectSettings> ResurrectSettings = {};
  std::optional<LavaQuestRunFailuresConfig> FailureConfig = {};
  static const base::Record& Fields();
};

struct LavaQuestData {  // of one container
  std::optional<LavaQuestRun> Run;
  std::optional<TimingData> Cooldown;  // after a lost run; its end is negative while it lasts
  int StartedCount = 0;
  std::optional<LavaQuestInfo> Info;
  static const base::Record& Fields();
};

// ---- on the device ----

struct LavaQuestAnalyticsEmitState {
  std::optional<int> StepReachedRunId;
  int StepReachedLiveOpsStep = -1;  // the highest one of that run that was reported
  static const base::Record& Fields();
};

class LavaQuestDataCache : public StorageObject<LavaQuestDataCache> {
 public:
  static constexpr int CurrentSchemaVersion = 3;
  int SchemaVersion = CurrentSchemaVersion;  // of the file; written anew, whoever has made it
  std::map<std::string, LavaQuestData> DataByContainerId;
  std::map<std::string, base::Date> LostAtUtcByContainerId;      // when the cooldown was estimated
  std::map<std::string, base::Date> TrueLossAtUtcByContainerId;  // when the loss was first heard of
  std::map<std::string, double> CooldownSecondsByContainerId;    // that were left when it was estimated
  std::map<std::string, base::Date> LastSyncTrustedAtUtcByContainerId;
  std::map<std::string, LavaQuestAnalyticsEmitState> AnalyticsEmitStateByContainerId;
  std::size_t KeepOnly(const std::vector<std::string>& containerIds);
  bool IsEmpty() const;
  void OnLoaded() override { SchemaVersion = CurrentSchemaVersion; }
  static const base::Record& Fields();
};

}  // namespace server
