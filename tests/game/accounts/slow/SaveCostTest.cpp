// Measures what a save to the cloud costs the frame in which it begins.
#include <gtest/gtest.h>
#include <time.h>

#include <functional>

#include "game/accounts/CloudObjects.h"
#include "game/accounts/cloudsave/CloudSaveCluster.h"
#include "sdk/core/AsyncExtensions.h"
#include "tests/server/support/StandInStorage.h"
#include "tests/server/support/TestStorage.h"

namespace game {
namespace {
std::vector<server::StorageObjectDefinition> Sections() {
  std::vector<server::StorageObjectDefinition> all;
  for (const CloudSaveCluster& cluster : CloudSaveCluster::All())
    all.push_back({"vtlsave" + cluster.Name, cluster.Type});
  return all;
}

// Returns the time that this thread has used, however busy the machine is.
double Milliseconds() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

struct Section {
  server::StorageObjectRef object;
  std::function<void(const std::string& json)> set;
};
template <class... Kinds>
std::vector<Section> Load(StorageDevice& device) {
  const auto load = [&](auto loading) {
    if (!loading.WaitHere(60)) throw std::runtime_error("no section after a minute");
    const auto object = loading.Result();
    return Section{object, [object](const std::string& json) {
                     const std::lock_guard lock(object->Content());
                     object->Json = json;
                   }};
  };
  return {load(device->LoadAsync<Kinds>())...};
}

TEST(SaveCost, SavingAllSectionsTakesHardlyAnyTimeOfTheFrame) {
  const auto standIn = std::make_shared<StandInServer>();
  const StandInStorage cloud(standIn);
  StorageDevice device(standIn, "cost", nullptr, Sections());
  ASSERT_TRUE(device.player->SignIn("7").WaitHere(60));
  ASSERT_TRUE(device->EnsureSyncedAsync({}).WaitHere(60));
  const std::vector<Section> sections =
      Load<ProgressCloudObject, WalletCloudObject, SkinsCloudObject, CollectionsCloudObject, MissionsCloudObject,
           RaceCloudObject, LeagueCloudObject, ProfileCloudObject, StatsCloudObject, OnboardingCloudObject>(device);
  double changed = 1e9, unchanged = 1e9;
  for (int round = 1; round <= 30; ++round) {
    const std::string json = "{\"levels\":\"" + std::string(4000, static_cast<char>('a' + round % 26)) + "\"}";
    for (const Section& section : sections) section.set(json);
    double start = Milliseconds();
    for (const Section& section : sections) device->MarkDirty(section.object);
    const auto saving = device->FlushDirtyNow();
    changed = std::min(changed, Milliseconds() - start);
    ASSERT_TRUE(base::Settled(saving).WaitHere(60));
    start = Milliseconds();
    const auto nothing = device->FlushDirtyNow();
    unchanged = std::min(unchanged, Milliseconds() - start);
    ASSERT_TRUE(base::Settled(nothing).WaitHere(60));
  }
  RecordProperty("changed", std::to_string(changed));
  EXPECT_LT(changed, 0.3);
  EXPECT_LT(unchanged, 0.05);
}
}  // namespace
}  // namespace game
