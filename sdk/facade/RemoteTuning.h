#pragma once
#include <string>

#include "base/Record.h"

namespace sdk {

// The store of remote-tuning items: records that change the game without an update, filed under their class names. The
// game asks for them through MorvikTevla. Main thread only.
class RemoteTuning {
 public:
  // The asset with the items, "tuning/live.json" at first: one JSON object, from class name to record. Without a name
  // every item has its constructor's values. Before the start-up; for tests and driven runs.
  static void SetAsset(const std::string& name);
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
