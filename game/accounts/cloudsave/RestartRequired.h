#pragma once
#include <memory>
#include <string>

#include "game/accounts/cloudsave/GameReboot.h"
#include "game/common/Game.h"

namespace game {
class PopupHandle;

// The last resort if the game cannot restart by itself: a popup that asks the player to close and reopen the game. It
// opens again until the player does so.
class RestartRequired : public Component {
 public:
  static constexpr double RetrySeconds = 0.5;

  static void Show(RestartReason reason);  // a later call does not replace the reason AccountDeleted
  static void ResetStatics();              // the popup does not open again

  static std::string Title(RestartReason reason);
  static std::string Message(RestartReason reason);

  // ---- for callers outside this game ----
  static bool IsRequired();

 private:
  void OnFrame() override;
  void TryOpen();

  RestartReason reason_ = RestartReason::ProgressRestored;
  std::shared_ptr<PopupHandle> handle_;
  double next_ = 0;  // by Clock::ForegroundTime
};

}  // namespace game
