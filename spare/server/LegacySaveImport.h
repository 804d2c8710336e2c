#pragma once
#include "server/storage/IStorageService.h"

namespace server {

// Reads the save that a game had before it used the synced storage. Main thread only.
class ILegacySaveReader {
 public:
  virtual ~ILegacySaveReader() = default;
  virtual StorageType TargetType() const = 0;  // the class that the save is imported to
  // Called with the object's lock held; returns false if there is no save.
  virtual bool TryRead(IStorageObject& target) = 0;
};

// Imports the game's earlier save into the storage, once for each installation, unless the account has data already.
// Main thread only.
class LegacySaveImport : public std::enable_shared_from_this<LegacySaveImport> {
 public:
  using Token = base::CancellationToken;
  enum class Gate { Unknown = 0, AccountHasData = 1, Import = 2 };

  LegacySaveImport(std::shared_ptr<IStorageService> storage, std::shared_ptr<ILegacySaveReader> reader)
      : storage_(base::Given(std::move(storage), "storage")), reader_(base::Given(std::move(reader), "reader")) {}

  // A preference: 1 once the import is done or not needed.
  static constexpr const char* ImportedKey = "CloudSave.LegacyImported";
  static bool IsDone();
  static void MarkDone();

  bool NeedsReload() const { return !target_ || target_->IsDeleted(); }
  // Call at the start: loads the stored object, or fills a new one with the old save.
  base::SharedTask<> LoadLocalAsync(Token token = {});
  base::SharedTask<bool> ReloadAsync(Token token = {});  // returns whether the object is a new default
  // Returns Unknown while only the server could tell. `force` decides even if the server cannot be asked, but returns
  // Unknown if the server's copy exists and cannot be taken over now.
  base::SharedTask<Gate> GetGateAsync(bool force, Token token = {});
  bool TryFill();
  base::SharedTask<> SaveAsync(Token token = {});  // after a failure, the next start of the game imports again

 private:
  base::SharedTask<Gate> ImportUnlessServerHasItAsync(bool force, Token token);
  Gate Warn(const std::string& message, Gate gate);  // logs a message unless it equals the previous one

  const std::shared_ptr<IStorageService> storage_;
  const std::shared_ptr<ILegacySaveReader> reader_;
  std::shared_ptr<IStorageObject> target_, filled_;
  LoadOrigin origin_ = LoadOrigin::Unspecified;
  std::string lastWarning_;
};

}  // namespace server
