#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <utility>

#include "base/Record.h"

namespace sdk {

// Settings that are made with the build: a record for each class, in "settings/NAME.json" among the assets. The name is
// that of the class without "Asset" at its end.
class SettingsAsset {
 public:
  // None, with a line in the log, when the build has no such settings. They are read once. From any thread.
  template <class T>
  static std::shared_ptr<const T> Load() {
    const int generation = generation_;
    {
      const std::lock_guard lock(mutex_);
      if (CacheOf<T>().generation == generation) return CacheOf<T>().settings;
    }
    // Without the lock: whoever hears the log may wait for a thread that loads settings, too.
    const std::string assetName = AssetNameOf(T::Fields().name);
    LogLoading(assetName);
    std::shared_ptr<const T> settings = LoadFromPreloadedAssets<T>();
    if (!settings) settings = LoadFromResources<T>(assetName);
    if (!settings) Diagnose(T::Fields().name);
    const std::lock_guard lock(mutex_);
    Cached<T>& cached = CacheOf<T>();
    if (cached.generation != generation) cached = {settings, generation};  // else another thread was faster
    return cached.settings;
  }
  template <class T>
  static T LoadOrDefault() {  // then a copy, with the constructor's values
    const auto settings = Load<T>();
    return settings ? *settings : T();
  }
  template <class T>  // by the name of its file, read each time; none when there is no such file
  static std::shared_ptr<const T> LoadFromResources(const std::string& assetName) {
    const std::string json = Read(assetName);
    auto settings = std::make_shared<T>();
    return !json.empty() && base::FromJson(json, *settings) ? settings : nullptr;
  }
  // What a part of the program brings along itself comes before the files.
  template <class T>
  static void Preload(T settings) {
    Preloaded<T>() = std::make_shared<const T>(std::move(settings));
    ClearCache<T>();
  }
  template <class T>
  static std::shared_ptr<const T> LoadFromPreloadedAssets() {
    return Preloaded<T>();
  }
  template <class T>  // the next Load reads them again
  static void ClearCache() {
    const std::lock_guard lock(mutex_);
    CacheOf<T>() = {};
  }
  static void ClearCache() { ++generation_; }  // of all classes

  static std::string AssetNameOf(std::string className);
  static std::string Read(const std::string& assetName);  // as JSON; empty when there are none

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
  inline static std::mutex mutex_;  // guards what is cached
};

}  // namespace sdk
