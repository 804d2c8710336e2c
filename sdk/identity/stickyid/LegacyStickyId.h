#pragma once
#include "sdk/identity/stickyid/IdentityPlugin.h"
#include "sdk/identity/stickyid/StickyIdService.h"

namespace game {

// The id by which earlier releases knew this device, made of a name that the phone gives it. Nothing is stored: it is
// the same as long as the phone answers the same. Main thread; empty on any other.
class LegacyStickyId {
 public:
  explicit LegacyStickyId(std::shared_ptr<IdentityPlugin> plugin) : plugin_(std::move(plugin)) {}
  StickyId Get();  // not persisted while the phone gives no name and the engine's has to do
  void Reset() { id_.clear(); }

  static std::string ComputeHash(const std::string& application, const std::string& source, const std::string& name);

 private:
  const std::shared_ptr<IdentityPlugin> plugin_;
  std::string id_;
};

}  // namespace game
