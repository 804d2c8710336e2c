#pragma once
#include <string>

#include "base/Record.h"

namespace sdk {

// The store of remote-tuning items: records that change the game without an update, filed under their class names. The
// game asks for them through MorvikTevla. They come from engine::Files::TuningFile, one JSON object from class name to
// record. Main thread only.
class RemoteTuning {
 public:
  static void Load();  // for the start-up

  static bool Has(const std::string& className);

  // A copy of the item of this class, or one with the constructor's values.
  template <class T>
  static T Item() {
    T item;
    if (const std::string json = JsonOf(T::Fields().name); !json.empty()) base::FromJson(json, item);
    return item;
  }

 private:
  static std::string JsonOf(const std::string& className);
};

}  // namespace sdk
