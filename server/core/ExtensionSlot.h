#pragma once
#include <memory>
#include <string>

#include "base/Log.h"
#include "server/core/SimpleName.h"

namespace server {

// Holds the game's implementation of an interface, through which the game takes part in a decision. Register it at the
// start, on the main thread. A later one replaces it.
//
//   AccountConflictResolverRegistry::Register(std::make_shared<GameAccountConflictResolver>(prompt));
template <class Extension>
class ExtensionSlot {
 public:
  static std::shared_ptr<Extension> Registered() { return Slot(); }
  static void Register(std::shared_ptr<Extension> extension) {  // null is ignored
    if (!extension) return;
    const Extension* const before = Slot().get();
    if (before && typeid(*before) != typeid(*extension)) {
      base::LogWarning("[Morvik.Nakama] Replacing previously registered {} '{}' with '{}'.",
                       SimpleName(typeid(Extension)), base::TypeName(typeid(*before)),
                       base::TypeName(typeid(*extension)));
    }
    Slot() = std::move(extension);
  }
  static void Clear() { Slot() = nullptr; }  // for tests

 private:
  static std::shared_ptr<Extension>& Slot() {
    static std::shared_ptr<Extension>& slot = *new std::shared_ptr<Extension>;
    return slot;
  }
};

}  // namespace server
