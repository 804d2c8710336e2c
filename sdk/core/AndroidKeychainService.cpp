#include "sdk/core/AndroidKeychainService.h"

#include <mutex>

#include "base/Log.h"

namespace sdk {

AndroidKeychainService::AndroidKeychainService() {
  try {
    if (KeychainPlugin::Create) plugin_.Exchange(KeychainPlugin::Create());
    if (!plugin_.Get()) {
      base::LogError("[AndroidKeychainService] Cannot create the native KeychainPlugin: the current activity is null.");
    }
  } catch (...) {
    base::LogException("[AndroidKeychainService] Failed to create native KeychainPlugin on the main thread.");
  }
}

template <class Answer, class Call>
Answer AndroidKeychainService::Ask(const char* operation, Answer otherwise, Call call) const {
  const std::shared_ptr<KeychainPlugin> plugin = plugin_.Get();
  if (!plugin) {
    base::LogError("[AndroidKeychainService] {} skipped: native KeychainPlugin is not initialized.", operation);
    return otherwise;
  }
  try {
    return call(*plugin);
  } catch (...) {
    base::LogException("[AndroidKeychainService] " + std::string(operation) + " threw.");
    return otherwise;
  }
}

base::SharedTask<> AndroidKeychainService::WaitForReady(double timeoutSeconds, base::CancellationToken token) {
  const double patience = plugin_.Get() ? timeoutSeconds : 0;  // a missing plug-in will not appear later
  return IKeychainService::WaitForReady(patience, std::move(token));
}
bool AndroidKeychainService::IsReady() const {
  return Ask("IsReady", false, [](KeychainPlugin& plugin) { return plugin.isReady(); });
}
bool AndroidKeychainService::HasKey(const std::string& key) const {
  return Ask("HasKey", false, [&](KeychainPlugin& plugin) {
    const std::shared_lock lock(mutex_);
    return plugin.hasKey(key);
  });
}
std::string AndroidKeychainService::GetString(const std::string& key, const std::string& otherwise) const {
  return Ask("GetString", otherwise, [&](KeychainPlugin& plugin) {
    const std::shared_lock lock(mutex_);
    return plugin.getString(key, otherwise);
  });
}
bool AndroidKeychainService::SetString(const std::string& key, const std::string& value) {
  return Ask("SetString", false, [&](KeychainPlugin& plugin) {
    const std::lock_guard lock(mutex_);
    return plugin.setString(key, value);
  });
}
bool AndroidKeychainService::DeleteKey(const std::string& key) {
  return Ask("DeleteKey", false, [&](KeychainPlugin& plugin) {
    const std::lock_guard lock(mutex_);
    return plugin.deleteKey(key);
  });
}

}  // namespace sdk
