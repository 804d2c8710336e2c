#pragma once
#include <memory>

#include "base/Event.h"
#include "base/SharedTask.h"

namespace server {
class INakamaApiService;
}

namespace game {

// Keeps the local save and its copy in the cloud in step while the player is signed in with a linked account. First it
// brings both together, once in each run and for each account. If that changes the local save, the game restarts with
// it. From then on it uploads what the game saves. Whatever fails is tried again with the next step.
class CloudSaveSync {
 public:
  inline static base::Event<> Restored;  // raised when the account's progress is on this device
  static bool IsRestored();

  static void AutoStart();  // call it before the SDK starts; forgets everything of an earlier run
  static void Start(std::shared_ptr<server::INakamaApiService> api);  // call it when there is a server client
  static bool IsActive();  // the cloud save is switched on, and there is a server client

  // Does the next step. Call it every few seconds. `flushNow` uploads changes at once, without waiting for more of
  // them.
  static void Tick(bool flushNow);

  // Call it when the player has linked a login. `switched`: the login has led to another account, whose progress is
  // used from now on.
  static void OnAccountLinked(bool switched);
  // Call it if the account's progress does not arrive after OnAccountLinked. If the local progress belongs to another
  // person, the game restarts without this progress.
  static void BeginWithoutProgress();
  static void OnAccountDeleted() { Forget(); }
  static void OnSignedOut() { Forget(); }

  // Call it before a sign-out: uploads everything. Returns false if some of it is only on this device.
  static base::SharedTask<bool> PushAllAsync();

 private:
  static void Forget();
};

}  // namespace game
