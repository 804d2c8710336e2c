#pragma once
#include <memory>

namespace game {
class SaveDataBase;

struct ReconcileResult {
  bool LocalChanged = false;  // the section holds something else than before
  bool UploadNeeded = false;  // it holds something that the cloud does not have
};

// Decides what becomes of a section of the save and its copy in the cloud. The cloud save calls it and does what it
// says; a copy that a newer version of the game has written is left alone. There may be no copy.
class CloudReconcile {
 public:
  // At the sign-in. What is to be replaced or has changed is what CloudSyncState says.
  static ReconcileResult Restore(SaveDataBase& local, const SaveDataBase* cloud, bool cloudHasData, bool replaceLocal,
                                 bool localChangedSinceSync);
  // Later: what the cloud should get, or none. The section stays as it is.
  // Instead of both together, what is here alone; none for a copy that a newer version has written.
  static std::unique_ptr<SaveDataBase> ReplaceForUpload(const SaveDataBase& local, const SaveDataBase* cloud);
  static std::unique_ptr<SaveDataBase> MergeForUpload(const SaveDataBase& local, const SaveDataBase* cloud,
                                                      bool cloudHasData);
};

}  // namespace game
