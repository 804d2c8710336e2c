#pragma once
#include <map>
#include <shared_mutex>

#include "sdk/core/IKeychainService.h"

namespace sdk {

// The keychain of iPhones. Account-bound values follow the player's Apple account to other devices, all other values
// stay on the device. Unused in this build, which has no such keychain; the values last as long as the object.
class IosKeychainService : public IKeychainService {
 public:
  bool IsReady() const override { return IsProtectedDataAvailable(); }

  bool HasKey(const std::string& key) const override;
  std::string GetString(const std::string& key, const std::string& otherwise = "") const override;
  bool SetString(const std::string& key, const std::string& value) override;
  bool DeleteKey(const std::string& key) override;

  std::string GetAccountBoundString(const std::string& key, const std::string& otherwise = "") const override;
  bool SetAccountBoundString(const std::string& key, const std::string& value) override;
  bool DeleteAccountBoundKey(const std::string& key) override;

 protected:
  virtual bool IsProtectedDataAvailable() const { return true; }  // false until the phone is unlocked after a restart

 private:
  using Values = std::map<std::string, std::string>;
  std::string Find(const Values& values, const std::string& key, const std::string& otherwise) const;
  bool Store(Values& values, const std::string& key, const std::string& value);
  bool Erase(Values& values, const std::string& key);

  mutable std::shared_mutex mutex_;
  Values deviceValues_, accountBoundValues_;
};

}  // namespace sdk
