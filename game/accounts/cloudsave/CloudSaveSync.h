#pragma once
#include <memory>

#include "base/Event.h"
#include "base/SharedTask.h"

namespace server {
class INakamaApiService;
}

namespace game {

// Keeps the local save and its copy in the cloud equal while the player is signed in with a linked account. First it
// merges the two, or replaces one by the other, as `ProgressArrival` decides: after each start of the program and each
// change of the account. If that changes the local save, the game restarts with it. From then on, everything that
// the game saves is uploaded. Failed operations are repeated later.
class CloudSaveSync {
 public:
  // Raised when the local save lacks nothing of its copy in the cloud; uploads may still follow. If the game has to
  // restart for this, raised just before the restart.
  inline static base::Event<> Restored;
  static bool IsRestored();

  // The first upload of the whole save since the player has signed in. Until it has arrived, the player must not think
  // that the progress is safe.
  enum class Upload {
    Awaited,
    Late,  // has failed or takes too long. It is repeated, and may still arrive
    Arrived,
  };
  static Upload FirstUpload();

  // Call it before the SDK starts. Calls Start as soon as there is a server client. After a restart by GameReboot,
  // first forgets everything from before the restart.
  static void AutoStart();
  static void Start(std::shared_ptr<server::INakamaApiService> api);
  static bool IsActive();  // the cloud save is switched on, and there is a server client

  // Does the next step. Called by CloudSaveSyncHost every few seconds. `flushNow` uploads changes at once, without
  // waiting for more of them.
  static void Tick(bool flushNow);

  // Call it when the player has linked a login. `switched`: the login has led to another account, whose progress is
  // used from now on.
  static void OnAccountLinked(bool switched);
  // Call it if the account's progress does not arrive after OnAccountLinked. If the local progress belongs to another
  // person, the game restarts without this progress.
  static void BeginWithoutProgress();
  static void OnAccountDeleted() { Forget(); }
  static void OnSignedOut();

  // Call it before a sign-out: uploads the whole save if the account is linked. Returns false if that fails, and true
  // if there is nothing to upload, as for a guest.
  static base::SharedTask<bool> PushAllAsync();

 private:
  static void Forget();
};

}  // namespace game
