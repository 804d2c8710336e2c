#pragma once
#include <functional>
#include <memory>
#include <shared_mutex>

#include "base/SharedSlot.h"
#include "sdk/core/IKeychainService.h"

namespace sdk {

// The native half of a phone's keychain, the class "com.morvik.tevla.core.keychain.KeychainPlugin", whose methods have
// these names. Thread-safe. Throws if the phone refuses.
class KeychainPlugin {
 public:
  virtual ~KeychainPlugin() = default;
  virtual bool isReady() = 0;
  virtual bool setString(const std::string& key, const std::string& value) = 0;
  virtual bool hasKey(const std::string& key) = 0;
  virtual std::string getString(const std::string& key, const std::string& defaultValue) = 0;
  virtual bool deleteKey(const std::string& key) = 0;

  // Set by phone builds before the core starts. Returns null while the game has no Android activity. If `Create` is not
  // set, the core keeps its secrets in a file.
  inline static std::function<std::unique_ptr<KeychainPlugin>()> Create;
};

class AndroidKeychainService : public IKeychainService {
 public:
  AndroidKeychainService();
  void Dispose() override { plugin_.Exchange(nullptr); }  // destroyed after the last running call

  base::SharedTask<> WaitForReady(double timeoutSeconds, base::CancellationToken token = {}) override;
  bool IsReady() const override;
  bool HasKey(const std::string& key) const override;
  std::string GetString(const std::string& key, const std::string& otherwise = "") const override;
  bool SetString(const std::string& key, const std::string& value) override;
  bool DeleteKey(const std::string& key) override;

 private:
  template <class Answer, class Call>
  Answer Ask(const char* operation, Answer otherwise, Call call) const;

  mutable std::shared_mutex mutex_;
  base::SharedSlot<KeychainPlugin> plugin_;  // null if the plugin could not be created
};

}  // namespace sdk
