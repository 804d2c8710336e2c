#pragma once
#include "server/storage/StorageObject.h"

namespace game {

// The cloud's copy of a section of the save. `Json` is the whole section, as `SaveDataBase::Json` returns it.
struct ICloudPayload {
  virtual ~ICloudPayload() = default;
  int SchemaVersion = 0;
  std::int64_t UpdatedAt = 0;  // when a device last wrote the section, in Unix seconds
  std::string Json;
};

template <class T>
class CloudObject : public server::StorageObject<T>, public ICloudPayload {};

struct ProgressCloudObject : CloudObject<ProgressCloudObject> {
  static const base::Record& Fields();
};
struct WalletCloudObject : CloudObject<WalletCloudObject> {
  static const base::Record& Fields();
};
struct SkinsCloudObject : CloudObject<SkinsCloudObject> {
  static const base::Record& Fields();
};
struct CollectionsCloudObject : CloudObject<CollectionsCloudObject> {
  static const base::Record& Fields();
};
struct MissionsCloudObject : CloudObject<MissionsCloudObject> {
  static const base::Record& Fields();
};
struct RaceCloudObject : CloudObject<RaceCloudObject> {
  static const base::Record& Fields();
};
struct LeagueCloudObject : CloudObject<LeagueCloudObject> {
  static const base::Record& Fields();
};
struct ProfileCloudObject : CloudObject<ProfileCloudObject> {
  static const base::Record& Fields();
};
struct StatsCloudObject : CloudObject<StatsCloudObject> {
  static const base::Record& Fields();
};
struct OnboardingCloudObject : CloudObject<OnboardingCloudObject> {
  static const base::Record& Fields();
};

// The save of earlier releases in the cloud. The game reads it, and never writes it.
struct VortelCloudProgress : server::StorageObject<VortelCloudProgress> {
  static constexpr int CurrentSchemaVersion = 1;
  int SchemaVersion = 0;
  int MaxLevel = 0;
  std::int64_t BestScore = 0;
  int Coins = 0;
  int Gems = 0;
  void OnBeforeSave() override { SchemaVersion = CurrentSchemaVersion; }
  static const base::Record& Fields();
};

}  // namespace game
