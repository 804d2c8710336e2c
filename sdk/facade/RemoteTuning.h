#pragma once
#include <string>
#include <utility>

#include "base/Record.h"

namespace sdk {

// Stores the remote-tuning items: records that change the game without an update, by class name. Game code reads them
// through MorvikTevla. They come from engine::Files::TuningFile, one JSON object from class name to record. Main thread
// only.
class RemoteTuning {
 public:
  static void Load();       // for the start-up; loads no items if the build's settings disable remote tuning
  static void LoadOnce() {  // for callers before the start-up
    if (loads_ == 0) Load();
  }

  static bool Has(const std::string& className);

  // Returns the item of this class, or the defaults of T if the tuning lacks it. Cheap enough for each frame.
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
