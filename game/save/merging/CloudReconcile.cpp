#include "game/save/merging/CloudReconcile.h"

#include "game/save/SaveData.h"
#include "game/save/sections/SaveDataBase.h"

namespace game {

static bool IsNewer(const SaveDataBase& cloud, const SaveDataBase& local) {
  return cloud.SchemaVersion() > local.CurrentSchemaVersion();
}

static std::unique_ptr<SaveDataBase> CopyOf(const SaveDataBase& section) {
  std::unique_ptr<SaveDataBase> copy = section.MakeNew();
  copy->ReadJson(section.Json());
  return copy;
}

ReconcileResult CloudReconcile::Restore(SaveDataBase& local, const SaveDataBase* cloud, bool cloudHasData,
                                        bool replaceLocal, bool localChangedSinceSync) {
  // True for a section that is exchanged as a whole and has changed here. Such a section counts even if it is empty,
  // since the player may have spent everything.
  const bool hasOwn = localChangedSinceSync && local.CloudWinsUnlessLocalChanged();
  if (!cloudHasData) return {.UploadNeeded = !local.IsEmpty() || hasOwn};
  if (!cloud || IsNewer(*cloud, local)) return {};
  if (replaceLocal || (!hasOwn && (local.IsEmpty() || local.CloudWinsUnlessLocalChanged()))) {
    if (local.EqualsWithCopies(cloud)) return {};
    SaveData::Replace(*cloud);
    return {.LocalChanged = true};
  }
  const std::unique_ptr<SaveDataBase> before = CopyOf(local);
  if (!hasOwn) local.MergeWith(cloud);
  const ReconcileResult result{.LocalChanged = !local.ContentEquals(before.get()),
                               .UploadNeeded = !local.EqualsWithCopies(cloud)};
  const bool isStored = local.EqualsWithCopies(before.get());
  // CommitMerged keeps the time stamp. With a new time stamp, the merged section would count as newer than what the
  // player has won on another device, and two devices would replace each other's sections forever. A subscriber of
  // Saved may unload the save: do not use `local` afterwards.
  if (!isStored) SaveData::CommitMerged(local);
  return result;
}

bool CloudReconcile::HasNews(const SaveDataBase& local, const SaveDataBase* cloud) {
  if (!cloud || IsNewer(*cloud, local)) return false;
  if (local.IsEmpty()) return !local.EqualsWithCopies(cloud);
  if (local.ContentEquals(cloud)) return false;
  const std::unique_ptr<SaveDataBase> merged = CopyOf(local);
  merged->MergeWith(cloud);
  return !merged->ContentEquals(&local);
}

std::unique_ptr<SaveDataBase> CloudReconcile::ReplaceForUpload(const SaveDataBase& local, const SaveDataBase* cloud) {
  if (cloud && IsNewer(*cloud, local)) return nullptr;
  std::unique_ptr<SaveDataBase> copy = CopyOf(local);
  if (cloud) copy->Outdate(*cloud);
  return copy;
}

std::unique_ptr<SaveDataBase> CloudReconcile::MergeForUpload(const SaveDataBase& local, const SaveDataBase* cloud,
                                                             bool cloudHasData) {
  if (local.IsEmpty()) return nullptr;
  if (cloudHasData && local.EqualsWithCopies(cloud)) return nullptr;
  std::unique_ptr<SaveDataBase> merged = CopyOf(local);
  if (!cloudHasData || !cloud) return merged;
  if (IsNewer(*cloud, local)) return nullptr;
  merged->MergeWith(cloud);
  merged->Outdate(*cloud);
  if (local.CloudWinsUnlessLocalChanged()) return merged;  // exchanged as a whole
  // Uploads nothing if the cloud's copy would stay the same after a merge with this section. Otherwise values that each
  // device keeps for itself would go back and forth forever.
  const std::unique_ptr<SaveDataBase> taught = CopyOf(*cloud);
  taught->MergeWith(merged.get());
  return taught->EqualsWithCopies(cloud) ? nullptr : std::move(merged);
}

}  // namespace game
