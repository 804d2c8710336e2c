#pragma once
#include "base/SharedTask.h"

namespace game {

// Decides whether this device uses the game's server. It does if an account is linked on this device, or if the tuning
// switches the cloud save on.
class NakamaGate {
 public:
  static bool HasLinkedAccount();
  static bool ShouldRun();
  static void SetLinked(bool linked);
  // Returns true if no account is linked on this device, or if the server says that the account has no login. Returns
  // false if the server cannot be asked, for example because the server client does not run.
  static base::SharedTask<bool> IsSurelyUnlinkedAsync();

  // Returns true if the server has said that the current player's account has no login, and the player has never tried
  // to sign in on this device. If the account has a login later, another device has linked it.
  static bool HasNeverSignedIn();
  static void NoteNoLogin();  // call it when the server says so; has no effect after NoteSignIn
  // Call it before each attempt to sign in. The note is stored before this returns, so that it outlives a kill during
  // the attempt. It also stays after a failed attempt, since the server may have linked the login without an answer.
  static void NoteSignIn();
};

}  // namespace game
