#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "base/Time.h"
#include "server/core/clients/TimingData.h"
#include "server/storage/StorageObject.h"

// The data of a lava quest as the server sends it, and what the device stores of it. A quest is a run through several
// levels; fewer participants are left after each level. The field names are part of the files on the device.
namespace server {

// Values as the server sends them.
enum class LavaQuestRunState { Unspecified = 0, Active = 1, Won = 2, Lost = 3, Claimed = 4 };
const base::EnumNames& NamesOf(LavaQuestRunState);

struct LavaQuestRun {
  int RunId = 0;        // later runs have higher ids
  int CurrentStep = 0;  // counts from 0
  int CurrentSurvivors = 0;
  LavaQuestRunState State = LavaQuestRunState::Unspecified;
  bool Claimed = false;
  std::map<std::string, int> Prize = {};  // amounts
  std::vector<int> SurvivorsPerStep = {};
  std::map<std::string, int> EarnedReward = {};  // the prize, once the run was won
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

struct LavaQuestInfo {  // shared by all runs of a cycle
  std::optional<TimingData> CurrentCycleTiming = {};
  int TotalLevels = 0;  // 0 if the server has not sent it
  int TotalParticipants = 0;
  std::map<std::string, int> Prize = {};
  std::map<std::string, std::string> Tags = {};
  std::optional<LavaQuestResurrectSettings> ResurrectSettings = {};
  std::optional<LavaQuestRunFailuresConfig> FailureConfig = {};
  static const base::Record& Fields();
};

struct LavaQuestData {  // the state of one container
  std::optional<LavaQuestRun> Run;
  std::optional<TimingData> Cooldown;  // set after a lost run; EndDeltaSeconds is negative during the cooldown
  int StartedCount = 0;
  std::optional<LavaQuestInfo> Info;
  static const base::Record& Fields();
};

// ---- stored on the device ----

struct LavaQuestAnalyticsEmitState {
  std::optional<int> StepReachedRunId;
  int StepReachedLiveOpsStep = -1;  // the highest step of that run that was reported
  static const base::Record& Fields();
};

class LavaQuestDataCache : public StorageObject<LavaQuestDataCache> {
 public:
  static constexpr int CurrentSchemaVersion = 3;
  // The version of the file. A loaded file gets the current version when it is written again.
  int SchemaVersion = CurrentSchemaVersion;
  std::map<std::string, LavaQuestData> DataByContainerId;
  std::map<std::string, base::Date> LostAtUtcByContainerId;      // when the cooldown was last estimated
  std::map<std::string, base::Date> TrueLossAtUtcByContainerId;  // when the game first learned of the loss
  std::map<std::string, double> CooldownSecondsByContainerId;    // the seconds left at the time of the estimate
  std::map<std::string, base::Date> LastSyncTrustedAtUtcByContainerId;
  std::map<std::string, LavaQuestAnalyticsEmitState> AnalyticsEmitStateByContainerId;
  std::size_t KeepOnly(const std::vector<std::string>& containerIds);
  bool IsEmpty() const;
  void OnLoaded() override { SchemaVersion = CurrentSchemaVersion; }
  static const base::Record& Fields();
};

}  // namespace server
