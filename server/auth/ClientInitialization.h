#pragma once
#include <memory>
#include <optional>

#include "server/auth/NakamaReconnectRetryCoordinator.h"
#include "server/auth/NakamaSessionRecoveryCoordinator.h"
#include "server/core/INakamaServer.h"
#include "server/core/settings/NakamaSettingsAsset.h"
#include "server/core/updates/NakamaUpdateCheckRunner.h"

namespace server {

// What the start needs from the authentication handler.
class IClientInitializationHost {
 public:
  virtual ~IClientInitializationHost() = default;
  virtual base::SharedTask<> StartAuthentificationForDevice(base::CancellationToken token = {}) = 0;
  virtual base::SharedTask<NakamaInitEventArgs> InitializeAsync(base::CancellationToken token = {}) = 0;
};

// The start of the client: checks whether the game is too old, connects, signs the device in. Knows its progress and
// result. Main thread only.
class ClientInitialization : public std::enable_shared_from_this<ClientInitialization> {
 public:
  using Token = base::CancellationToken;
  using Host = std::shared_ptr<IClientInitializationHost>;
  struct Needs {
    std::shared_ptr<NakamaSessionRecoveryCoordinator> sessions = {};
    std::shared_ptr<INakamaServer> server = {};
    std::shared_ptr<const NakamaSettingsAsset> settings = {};
    std::shared_ptr<sdk::IConnectivityService> connectivityService = {};  // may be null
    std::shared_ptr<NakamaReconnectRetryCoordinator> reconnectRetryCoordinator = {};
  };
  explicit ClientInitialization(Needs needs);

  // Callers share a start that is under way. Their tokens cancel it only when all of them are cancelled.
  base::SharedTask<NakamaInitEventArgs> InitializeAsync(Host host, Token token);
  bool IsInitializing() const { return running_ && !running_.HasEnded(); }
  std::optional<NakamaInitEventArgs> LastInitResult() const { return lastInitResult_; }
  Token GetInitializeLifetimeToken() const { return lifetime_.Token(); }
  void SetInitFinished();  // raises OnInitFinished, at most once per start: the game need not wait for the rest
  void Reset();            // cancels a running start without OnInitCompletedEvent; the next start begins from scratch
  // `isTold` is false if the player could not be announced to the game. The next InitializeAsync then repeats the whole
  // start, and with it the announcement.
  void NoteTold(bool isTold) { mustRepeat_ = !isTold; }

  // Call ReportSignedOutAtBoot instead of InitializeAsync if the player wants to stay signed out. It reports the result
  // SignedOut. When a sign-in begins, ClearSignedOutBoot removes this result; when a player has signed in without a
  // start, ReplaceSignedOutBootWithLogin changes it to Success.
  void ReportSignedOutAtBoot();
  void ClearSignedOutBoot();
  void ReplaceSignedOutBootWithLogin(const std::string& userId);

  using OnInitFinishedDelegate = void();
  base::SharedEvent<OnInitFinishedDelegate> OnInitFinished{"OnInitFinished"};
  base::SharedEvent<void(const NakamaInitEventArgs&)> OnInitCompletedEvent{"OnInitCompleted"};

 private:
  using InitTask = base::SharedTask<NakamaInitEventArgs>;
  using Result = NakamaInitResult;
  struct Callers;
  base::SharedTask<> DriveInitializeCoreAsync(Host host, int generation, base::CancellationSource stop,
                                              base::SharedCompletion<NakamaInitEventArgs> ended);
  InitTask InitializeInternalAsync(Host host, Token token);
  base::SharedTask<NakamaUpdateCheckRunner::Outcome> ReplayUpdateCheckAsync(NakamaUpdateCheckRunner::Resolver resolver,
                                                                            UpdateCheckCacheEntry cached);
  base::SharedTask<> ConnectAsync(Token token);
  base::FreeTask<> PrepareAsync(Token token);
  void KeepResult(const NakamaInitEventArgs& result, const Host& host);
  void CancelInFlightInitialize();
  static void LogInitActionHint(const NakamaInitEventArgs& result);
  NakamaInitEventArgs ResultOf(Result result, const std::string& message = "", const std::string& code = "") const;
  NakamaInitEventArgs Cancelled() const;
  NakamaInitEventArgs ResultOfConnecting(const std::exception_ptr& failure, bool wasCancelled) const;
  NakamaInitEventArgs ResultOfSigningIn(const std::exception_ptr& failure, bool wasCancelled) const;

  const Needs needs_;
  const std::shared_ptr<NakamaUpdateCheckRunner> updateCheckRunner_;
  base::CancellationSource lifetime_;  // cancels starts and recoveries at the next sign-out
  InitTask running_;
  std::shared_ptr<Callers> callers_;  // the callers of running_
  int generation_ = 0;                // results of older starts are ignored
  std::optional<NakamaInitEventArgs> lastInitResult_;
  bool isInitialized_ = false, isInitFinished_ = false, mustRepeat_ = false;
};

}  // namespace server
