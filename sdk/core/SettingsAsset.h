#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <utility>

#include "base/Record.h"

namespace sdk {

// Settings that are fixed when the game is built: a record for each class, in "settings/NAME.json" among the assets.
// NAME is the class name without "Asset" at its end.
class SettingsAsset {
 public:
  // Returns null, and logs the reason, if the build has no such settings. The file is read once. Thread-safe.
  template <class T>
  static std::shared_ptr<const T> Load() {
    const int generation = generation_;
    {
      const std::lock_guard lock(mutex_);
      if (CacheOf<T>().generation == generation) return CacheOf<T>().settings;
    }
    // Logs and reads outside the lock, since a log subscriber may wait for another thread that loads settings.
    const std::string assetName = AssetNameOf(T::Fields().name);
    LogLoading(assetName);
    std::shared_ptr<const T> settings = LoadFromPreloadedAssets<T>();
    if (!settings) settings = LoadFromResources<T>(assetName);
    if (!settings) Diagnose(T::Fields().name);
    const std::lock_guard lock(mutex_);
    Cached<T>& cached = CacheOf<T>();
    if (cached.generation != generation) cached = {settings, generation};  // otherwise another thread was faster
    return cached.settings;
  }
  template <class T>
  static T LoadOrDefault() {  // returns a copy; default values if there are no settings
    const auto settings = Load<T>();
    return settings ? *settings : T();
  }
  template <class T>  // reads the file on each call; null if it cannot be read
  static std::shared_ptr<const T> LoadFromResources(const std::string& assetName) {
    const std::string json = Read(assetName);
    auto settings = std::make_shared<T>();
    return !json.empty() && base::FromJson(json, *settings) ? settings : nullptr;
  }
  // Provides settings from code. They win over the files.
  template <class T>
  static void Preload(T settings) {
    Preloaded<T>() = std::make_shared<const T>(std::move(settings));
    ClearCache<T>();
  }
  template <class T>
  static std::shared_ptr<const T> LoadFromPreloadedAssets() {
    return Preloaded<T>();
  }
  template <class T>  // the next Load reads the settings again
  static void ClearCache() {
    const std::lock_guard lock(mutex_);
    CacheOf<T>() = {};
  }
  static void ClearCache() { ++generation_; }  // of all classes

  static std::string AssetNameOf(std::string className);
  static std::string Read(const std::string& assetName);  // JSON; empty if there are no settings

 private:
  template <class T>
  struct Cached {
    std::shared_ptr<const T> settings;
    int generation = -1;
  };
  template <class T>
  static Cached<T>& CacheOf() {
    static Cached<T> cached;
    return cached;
  }
  template <class T>
  static std::shared_ptr<const T>& Preloaded() {
    static std::shared_ptr<const T> settings;
    return settings;
  }
  static void LogLoading(const std::string& assetName);
  static void Diagnose(const std::string& className);
  inline static std::atomic<int> generation_ = 0;
  inline static std::mutex mutex_;  // guards the caches
};

}  // namespace sdk
