#pragma once
#include <mutex>

#include "base/SharedSlot.h"
#include "sdk/core/Result.h"
#include "sdk/identity/IIdentityService.h"
#include "server/core/INakamaApiEvents.h"
#include "server/presence/IPresenceClient.h"
#include "server/presence/PresenceBackgroundReporter.h"
#include "server/presence/PresenceTransportRunner.h"
#include "server/presence/friends/FriendsPresenceDebugView.h"

namespace server {

enum class PresenceError { Success = 0, NotReady = 1, Cancelled = 2, RequestFailed = 3 };
const base::EnumNames& NamesOf(PresenceError);

// The player's own presence. Found in the service registry while the package runs.
class IPresenceService {
 public:
  virtual ~IPresenceService() = default;
  virtual PresenceSnapshot CurrentSnapshot() const = 0;  // what the server is to know
};

// Shows the player online to the server and to his friends for as long as he is signed in; away while the game is in
// the background, when the settings want that. It works by itself once presence is switched on, and else does nothing.
// Made and ended on the main thread; the rest is for any.
class PresenceService : public IPresenceService,
                        public IPresenceStreamHost,
                        public std::enable_shared_from_this<PresenceService> {
 public:
  struct Needs {
    std::shared_ptr<IPresenceClient> client = {};  // which may also be an IPresenceStreamClient
    std::shared_ptr<IIdentityService> identityService = {};
    std::shared_ptr<INakamaApiEvents> apiEvents = {};
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
    std::shared_ptr<sdk::OstraLifecycleService> lifecycleService = {};  // may be none
    std::shared_ptr<IPresenceAnalytics> analytics = {};                 // none: those of the server client
  };
  static std::shared_ptr<PresenceService> Create(Needs needs);
  base::SharedTask<> ShutdownAsync();  // says good-bye first when the settings want that
  void Dispose();                      // at once

  const std::shared_ptr<PresenceDebugView>& DebugView() const { return debugView_; }
  const std::shared_ptr<FriendsPresenceService>& FriendsPresence() const { return friends_; }
  const std::shared_ptr<FriendsPresenceDebugView>& FriendsDebugView() const { return friendsDebugView_; }

  // One ping, after those that are under way. Never fails.
  using Answer = sdk::Result<PresencePingResult, PresenceError>;
  base::SharedTask<Answer> SendPresenceAsync(PresenceStatus status, PresenceMetadata metadata = {},
                                             base::CancellationToken token = {});
  std::int64_t NextPingHintSeconds() const { return nextPingHintSeconds_; }  // the server's wish; 0 for none

  // For whoever has a time of his own. Set before the first sign-in.
  std::function<double()> ClockOverride;
  PresenceUpdateRateLimiter::Delay DelayAsyncOverride;

  // ---- for the stream ----
  bool IsReady() const override { return needs_.client->IsReady(); }
  PresenceSnapshot CurrentSnapshot() const override;
  std::string InstallationId() const override { return needs_.identityService->GetInstallationId(); }
  double Now() const override;
  base::SharedTask<> DelayAsync(double seconds, base::CancellationToken token) const override;
  base::SharedTask<> OnStreamDownAsync(base::CancellationToken token) override;
  void OnStreamUp() override { transport_->OnStreamUp(); }
  int FriendsGeneration() const override { return friends_->Generation(); }
  void OnFriendsSnapshot(const FriendPresences& friends, int generation) override;
  void OnFriendsDelta(const FriendPresences& friends, int generation) override;
  void OnUpdateSent(const PresenceSnapshot& snapshot) override { debugView_->RecordSent(snapshot); }
  void OnUpdateAcked(const PresenceSnapshot& snapshot, PresenceInstallationMutexStatus status) override {
    debugView_->RecordAcked(snapshot, status);
  }

 private:
  using Token = base::CancellationToken;
  explicit PresenceService(Needs needs);
  void Wire();
  std::shared_ptr<PresenceStreamSession> CreateStreamSession(PresenceMode mode,
                                                             const std::shared_ptr<IPresenceAnalytics>& analytics);
  bool Detach();  // false when that was done before
  bool IsBackgrounded() const { return background_ && background_->IsBackgrounded(); }
  bool IsBridging() const { return transport_->IsBridging(); }

  void OnAuthenticationCompleted(std::string userId, bool recovered);
  base::SharedTask<> OnPreLogout(Token token);
  base::SharedTask<> OnLogout();
  base::SharedTask<> RunHeartbeatAfterAsync(base::SharedTask<> previous, std::string userId, Token token);
  base::SharedTask<> StopRun();  // ends with it
  Token RunToken();              // ends whatever is said of this player
  void FollowFriendsOf(const std::string& userId);

  base::SharedTask<> RunHeartbeatAsync(Token token);
  std::int64_t NextDelaySeconds() const;
  // Without a snapshot the current one, when its turn has come: a ping before it may have taken long.
  base::SharedTask<Answer> SendAsync(PresenceSnapshot snapshot, Token token);
  base::SharedTask<Answer> SendLockedAsync(PresenceSnapshot snapshot, Token token);

  const Needs needs_;
  const double startedAt_;                                // from which Now counts
  std::shared_ptr<PresenceStreamSession> streamSession_;  // none: the heartbeat does it
  std::shared_ptr<FriendsPresenceService> friends_;
  std::shared_ptr<PresenceDebugView> debugView_;
  std::shared_ptr<FriendsPresenceDebugView> friendsDebugView_;
  std::shared_ptr<PresenceTransportRunner> transport_;
  std::shared_ptr<PresenceBackgroundReporter> background_;  // none when the settings do not want it
  base::SharedSemaphore sendGate_{1};                       // one ping after another, so that the latest counts
  std::atomic<std::int64_t> nextPingHintSeconds_ = 0;
  base::SharedSlot<const PlayerPresence> snapshot_{MakePresenceSnapshot(PresenceStatus::Online)};
  std::atomic<bool> isAuthenticated_ = false, isDisposed_ = false;
  std::mutex mutex_;  // guards what follows
  std::string friendsUserId_;
  base::CancellationSource stop_;
  base::SharedTask<> run_ = base::AllOf({});
};

}  // namespace server
