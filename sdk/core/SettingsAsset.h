#pragma once
#include <memory>
#include <string>

#include "base/Record.h"

namespace sdk {

// Settings that are made with the build: a record for each class, in "settings/NAME.json" among the assets. The name is
// that of the class without "Asset" at its end.
class SettingsAsset {
 public:
  // None, with a line in the log, when the build has no such settings. They are read once.
  template <class T>
  static std::shared_ptr<const T> Load() {
    static Cached<T> cached;
    if (cached.generation == generation_) return cached.settings;
    cached.generation = generation_;
    auto settings = std::make_shared<T>();
    const std::string json = Read(T::Fields().name);
    const bool found = !json.empty() && base::FromJson(json, *settings);
    return cached.settings = found ? settings : nullptr;
  }
  template <class T>
  static T LoadOrDefault() {  // then a copy, with the constructor's values
    const auto settings = Load<T>();
    return settings ? *settings : T();
  }
  static void ClearCache() { ++generation_; }

 private:
  template <class T>
  struct Cached {
    std::shared_ptr<const T> settings;
    int generation = -1;
  };
  static std::string Read(std::string className);
  inline static int generation_ = 0;
};

}  // namespace sdk
