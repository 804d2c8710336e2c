#pragma once
#include <memory>

namespace game {
class SaveDataBase;

struct ReconcileResult {
  bool LocalChanged = false;  // the local section has other content than before
  bool UploadNeeded = false;  // the local section has content that the cloud lacks
};

// Decides what happens to a section of the save and to its copy in the cloud. The cloud save calls it, and uploads what
// it returns. A copy that a newer version of the game has written is left alone. `cloud` may be null.
class CloudReconcile {
 public:
  // Call it at the sign-in. Merges the cloud's copy into `local`, or replaces `local` by it. `localChangedSinceSync`
  // (see CloudSyncState) only matters for sections with CloudWinsUnlessLocalChanged.
  static ReconcileResult Restore(SaveDataBase& local, const SaveDataBase* cloud, bool cloudHasData, bool replaceLocal,
                                 bool localChangedSinceSync);
  // Returns true if a merge with the cloud's copy would change `local`. Changes nothing. Not for the wallet, see
  // CloudWallet::HasNews.
  static bool HasNews(const SaveDataBase& local, const SaveDataBase* cloud);
  // Call one of these after the sign-in. They return the section to upload, or null if there is nothing to upload;
  // `local` stays as it is. MergeForUpload returns both copies merged. ReplaceForUpload returns `local` alone, and null
  // only if a newer version has written the cloud's copy.
  static std::unique_ptr<SaveDataBase> ReplaceForUpload(const SaveDataBase& local, const SaveDataBase* cloud);
  static std::unique_ptr<SaveDataBase> MergeForUpload(const SaveDataBase& local, const SaveDataBase* cloud,
                                                      bool cloudHasData);
};

}  // namespace game
