#pragma once
#include <string>
#include <utility>

#include "base/Record.h"

namespace sdk {

// The store of remote-tuning items: records that change the game without an update, filed under their class names. The
// game asks for them through MorvikTevla. They come from engine::Files::TuningFile, one JSON object from class name to
// record. Main thread only.
class RemoteTuning {
 public:
  static void Load();       // for the start-up; nothing when the settings of the build say so
  static void LoadOnce() {  // for whoever is earlier
    if (loads_ == 0) Load();
  }

  static bool Has(const std::string& className);

  // The item of this class, or one with the constructor's values. Costs next to nothing.
  template <class T>
  static const T& Item() {
    static T item;
    static int readAt = 0;
    if (std::exchange(readAt, loads_) == loads_) return item;
    item = T();
    if (const std::string json = JsonOf(T::Fields().name); !json.empty()) base::FromJson(json, item);
    return item;
  }

 private:
  static std::string JsonOf(const std::string& className);
  inline static int loads_ = 0;
};

}  // namespace sdk
