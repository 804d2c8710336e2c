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
  if (wasSpent && !replaceLocal) return {.UploadNeeded = !local.ContentEquals(cloud)};
  if (replaceLocal || local.IsEmpty() || (local.CloudWinsUnlessLocalChanged() && !localChangedSinceSync)) {
    if (local.ContentEquals(cloud)) return {};
    SaveData::Replace(*cloud);
    return {.LocalChanged = true};
  }
  const std::string before = local.ContentJson();
  local.MergeWith(cloud);
  const bool changed = local.ContentJson() != before;
  if (changed) SaveData::Commit(local);
  return {.LocalChanged = changed, .UploadNeeded = !local.ContentEquals(cloud)};
}

std::unique_ptr<SaveDataBase> CloudReconcile::MergeForUpload(const SaveDataBase& local, const SaveDataBase* cloud,
                                                             bool cloudHasData, bool localChangedSinceSync) {
  const bool wasSpent = local.IsEmpty() && localChangedSinceSync;
  if (local.IsEmpty() && !wasSpent) return nullptr;
  std::unique_ptr<SaveDataBase> merged = local.MakeNew();
  merged->ReadJson(local.Json());
  if (!cloudHasData || !cloud) return merged;
  if (IsNewer(*cloud, local)) return nullptr;
  if (!wasSpent) merged->MergeWith(cloud);
  return merged->ContentEquals(cloud) ? nullptr : std::move(merged);
}

}  // namespace game
