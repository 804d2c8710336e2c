#include "game/accounts/cloudsave/CloudSaveCluster.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Log.h"
#include "game/accounts/CloudObjects.h"
#include "game/common/config/Config.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/save/SaveData.h"
#include "game/save/merging/CloudWallet.h"
#include "game/save/players/CurrentPlayer.h"
#include "game/save/sections/CollectionsData.h"
#include "game/save/sections/LeagueData.h"
#include "game/save/sections/MissionsData.h"
#include "game/save/sections/OnboardingData.h"
#include "game/save/sections/ProfileData.h"
#include "game/save/sections/ProgressData.h"
#include "game/save/sections/RaceData.h"
#include "game/save/sections/SkinsData.h"
#include "game/save/sections/StatsData.h"
#include "sdk/core/AsyncExtensions.h"
#include "server/storage/FailedToSaveLocalError.h"

namespace game {
using base::SharedTask;
using server::FlushKeyOutcome;
using server::FlushResult;
using server::FlushStatus;
using server::LoadOrigin;
using server::StorageType;

template <class Section, class Object>
static CloudSaveCluster Cluster() {
  return {Section().Name(), StorageType::Of<Object>(),
          []() -> std::unique_ptr<SaveDataBase> { return std::make_unique<Section>(); }};
}

const std::vector<CloudSaveCluster>& CloudSaveCluster::All() {
  static const std::vector<CloudSaveCluster> all = {
      Cluster<ProgressData, ProgressCloudObject>(), Cluster<CloudWallet, WalletCloudObject>(),
      Cluster<SkinsData, SkinsCloudObject>(),       Cluster<CollectionsData, CollectionsCloudObject>(),
      Cluster<MissionsData, MissionsCloudObject>(), Cluster<RaceData, RaceCloudObject>(),
      Cluster<LeagueData, LeagueCloudObject>(),     Cluster<ProfileData, ProfileCloudObject>(),
      Cluster<StatsData, StatsCloudObject>(),       Cluster<OnboardingData, OnboardingCloudObject>(),
  };
  return all;
}

std::vector<const CloudSaveCluster*> CloudSaveCluster::Enabled() {
  const std::vector<std::string>& names = Config<VTL_CloudSaveConfig>().enabledClusters;
  std::vector<const CloudSaveCluster*> enabled;
  for (const CloudSaveCluster& cluster : All()) {
    if (std::ranges::count(names, cluster.Name) > 0) enabled.push_back(&cluster);
  }
  return enabled;
}

bool CloudSaveCluster::IsWallet() const { return Name == WalletData().Name(); }

static ICloudPayload& PayloadOf(server::IStorageObject& object) { return dynamic_cast<ICloudPayload&>(object); }
static std::string JsonOf(server::IStorageObject& object) {
  const std::lock_guard lock(object.Content());
  return PayloadOf(object).Json;
}

// Returns false if the server does not answer.
static SharedTask<bool> IsRowUnreadableAsync(CloudSaveCluster::Storage storage, StorageType type) {
  const auto asking = co_await base::Settled(sdk::InvokeAsync([&] { return storage->FetchRemoteAsync(type); }));
  co_return base::As<base::InvalidData>(asking.Failure()) != nullptr;
}

// Returns the section as it was in the cloud when this device was last in step with it, as far as is known.
std::shared_ptr<SaveDataBase> CloudSaveCluster::LastKnown(const CloudSaveWork& work) const {
  if (IsWallet()) return CloudWallet::LastKnown(work.WalletSide());
  std::shared_ptr<SaveDataBase> section = MakeCopy();
  if (CurrentPlayer::Get().account == work.account) section->ReadJson(SaveData::Find(Name)->Json());
  return section;
}

SharedTask<ClusterRead> CloudSaveCluster::ReadAsync(CloudSaveWork work) const {
  const Storage& storage = work.storage;
  const auto result = co_await storage->LoadWithOriginAsync(Type);
  if (result.Origin == LoadOrigin::DefaultRemoteFailed) {
    const bool isBlocked = co_await IsRowUnreadableAsync(storage, Type);
    if (isBlocked) base::LogWarning("[CloudSave] The row of {} is unreadable, this section is left out", Name);
    co_return ClusterRead{.Known = isBlocked, .IsBlocked = isBlocked};
  }
  if (result.Origin == LoadOrigin::DefaultNotSyncedYet) co_return ClusterRead{};
  const std::string json = JsonOf(*result.Object);
  if (result.Origin == LoadOrigin::DefaultNoServerData || json.empty()) {
    co_return ClusterRead{.Known = true, .Json = json};
  }
  std::shared_ptr<SaveDataBase> data = MakeCopy();
  bool isWhole = true;
  const bool isRead = data->ReadJson(json, &isWhole);
  // A later release may use other types. Its copy counts as it is, so that it is not overwritten.
  const bool isLater = data->SchemaVersion() > data->CurrentSchemaVersion();
  if (isRead && (isWhole || isLater)) co_return ClusterRead{.Known = true, .HasData = true, .Data = data, .Json = json};
  const char* const why = isRead ? "a value has the wrong type" : "the text is not a valid section";
  if (!isRead || data->IsEmpty()) {
    base::LogWarning("[CloudSave] Unreadable {} object, treated as empty: {}", Name, why);
    co_return ClusterRead{.Known = true, .Json = json, .IsDamaged = true};
  }
  base::LogWarning("[CloudSave] Damaged {} object, the rest of it counts: {}", Name, why);
  data = LastKnown(work);
  data->ReadJson(json);
  co_return ClusterRead{.Known = true, .HasData = true, .Data = data, .Json = json, .IsDamaged = true};
}

// A result without an exception may still mean that the server has another copy, or none.
static void ThrowUnlessUploaded(const FlushResult& result, const std::string& key) {
  if (result.Exception) std::rethrow_exception(result.Exception);
  const auto outcome = result.Outcomes.find(key);
  const bool isUploaded =
      outcome != result.Outcomes.end()
          ? outcome->second == FlushKeyOutcome::SavedToServer || outcome->second == FlushKeyOutcome::Unchanged
          : result.Status <= FlushStatus::SuccessAfterSync || result.Status == FlushStatus::Skipped;
  if (isUploaded) return;
  if (outcome != result.Outcomes.end() && outcome->second == FlushKeyOutcome::ServerCopyAdopted) {
    throw MustUploadAgain("another device has changed the server's copy");
  }
  throw base::InvalidOperation(result.ErrorMessage.empty() ? "the server did not accept the upload"
                                                           : result.ErrorMessage);
}

// Adds the text of the first copy that could not be read completely, for support. Later copies keep it.
static std::string WithUnreadable(const std::string& json, const ClusterRead& before) {
  const std::string name = "_unreadable";
  std::string unreadable = before.IsDamaged ? base::JsonOf(before.Json) : "";
  if (before.Json.find(name) != std::string::npos) {
    for (const auto& [member, value] : base::JsonMembers(before.Json)) {
      if (member == name) unreadable = value;
    }
  }
  return unreadable.empty() ? json : json.substr(0, json.size() - 1) + ",\"" + name + "\":" + unreadable + "}";
}

SharedTask<> CloudSaveCluster::WriteAsync(CloudSaveWork work, std::shared_ptr<const SaveDataBase> section,
                                          ClusterRead madeFrom, Flush flush) const {
  const Storage& storage = work.storage;
  const std::string key = "vtlsave" + Name, json = section ? section->Json() : madeFrom.Json;
  const std::shared_ptr<server::IStorageObject> object = co_await storage->LoadAsync(Type);
  work.token.ThrowIfCancelled();
  if (!storage->IsSynced()) throw base::InvalidOperation("the storage is not synchronized");
  if (section) {
    const std::lock_guard lock(object->Content());
    ICloudPayload& payload = PayloadOf(*object);
    if (payload.Json != madeFrom.Json)
      throw MustUploadAgain("a copy from another device has arrived since the upload began");
    payload.SchemaVersion = section->CurrentSchemaVersion();
    payload.UpdatedAt = section->LastUpdateTime();
    payload.Json = WithUnreadable(json, madeFrom);
  }
  SharedTask<FlushResult> flushing;
  // CacheDisabled: the settings of the storage do not allow marks.
  if (storage->TryMarkDirty(Type) == server::MarkDirtyStatus::CacheDisabled) {
    flushing = storage->Flush(object);
  } else {
    storage->MarkDirty(object);
    flushing = flush(object);
  }
  co_await base::Settled(flushing);
  const auto* const unsaved = base::As<server::FailedToSaveLocalError>(flushing.Failure());
  if (unsaved && unsaved->Definition.Key != key) throw MustUploadAgain(unsaved->what());
  ThrowUnlessUploaded(flushing.Result(), key);
}

SharedTask<std::shared_ptr<VortelCloudProgress>> CloudSaveCluster::ReadLegacyAsync(Storage storage) {
  const server::LoadResult<VortelCloudProgress> result = co_await storage->LoadWithOriginAsync<VortelCloudProgress>();
  const bool isStored = result.Origin == LoadOrigin::Local || result.Origin == LoadOrigin::Server;
  std::shared_ptr<VortelCloudProgress> legacy = isStored ? result.Object : nullptr;
  // Asks the server again: a save that counted as missing would be replaced for good.
  if (!isStored && result.Origin != LoadOrigin::DefaultNoServerData) {
    const auto asking = co_await base::Settled(storage->FetchRemoteAsync(StorageType::Of<VortelCloudProgress>()));
    if (base::As<base::InvalidData>(asking.Failure())) co_return nullptr;  // damaged for good
    legacy = std::static_pointer_cast<VortelCloudProgress>(asking.Result());
  }
  if (!legacy) co_return nullptr;
  const std::lock_guard lock(legacy->Content());
  co_return legacy->SchemaVersion < 2 ? legacy : nullptr;
}

ClusterRead CloudSaveCluster::FromLegacy(const VortelCloudProgress& legacy) const {
  const std::lock_guard lock(legacy.Content());
  if (IsWallet()) {
    const auto wallet = std::make_shared<CloudWallet>(WalletData::FromBalances(legacy.Coins, legacy.Gems));
    wallet->isLegacy = true;
    return {.Known = true, .HasData = true, .Data = wallet};
  }
  if (Name != ProgressData().Name()) return {.Known = true};
  const auto progress = std::make_shared<ProgressData>();
  progress->CurrentLevel = progress->MaxLevel = legacy.MaxLevel;
  progress->BestScore = legacy.BestScore;
  progress->BringIntoRange();
  return {.Known = true, .HasData = true, .Data = progress};
}

}  // namespace game
