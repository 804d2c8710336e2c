#pragma once
#include <memory>
#include <string>

#include "base/SharedTask.h"
#include "sdk/core/MorvikTevlaServices.h"

namespace sdk {

// Stores secrets and identifiers: session tokens, keys. Failures are logged, and return false or the given default.
// Thread-safe.
class IKeychainService : public Disposable, public std::enable_shared_from_this<IKeychainService> {
 public:
  void Dispose() override {}
  // Waits until IsReady returns true. Is cancelled after `timeoutSeconds`.
  virtual base::SharedTask<> WaitForReady(double timeoutSeconds, base::CancellationToken token = {});
  virtual bool IsReady() const = 0;

  virtual bool HasKey(const std::string& key) const = 0;
  virtual std::string GetString(const std::string& key, const std::string& otherwise = "") const = 0;
  virtual bool SetString(const std::string& key, const std::string& value) = 0;
  virtual bool DeleteKey(const std::string& key) = 0;  // also true if it was missing

  // The same for values that follow the player's Apple or Google account to other devices, if the platform supports it.
  virtual std::string GetAccountBoundString(const std::string& key, const std::string& otherwise = "") const {
    return GetString(key, otherwise);
  }
  virtual bool SetAccountBoundString(const std::string& key, const std::string& value) { return SetString(key, value); }
  virtual bool DeleteAccountBoundKey(const std::string& key) { return DeleteKey(key); }
};

}  // namespace sdk
