#pragma once
#include <optional>
#include <string>

#include "sdk/identity/stickyid/IdentityPlugin.h"

namespace game {

// The copy of the sticky id that the phone's services keep when the game's data are cleared. A phone without them, or
// one whose services fail, is as good as one that has no copy.
class AndroidStickyIdBlockStore {
 public:
  using State = IdentityPlugin::RetrieveState;
  explicit AndroidStickyIdBlockStore(std::shared_ptr<IdentityPlugin> plugin) : plugin_(std::move(plugin)) {}
  bool IsAvailable();
  void BeginRetrieve() {
    Call("startRetrieve", [this] { plugin_->StartRetrieve(); });
  }
  State RetrieveState();
  std::optional<std::string> RetrievedId();  // empty for none; no text when it cannot be read now
  void EnsureStored(const std::string& id) {
    Call("ensureStored", [&] { plugin_->EnsureStored(id); });
  }
  void Delete() {
    Call("delete", [this] { plugin_->DeleteStored(); });
  }

 private:
  void Call(const char* name, const std::function<void()>& action);
  const std::shared_ptr<IdentityPlugin> plugin_;
  std::optional<bool> isAvailable_;
};

}  // namespace game
