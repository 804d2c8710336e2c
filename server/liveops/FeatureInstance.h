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

// The list of live features (battle pass, daily rewards, quests and others) that the server has for the player. A
// feature keeps the player's state in containers. The module of a feature finds its containers only in this list, since
// the server's calls for a single feature do not list them.
namespace server {

enum class FeatureState { NotStarted = 0, Anticipation = 1, Running = 2, Finished = 3 };  // the server's numbers
const base::EnumNames& NamesOf(FeatureState);

struct Requirement {  // restricts which players get an instance; the server checks it
  std::string Type, Value;
};

struct FeatureInstance {  // one scheduled period of a feature
  std::string FeatureId;  // "battle_pass"
  std::string InstanceId;
  FeatureState State = FeatureState::NotStarted;
  int AnticipationSeconds = 0;  // the instance is announced this long before its start
  std::optional<server::TimingData> TimingData;
  std::string ConfigVersion;
  std::vector<Requirement> Requirements;
  std::string ContainerId;  // empty if the server keeps nothing for the player
  std::string ParentContainerId;
};

struct PermanentInstance {  // a feature without a schedule
  std::string FeatureId, ContainerId, ConfigVersion;
  std::vector<Requirement> Requirements;
};

struct FeatureInstanceListResult {
  std::vector<FeatureInstance> Instances;
  std::vector<PermanentInstance> PermanentInstances;
  double ReceivedAt = sdk::UptimeWithSleep();  // the timing of the instances counts from this moment
};

// When an instance runs, as seen at one moment; the values do not follow the clock. Invalid if default-constructed.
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
  double Remaining = 0, TimeUntilStart = 0;  // seconds; negative once the moment has passed
  FeatureState State = FeatureState::NotStarted;
};

// One container of one feature.
struct FeatureInstanceContainerEntry {
  std::string ContainerId;
  std::string InstanceId;  // for a permanent instance: the container's id
  bool IsPermanent = false;
  std::optional<FeatureState> StateKind;  // empty for a permanent instance
  std::string ConfigVersion;
};

class FeatureInstanceContainerFilter {
 public:
  // Returns the containers of one feature, scheduled instances first. The same container may be listed twice.
  static std::vector<FeatureInstanceContainerEntry> Enumerate(const FeatureInstanceListResult& list,
                                                              const std::string& featureId);
  // Whether an instance with these ids belongs to the target feature and has a container.
  static bool Matches(const std::string& entryFeatureId, const std::string& containerId,
                      const std::string& targetFeatureId);
  static std::vector<std::string> ContainerIds(const std::vector<FeatureInstanceContainerEntry>& entries);
};

// Maps containers to their feature instances. Each feature registers this cache under an interface of its own in the
// service registry while the feature's module runs. Thread-safe.
class IFeatureInstanceAssociationCache {
 public:
  virtual ~IFeatureInstanceAssociationCache() = default;
  virtual std::optional<std::string> TryGetInstanceId(const std::string& containerId) const = 0;
};

class FeatureInstanceAssociationCache : public virtual IFeatureInstanceAssociationCache {
 public:
  // Replaces all entries. Called after each sign-in; an empty list clears the cache.
  void UpdateFromList(const std::vector<FeatureInstanceContainerEntry>& entries);
  std::optional<std::string> TryGetInstanceId(const std::string& containerId) const override;

 private:
  mutable std::mutex mutex_;
  std::map<std::string, std::string> instances_;  // by container id
};

}  // namespace server
