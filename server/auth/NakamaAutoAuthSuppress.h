#pragma once
#include <atomic>
#include <optional>

namespace server {

// Remembers that the player has signed out and wants to stay so: nobody signs him in again until he or the game asks
// for it. Main thread; only TryPeek from any.
class NakamaAutoAuthSuppress {
 public:
  static bool IsSuppressed();
  static void SetSuppressed(bool value);
  static std::optional<bool> TryPeekSuppressed();  // none until the first of the others was called
  static void Forget() { cached_ = unknown; }      // the player's folder is another one

 private:
  static constexpr int unknown = -1;
  inline static std::atomic<int> cached_ = unknown;
};

}  // namespace server
