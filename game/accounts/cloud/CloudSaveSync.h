#pragma once
#include <memory>

#include "base/Event.h"
#include "base/SharedTask.h"

namespace server {
class INakamaApiService;
}

namespace game {

// Keeps the save of this device and its copy in the cloud in step, while the player is signed in with a linked account.
// First it brings both together, once in each run and for each account; when that changes something here, the game
// begins anew with it. From then on it uploads what the game saves. What fails is tried again with the next step.
class CloudSaveSync {
 public:
  inline static base::Event<> Restored;  // the account's progress is on this device
  static bool IsRestored();

  static void AutoStart();  // before the SDK starts; forgets everything of an earlier run
  static void Start(std::shared_ptr<server::INakamaApiService> api);  // there is a server client
  static bool IsActive();                                             // switched on, and there is a server client

  // A step, every few seconds. `flushNow` leaves the game no time to change more first.
  static void Tick(bool flushNow);

  // For whoever changes the account.
  static void OnAccountLinked(bool switched);  // to another account, whose progress counts from now on
  // The account's progress does not come now. When what is here is another person's, the game begins anew without it.
  static void BeginWithoutProgress();
  static void OnAccountDeleted() { Forget(); }
  static void OnSignedOut() { Forget(); }

  // Before a sign-out: uploads everything. False when some of it is only on this device.
  static base::SharedTask<bool> PushAllAsync();

 private:
  static void Forget();
};

}  // namespace game
