#pragma once
#include <memory>

#include "sdk/identity/stickyid/AndroidLegacyStickyIdProvider.h"
#include "sdk/identity/stickyid/IStickyIdStorage.h"

namespace game {

// Stores nothing: decides whether the provider's id is kept for this launch. An id made from the engine's name for the
// device is not kept, so that it is replaced as soon as the phone returns a name of its own.
class AndroidLegacyStickyIdStorage : public IStickyIdStorage {
 public:
  explicit AndroidLegacyStickyIdStorage(std::shared_ptr<AndroidLegacyStickyIdProvider> provider);
  bool IsReady() override;
  std::string Load() override;
  bool Save(const std::string& id) override;
  bool Delete() override;

 private:
  const std::shared_ptr<AndroidLegacyStickyIdProvider> provider_;
  std::string stickyId_;
  bool isFallbackReturned_ = false, isOffMainThreadLogged_ = false;
};

}  // namespace game
