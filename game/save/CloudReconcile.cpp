#include "game/save/CloudReconcile.h"

#include "game/save/SaveData.h"
#include "game/save/SaveDataBase.h"

namespace game {

static bool IsNewer(const SaveDataBase& cloud, const SaveDataBase& local) {
  return cloud.SchemaVersion() > local.CurrentSchemaVersion();
}

ReconcileResult CloudReconcile::Restore(SaveDataBase& local, const SaveDataBase* cloud, bool cloudHasData,
                                        bool replaceLocal, bool localChangedSinceSync) {
  const bool wasSpent = local.IsEmpty() && localChangedSinceSync;  // down to what a new player has
  if (!cloudHasData) return {.UploadNeeded = !local.IsEmpty() || wasSpent};
  if (!cloud || IsNewer(*cloud, local)) return {};
  // Changed here, and no merging: also who has spent everything is no new player.
  const bool hasOwn = localChangedSinceSync && local.CloudWinsUnlessLocalChanged();
  if (replaceLocal || (!hasOwn && (local.IsEmpty() || local.CloudWinsUnlessLocalChanged()))) {
    if (local.ContentEquals(cloud)) return {};
    SaveData::Replace(*cloud);
    return {.LocalChanged = true};
  }
  const std::string before = local.ContentJson();
  if (!hasOwn) local.MergeWith(cloud);
  const ReconcileResult result{.LocalChanged = local.ContentJson() != before,
                               .UploadNeeded = !local.ContentEquals(cloud)};
  if (result.LocalChanged) SaveData::Commit(local);  // whoever hears of it may unload the save
  return result;
}

std::unique_ptr<SaveDataBase> CloudReconcile::MergeForUpload(const SaveDataBase& local, const SaveDataBase* cloud,
                                                             bool cloudHasData) {
  if (local.IsEmpty()) return nullptr;
  if (cloudHasData && local.ContentEquals(cloud)) return nullptr;
  std::unique_ptr<SaveDataBase> merged = local.MakeNew();
  merged->ReadJson(local.Json());
  if (!cloudHasData || !cloud) return merged;
  if (IsNewer(*cloud, local)) return nullptr;
  merged->MergeWith(cloud);
  return merged->ContentEquals(cloud) ? nullptr : std::move(merged);
}

}  // namespace game
