#pragma once
#include <functional>
#include <limits>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "base/SharedTask.h"
#include "base/Time.h"
#include "server/core/calls/RefreshSignals.h"
#include "server/offers/remoteconfig/RemoteConfigSettingsAsset.h"

namespace server {

// Refreshes the settings when the server signals a change. Several signals cause one refresh, after a random delay and
// a minimum interval since the last successful refresh. Signals wait until the first refresh has succeeded; a failed
// refresh is not repeated for the same signal. Thread-safe.
class RemoteConfigRefreshTrigger : public std::enable_shared_from_this<RemoteConfigRefreshTrigger> {
 public:
  using Token = base::CancellationToken;
  using Refresh = std::function<base::SharedTask<>(Token)>;
  using Wait = std::function<base::SharedTask<>(std::int64_t milliseconds, Token)>;
  // Subscribes to one scope of the server's signals until Dispose. `random` returns 0 to 1, `clock` returns seconds.
  // Null functions are replaced by the real ones.
  static std::shared_ptr<RemoteConfigRefreshTrigger> Create(std::shared_ptr<IRefreshSignalService> signals, int scope,
                                                            Refresh refresh,
                                                            std::shared_ptr<const RemoteConfigSettingsAsset> settings,
                                                            Wait delay = {}, std::function<double()> random = {},
                                                            std::function<double()> clock = {});

  void OnRefreshSignal(int scope, const std::string& value);
  void OnRefreshSucceeded(const std::string& refreshToken, int generation);
  // Call when the account has changed. Successful refreshes of older generations are ignored from then on.
  void Reset(int generation = firstGeneration);
  void Dispose();  // cancels the current refresh, and starts no more

 private:
  static constexpr int firstGeneration = std::numeric_limits<int>::min();
  RemoteConfigRefreshTrigger(std::shared_ptr<IRefreshSignalService> signals, int scope, Refresh refresh,
                             std::shared_ptr<const RemoteConfigSettingsAsset> settings, Wait delay,
                             std::function<double()> random, std::function<double()> clock);
  struct ScheduledRun {
    double delay;
    Token token;
  };
  // Call NeedsRefresh, SecondsLeftOfInterval, TryBeginSchedule and ResetState with the lock held.
  bool NeedsRefresh() const;
  double SecondsLeftOfInterval() const;
  std::optional<ScheduledRun> TryBeginSchedule();  // empty if there is nothing to do or a run is under way
  // Returns the run under way; cancel it after releasing the lock.
  std::optional<base::CancellationSource> ResetState();

  void Start(const std::optional<ScheduledRun>& run);
  base::FreeTask<> RunAsync(ScheduledRun run);
  base::FreeTask<> WaitAndRefreshAsync(ScheduledRun run);
  std::optional<double> DecideAtFireTime(const Token& token);  // seconds to wait before the refresh; empty: no refresh
  std::optional<ScheduledRun> CompleteRun(const Token& token);
  static double NextSharedRandom();

  const std::shared_ptr<IRefreshSignalService> signals_;
  const int scope_;
  const Refresh refresh_;
  const std::shared_ptr<const RemoteConfigSettingsAsset> settings_;
  const Wait delay_;
  const std::function<double()> random_, clock_;

  std::mutex mutex_;
  std::optional<base::CancellationSource> pending_;  // cancels the waiting or refreshing run
  // Signal values: of the last successful refresh, of the last signal, of the last attempt.
  std::string baseline_, latest_, lastAttempted_;
  std::optional<double> lastSuccessAt_;
  int resetGeneration_ = firstGeneration;
  bool isDisposed_ = false;
};

}  // namespace server
