#pragma once
#include <memory>

#include "sdk/identity/stickyid/AndroidLegacyStickyIdProvider.h"
#include "sdk/identity/stickyid/IStickyIdStorage.h"

namespace sdk {

// Stores nothing, since the provider computes the same id at each start. Load asks the phone only once, and returns the
// provider's id. If Android has no id for the device, Load returns an empty text, and asks again only after a Save.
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

}  // namespace sdk
