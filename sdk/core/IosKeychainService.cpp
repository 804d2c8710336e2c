/*
 * Keeps two separate string maps in memory, one for device values and one for account-bound
 * values, behind a single shared mutex. The public methods mostly just pick a map and hand it to
 * Find, Store or Erase, which take the lock themselves, so a caller of these must not hold it
 * already.
 */
#include "sdk/core/IosKeychainService.h"

#include <mutex>

namespace sdk {

std::string IosKeychainService::Find(const Values& values, const std::string& key, const std::string& otherwise) const {
  const std::shared_lock lock(mutex_);
  const auto found = values.find(key);
  // The string is copied before the lock is released, so later writes can't change it.
  return found == values.end() ? otherwise : found->second;
}
bool IosKeychainService::Store(Values& values, const std::string& key, const std::string& value) {
  const std::lock_guard lock(mutex_);
  values[key] = value;
  return true;
}
bool IosKeychainService::Erase(Values& values, const std::string& key) {
  const std::lock_guard lock(mutex_);
  // Erasing an absent key is no error: the result is still true.
  values.erase(key);
  return true;
}

bool IosKeychainService::HasKey(const std::string& key) const {
  const std::shared_lock lock(mutex_);
  // Looks at the device values only, not at the account-bound ones.
  return deviceValues_.contains(key);
}
std::string IosKeychainService::GetString(const std::string& key, const std::string& otherwise) const {
  return Find(deviceValues_, key, otherwise);
}
bool IosKeychainService::SetString(const std::string& key, const std::string& value) {
  return Store(deviceValues_, key, value);
}
bool IosKeychainService::DeleteKey(const std::string& key) { return Erase(deviceValues_, key); }

std::string IosKeychainService::GetAccountBoundString(const std::string& key, const std::string& otherwise) const {
  return Find(accountBoundValues_, key, otherwise);
}
bool IosKeychainService::SetAccountBoundString(const std::string& key, const std::string& value) {
  return Store(accountBoundValues_, key, value);
}
bool IosKeychainService::DeleteAccountBoundKey(const std::string& key) { return Erase(accountBoundValues_, key); }

}  // namespace sdk
