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

// The player's own presence. In the service registry while the server client runs.
class IPresenceService {
 public:
  virtual ~IPresenceService() = default;
  virtual PresenceSnapshot CurrentSnapshot() const = 0;  // what the server should know
};

// Shows the signed-in player online to the server and to friends. If the settings want that, shows the player offline
// while the game is in the background. Works by itself if presence is enabled in the settings. Otherwise only
// SendPresenceAsync sends anything. Create, shut down and destroy it on the main thread; all else is thread-safe.
class PresenceService : public IPresenceService,
                        public IPresenceStreamHost,
                        public std::enable_shared_from_this<PresenceService> {
 public:
  struct Needs {
    std::shared_ptr<IPresenceClient> client = {};  // may also be an IPresenceStreamClient
    std::shared_ptr<sdk::IIdentityService> identityService = {};
    std::shared_ptr<INakamaApiEvents> apiEvents = {};
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
    std::shared_ptr<sdk::OstraLifecycleService> lifecycleService = {};  // may be null
    std::shared_ptr<IPresenceAnalytics> analytics = {};                 // null: the analytics of the server client
  };
  static std::shared_ptr<PresenceService> Create(Needs needs);
  base::FreeTask<> ShutdownAsync();  // reports the player offline first, if the settings want that
  void Dispose();                    // ends at once

  const std::shared_ptr<PresenceDebugView>& DebugView() const { return debugView_; }
  const std::shared_ptr<FriendsPresenceService>& FriendsPresence() const { return friends_; }
  const std::shared_ptr<FriendsPresenceDebugView>& FriendsDebugView() const { return friendsDebugView_; }

  // Sends one ping, after those under way. Never fails.
  using Answer = sdk::Result<PresencePingResult, PresenceError>;
  base::FreeTask<Answer> SendPresenceAsync(PresenceStatus status, PresenceMetadata metadata = {},
                                           base::CancellationToken token = {});
  // Seconds until the next ping that the server asks for; 0 if it does not ask.
  std::int64_t NextPingHintSeconds() const { return nextPingHintSeconds_; }

  // Replace the clock, for example in tests. Set them before the first sign-in.
  std::function<double()> ClockOverride;
  PresenceUpdateRateLimiter::Delay DelayAsyncOverride;

  // ---- for the stream ----
  bool IsReady() const override { return needs_.client->IsReady(); }
  PresenceSnapshot CurrentSnapshot() const override;
  std::string InstallationId() const override { return needs_.identityService->GetInstallationId(); }
  double Now() const override;
  base::FreeTask<> DelayAsync(double seconds, base::CancellationToken token) const override;
  base::FreeTask<> OnStreamDownAsync(base::CancellationToken token) override;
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
  bool Detach();  // false if already done
  bool IsBackgrounded() const { return background_ && background_->IsBackgrounded(); }
  bool IsBridging() const { return transport_->IsBridging(); }

  void OnAuthenticationCompleted(std::string userId, bool recovered);
  base::FreeTask<> OnPreLogout(Token token);
  base::FreeTask<> OnLogout();
  base::FreeTask<> RunHeartbeatAfterAsync(base::SharedTask<> previous, std::string userId, Token token);
  base::FreeTask<> StopRun();  // ends when the run has ended
  Token RunToken();            // cancelled when this player's presence ends
  void FollowFriendsOf(const std::string& userId);

  base::FreeTask<> RunHeartbeatAsync(Token token);
  std::int64_t NextDelaySeconds() const;
  // Sends a ping after those under way. If `snapshot` is null, sends the one that is current by then.
  base::FreeTask<Answer> SendAsync(PresenceSnapshot snapshot, Token token);
  base::FreeTask<Answer> SendLockedAsync(PresenceSnapshot snapshot, Token token);

  const Needs needs_;
  const double startedAt_;                                // Now counts from here
  std::shared_ptr<PresenceStreamSession> streamSession_;  // null: only the heartbeat is used
  std::shared_ptr<FriendsPresenceService> friends_;
  std::shared_ptr<PresenceDebugView> debugView_;
  std::shared_ptr<FriendsPresenceDebugView> friendsDebugView_;
  std::shared_ptr<PresenceTransportRunner> transport_;
  std::shared_ptr<PresenceBackgroundReporter> background_;  // null if the settings do not want it
  base::SharedSemaphore sendGate_{1};                       // one ping after another, so that the latest one counts
  std::atomic<std::int64_t> nextPingHintSeconds_ = 0;
  base::SharedSlot<const PlayerPresence> snapshot_{MakePresenceSnapshot(PresenceStatus::Online)};
  std::atomic<bool> isAuthenticated_ = false, isDisposed_ = false;
  std::mutex mutex_;  // guards the rest
  std::string friendsUserId_;
  base::CancellationSource stop_;
  base::SharedTask<> run_ = base::AllOf({});
};

}  // namespace server
