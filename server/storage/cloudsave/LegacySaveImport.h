#pragma once
#include "server/storage/IStorageService.h"

namespace server {

// The save that a game kept before it had the synced storage. Main thread.
class ILegacySaveReader {
 public:
  virtual ~ILegacySaveReader() = default;
  virtual StorageType TargetType() const = 0;        // the class of object that takes it over
  virtual bool TryRead(IStorageObject& target) = 0;  // called with the object's lock held; false when there is none
};

// Moves that save into the storage, once for each installation, unless the account has data already. Main thread.
class LegacySaveImport : public std::enable_shared_from_this<LegacySaveImport> {
 public:
  using Token = base::CancellationToken;
  enum class Gate { Unknown = 0, AccountHasData = 1, Import = 2 };

  LegacySaveImport(std::shared_ptr<IStorageService> storage, std::shared_ptr<ILegacySaveReader> reader)
      : storage_(base::Given(std::move(storage), "storage")), reader_(base::Given(std::move(reader), "reader")) {}

  static constexpr const char* ImportedKey = "CloudSave.LegacyImported";  // a preference; 1 when it is done
  static bool IsDone();
  static void MarkDone();

  bool NeedsReload() const { return !target_ || target_->IsDeleted(); }
  base::SharedTask<> LoadLocalAsync(Token token = {});   // at the start: what there is, or the old save
  base::SharedTask<bool> ReloadAsync(Token token = {});  // whether it is a new default
  // Unknown while only the server could tell; with `force` nobody waits for it any longer.
  base::SharedTask<Gate> GetGateAsync(bool force, Token token = {});
  bool TryFill();
  base::SharedTask<> SaveAsync(Token token = {});

 private:
  base::SharedTask<Gate> ImportUnlessServerHasItAsync(bool force, Token token);
  Gate Warn(const std::string& message, Gate gate);  // each message once in a row

  const std::shared_ptr<IStorageService> storage_;
  const std::shared_ptr<ILegacySaveReader> reader_;
  std::shared_ptr<IStorageObject> target_, filled_;
  LoadOrigin origin_ = LoadOrigin::Unspecified;
  std::string lastWarning_;
};

}  // namespace server
