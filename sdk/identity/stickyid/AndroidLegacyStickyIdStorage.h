#pragma once
#include <memory>

#include "sdk/identity/stickyid/AndroidLegacyStickyIdProvider.h"
#include "sdk/identity/stickyid/IStickyIdStorage.h"

namespace game {

// Stores nothing: it decides whether the provider's id holds for this launch. One of the engine's name does not, and
// gives way as soon as the phone gives a better one.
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
