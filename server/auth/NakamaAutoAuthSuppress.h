#pragma once
#include <atomic>
#include <functional>
#include <mutex>
#include <optional>

namespace server {

// Remembers that the player has signed out and wants to stay signed out, until the player or the game asks for a
// sign-in. A new value applies at once, on any thread, and is stored on the main thread.
class NakamaAutoAuthSuppress {
 public:
  static void Prime();                             // reads the stored value; call first, on the main thread
  static bool IsSuppressed();                      // false on other threads while the value was not read
  static std::optional<bool> TryPeekSuppressed();  // empty while the value was not read
  static void SetSuppressed(bool value);
  // Like SetSuppressed, but stores the value with `persist`, on the calling thread. Returns false if that throws: the
  // value that `readPersisted` returns then applies, if it can be read.
  static bool TrySetSuppressed(bool value, const std::function<void(bool)>& persist,
                               const std::function<bool()>& readPersisted);
  static void Forget() { cached_ = unknown; }  // for tests that change the player's folder

 private:
  static void Load();
  static constexpr int unknown = -1;
  inline static std::recursive_mutex sync_;  // recursive: the callbacks may use this class
  inline static std::atomic<int> cached_ = unknown;
};

}  // namespace server
