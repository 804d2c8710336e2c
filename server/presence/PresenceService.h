#pragma once
#include <memory>
#include <mutex>
#include <string>

#include "sdk/core/OstraLifecycleService.h"
#include "sdk/identity/IIdentityService.h"
#include "server/core/INakamaApiEvents.h"
#include "server/core/NakamaSettingsAsset.h"
#include "server/presence/PresenceTransportRunner.h"

namespace server {

// Shows the player online to the server and to his friends for as long as he is signed in; away while the game is in
// the background, when the settings want that. Made by the package when presence is switched on. Main thread, except
// for what the events of a sign-out call.
class PresenceService : public std::enable_shared_from_this<PresenceService> {
 public:
  struct Needs {
    std::shared_ptr<IPresenceClient> client = {};
    std::shared_ptr<IIdentityService> identityService = {};
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
    std::shared_ptr<sdk::OstraLifecycleService> lifecycleService = {};
  };
  explicit PresenceService(Needs needs) : needs_(std::move(needs)) {}

  void Start(INakamaApiEvents& events);  // once
  base::SharedTask<> ShutdownAsync();    // says good-bye when the settings want that
  const std::shared_ptr<FriendsPresenceService>& Friends() const { return friends_; }
  PresenceTransport TransportInUse() const { return transport_->InUse(); }

 private:
  void OnAuthenticationCompleted(std::string userId, bool recovered);
  base::SharedTask<> OnPreLogout(base::CancellationToken token);
  base::SharedTask<> OnLogout();
  void OnPause(bool isPaused);
  base::SharedTask<> RunAsync(base::SharedTask<> previous, std::string userId, base::CancellationToken token);
  base::SharedTask<> StopRun();  // ends with it
  void ForgetFriends();
  PresenceRef CurrentPresence() const;

  const Needs needs_;
  const std::shared_ptr<FriendsPresenceService> friends_ = std::make_shared<FriendsPresenceService>();
  std::shared_ptr<PresenceTransportRunner> transport_;
  base::Subscription pause_;
  base::SharedTask<> goodBye_;  // the latest; main thread
  mutable std::mutex mutex_;    // guards what follows
  bool isAuthenticated_ = false, isInBackground_ = false;
  std::string friendsOf_;
  base::CancellationSource stop_;
  base::SharedTask<> run_;
};

}  // namespace server
