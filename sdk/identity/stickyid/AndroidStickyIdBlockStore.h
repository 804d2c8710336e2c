#pragma once
#include <functional>
#include <optional>

#include "sdk/identity/stickyid/AndroidStickyIdBackup.h"
#include "sdk/identity/stickyid/IStickyIdBlockStore.h"

namespace sdk {

// Keeps the sticky id in the Block Store, a storage of Google's services on Android that survives a reinstallation of
// the game. On a phone without these services, IsAvailable returns false, and nothing is read or stored.
class AndroidStickyIdBlockStore : public IStickyIdBlockStore {
 public:
  AndroidStickyIdBlockStore(std::shared_ptr<IdentityPlugin> plugin, std::shared_ptr<AndroidStickyIdBackup> backup)
      : plugin_(base::Given(std::move(plugin), "plugin")), backup_(base::Given(std::move(backup), "backup")) {}
  bool IsAvailable() override;
  void BeginRetrieve() override;
  StickyIdBlockStoreState RetrieveState() override;
  std::string RetrievedId() override;
  void EnsureStored(const std::string& id) override;
  void Delete() override;
  void RecordRestored() override;

 private:
  bool HasContext();
  bool CanCall();
  void Call(const char* name, const std::function<void()>& action);
  void ChangeRestoredMarker(const std::function<void(PrivateFile&)>& change);

  const std::shared_ptr<IdentityPlugin> plugin_;
  const std::shared_ptr<AndroidStickyIdBackup> backup_;
  std::optional<bool> isAvailable_;
};

}  // namespace sdk
