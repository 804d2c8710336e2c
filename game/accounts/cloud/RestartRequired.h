#pragma once
#include <memory>
#include <string>

#include "game/Game.h"
#include "game/accounts/cloud/GameReboot.h"

namespace game {
class PopupHandle;

// The last resort when the game cannot begin anew by itself: a popup that asks the player to close and reopen it, and
// comes back until he does.
class RestartRequired : public Component {
 public:
  static constexpr double RetrySeconds = 0.5;

  static void Show(RestartReason reason);  // a deleted account stays the reason
  static void ResetStatics();              // nobody is asked any more

  static std::string Title(RestartReason reason);
  static std::string Message(RestartReason reason);

  // ---- for callers outside this game ----
  static bool IsRequired();

 private:
  void OnFrame() override;
  void TryOpen();

  RestartReason reason_ = RestartReason::ProgressRestored;
  std::shared_ptr<PopupHandle> handle_;
  double next_ = 0;  // real time
};

}  // namespace game
