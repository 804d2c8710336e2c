#pragma once
#include <atomic>
#include <functional>
#include <mutex>
#include <optional>

namespace server {

// Remembers that the player has signed out and wants to stay so: nobody signs him in again until he or the game asks
// for it. The store is read and written on the main thread; whatever another one sets counts at once.
class NakamaAutoAuthSuppress {
 public:
  static void Prime();                             // reads it, so that the others know it without the store
  static bool IsSuppressed();                      // false while it cannot be read
  static std::optional<bool> TryPeekSuppressed();  // none until one of the others was called
  static void SetSuppressed(bool value);
  // The same with another store. False when its writer throws; then what the store has now counts, if it can be read.
  static bool TrySetSuppressed(bool value, const std::function<void(bool)>& persist,
                               const std::function<bool()>& readPersisted);
  static void Forget() { cached_ = unknown; }  // the player's folder is another one

 private:
  static void Load();
  static constexpr int unknown = -1;
  inline static std::recursive_mutex sync_;  // for each change; the callbacks may ask, too
  inline static std::atomic<int> cached_ = unknown;
};

}  // namespace server
