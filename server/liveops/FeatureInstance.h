#pragma once
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "base/Time.h"
#include "sdk/core/UptimeWithSleep.h"
#include "server/core/clients/TimingData.h"

// Which live features (battle pass, daily rewards, quests and others) the server has for the player. A feature keeps
// the player's state in containers; a module learns of its containers here, and not from its own service.
namespace server {

enum class FeatureState { NotStarted = 0, Anticipation = 1, Running = 2, Finished = 3 };  // the server's numbers
const base::EnumNames& NamesOf(FeatureState);

struct Requirement {  // whom an instance is meant for
  std::string Type, Value;
};

struct FeatureInstance {  // one scheduled run of a feature
  std::string FeatureId;  // "battle_pass"
  std::string InstanceId;
  FeatureState State = FeatureState::NotStarted;
  int AnticipationSeconds = 0;  // announced so long before the start
  std::optional<server::TimingData> TimingData;
  std::string ConfigVersion;
  std::vector<Requirement> Requirements;
  std::string ContainerId;  // empty when nothing is kept for the player
  std::string ParentContainerId;
};

struct PermanentInstance {  // a feature without a schedule
  std::string FeatureId, ContainerId, ConfigVersion;
  std::vector<Requirement> Requirements;
};

struct FeatureInstanceListResult {
  std::vector<FeatureInstance> Instances;
  std::vector<PermanentInstance> PermanentInstances;
  double ReceivedAt = sdk::UptimeWithSleep();  // from when their timing counts
};

// A moment's view of when something runs; it does not follow the clock. Unknown until it is given.
struct FeatureInstanceTiming {
  FeatureInstanceTiming() = default;
  FeatureInstanceTiming(base::Date startUtc, base::Date endUtc, double remaining, double timeUntilStart,
                        FeatureState state)
      : IsValid(true),
        StartUtc(startUtc),
        EndUtc(endUtc),
        Remaining(remaining),
        TimeUntilStart(timeUntilStart),
        State(state) {}

  bool IsValid = false;
  base::Date StartUtc, EndUtc;
  double Remaining = 0, TimeUntilStart = 0;  // seconds; negative once passed
  FeatureState State = FeatureState::NotStarted;
};

// One container of one feature.
struct FeatureInstanceContainerEntry {
  std::string ContainerId;
  std::string InstanceId;  // of a permanent instance: its container's
  bool IsPermanent = false;
  std::optional<FeatureState> StateKind;  // none for a permanent one
  std::string ConfigVersion;
};

class FeatureInstanceContainerFilter {
 public:
  // The containers of one feature, scheduled ones first. Two may be the same.
  static std::vector<FeatureInstanceContainerEntry> Enumerate(const FeatureInstanceListResult& list,
                                                              const std::string& featureId);
  // Whether an instance with these ids is one of them.
  static bool Matches(const std::string& entryFeatureId, const std::string& containerId,
                      const std::string& targetFeatureId);
  static std::vector<std::string> ContainerIds(const std::vector<FeatureInstanceContainerEntry>& entries);
};

// Which feature instance a container belongs to. Each feature has an interface of its own, by which it is found in the
// service registry while the feature's module runs. From any thread.
class IFeatureInstanceAssociationCache {
 public:
  virtual ~IFeatureInstanceAssociationCache() = default;
  virtual std::optional<std::string> TryGetInstanceId(const std::string& containerId) const = 0;
};

class FeatureInstanceAssociationCache : public virtual IFeatureInstanceAssociationCache {
 public:
  // After each sign-in; an empty list forgets all.
  void UpdateFromList(const std::vector<FeatureInstanceContainerEntry>& entries);
  std::optional<std::string> TryGetInstanceId(const std::string& containerId) const override;

 private:
  mutable std::mutex mutex_;
  std::map<std::string, std::string> instances_;  // by container
};

}  // namespace server
