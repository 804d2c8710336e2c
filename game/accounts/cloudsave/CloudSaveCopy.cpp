#include "game/accounts/cloudsave/CloudSaveCopy.h"

#include <algorithm>

#include "base/Log.h"
#include "game/accounts/CloudObjects.h"
#include "game/save/SaveData.h"
#include "game/save/merging/CloudSyncState.h"
#include "game/save/sections/ProgressData.h"

namespace game {
using base::SharedTask;

static bool IsAllThatCounts(const CloudSaveCluster& cluster) {
  return cluster.Name == ProgressData().Name() || cluster.IsWallet();
}

SharedTask<std::optional<CloudSaveCopy>> CloudSaveCopy::ReadAsync(CloudSaveWork work) {
  CloudSaveCopy copy;
  // On a slow line, a call for each section would take the better part of a minute.
  std::vector<server::StorageType> types = {server::StorageType::Of<VortelCloudProgress>()};
  for (const CloudSaveCluster* cluster : CloudSaveCluster::Enabled()) types.push_back(cluster->Type);
  co_await work.storage->LoadManyAsync(types);
  for (const CloudSaveCluster* cluster : CloudSaveCluster::Enabled()) {
    const ClusterRead read = co_await cluster->ReadAsync(work);
    if (!read.Known) co_return std::nullopt;
    if (!read.IsBlocked) copy.sections_.emplace_back(cluster, read);
    copy.isPartUnknown_ |= read.IsBlocked && IsAllThatCounts(*cluster);
  }
  if (std::ranges::all_of(copy.sections_, [](const auto& one) { return one.second.HasData; })) co_return copy;
  const std::shared_ptr<VortelCloudProgress> legacy = co_await CloudSaveCluster::ReadLegacyAsync(work.storage);
  for (auto& [cluster, cloud] : copy.sections_) {
    if (legacy && !cloud.HasData) cloud = cluster->FromLegacy(*legacy);
  }
  co_return copy;
}

const ProgressData* CloudSaveCopy::Progress() const {
  for (const auto& [cluster, cloud] : sections_) {
    if (const auto* progress = dynamic_cast<const ProgressData*>(cloud.Data.get())) return progress;
  }
  return nullptr;
}

std::string CloudSaveCopy::ProgressId() const {
  for (const auto& [cluster, cloud] : sections_) {
    if (cluster->IsWallet() && cloud.HasData) return static_cast<const CloudWallet&>(*cloud.Data).ProgressId();
  }
  return "";
}

bool CloudSaveCopy::HasProgress() const { return isPartUnknown_ || Progress(); }

bool CloudSaveCopy::HasOtherProgress() const {
  return isPartUnknown_ || std::ranges::any_of(sections_, [](const auto& one) {
           const auto& [cluster, cloud] = one;
           return IsAllThatCounts(*cluster) && cloud.HasData &&
                  !SaveData::Find(cluster->Name)->ContentEquals(cloud.Data.get());
         });
}

bool CloudSaveCopy::HasNews(const CloudSaveWork& work) const {
  return std::ranges::any_of(sections_, [&work](const auto& one) {
    const auto& [cluster, cloud] = one;
    if (cluster->IsWallet()) {
      return CloudWallet::HasNews(work.WalletSide(), static_cast<const CloudWallet*>(cloud.Data.get()));
    }
    return CloudReconcile::HasNews(*SaveData::Find(cluster->Name), cloud.Data.get());
  });
}

CloudSaveCopy::Outcome CloudSaveCopy::Restore(const CloudSaveWork& work, Way way) const {
  const bool replaces = way == Way::Replace;
  // All sections count as changed, even if some were uploaded before.
  if (way == Way::Keep) CloudSyncState::NoteKept(work.account);
  Outcome outcome;
  for (const auto& [cluster, cloud] : sections_) {
    if (way == Way::Keep && !cluster->IsWallet()) {
      outcome.uploads.insert(cluster->Name);
      continue;
    }
    SaveDataBase& local = *SaveData::Find(cluster->Name);
    ReconcileResult result;
    try {
      result = cluster->IsWallet() ? CloudWallet::Restore(work.WalletSide(),
                                                          static_cast<const CloudWallet*>(cloud.Data.get()), replaces)
                                   : CloudReconcile::Restore(local, cloud.Data.get(), cloud.HasData, replaces, false);
    } catch (...) {
      base::LogException("[CloudSave]");
      result.LocalChanged = true;  // the section has changed in memory; its file is written later
    }
    outcome.isChanged |= result.LocalChanged;
    if (result.UploadNeeded || cloud.IsDamaged) {
      outcome.uploads.insert(cluster->Name);
    } else if (cloud.HasData && local.CurrentSchemaVersion() >= cloud.Data->SchemaVersion()) {
      CloudSyncState::MarkSynced(work.account, &local);
    }
  }
  return outcome;
}

PendingLocalReset::CloudSave CloudSaveCopy::ForAnotherPlayer(const CloudSaveWork& work) const {
  const CloudWallet::Side side = work.WalletSide();
  PendingLocalReset::CloudSave save{.account = side.Account, .device = side.Device, .progressId = ProgressId()};
  for (const auto& [cluster, cloud] : sections_) {
    const auto* wallet = dynamic_cast<const CloudWallet*>(cloud.Data.get());
    // Leaves out a legacy wallet, since its JSON does not say that it is one.
    const bool isLegacy = wallet && wallet->isLegacy;
    if (cloud.HasData && !isLegacy) save.sections[cluster->Name] = cloud.Data->Json();
  }
  return save;
}

}  // namespace game
