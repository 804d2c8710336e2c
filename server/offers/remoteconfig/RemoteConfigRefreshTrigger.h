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

// Refreshes the settings when the server signals that they have changed: once for any number of signals, after a random
// time, and not soon after the last refresh. Nothing happens before the first one has succeeded, and a signal whose
// refresh failed is not tried again. From any thread.
class RemoteConfigRefreshTrigger : public std::enable_shared_from_this<RemoteConfigRefreshTrigger> {
 public:
  using Token = base::CancellationToken;
  using Refresh = std::function<base::SharedTask<>(Token)>;
  using Wait = std::function<base::SharedTask<>(std::int64_t milliseconds, Token)>;
  // Listens to one scope of the server's signals until it is disposed. `random` gives 0 to 1, `clock` seconds; none of
  // them stands for the real one.
  static std::shared_ptr<RemoteConfigRefreshTrigger> Create(std::shared_ptr<IRefreshSignalService> signals, int scope,
                                                            Refresh refresh,
                                                            std::shared_ptr<const RemoteConfigSettingsAsset> settings,
                                                            Wait delay = {}, std::function<double()> random = {},
                                                            std::function<double()> clock = {});

  void OnRefreshSignal(int scope, const std::string& value);
  void OnRefreshSucceeded(const std::string& refreshToken, int generation);
  // The account is gone; successes of older generations do not count any more.
  void Reset(int generation = firstGeneration);
  void Dispose();  // ends what is under way, and begins nothing more

 private:
  static constexpr int firstGeneration = std::numeric_limits<int>::min();
  RemoteConfigRefreshTrigger(std::shared_ptr<IRefreshSignalService> signals, int scope, Refresh refresh,
                             std::shared_ptr<const RemoteConfigSettingsAsset> settings, Wait delay,
                             std::function<double()> random, std::function<double()> clock);
  struct ScheduledRun {
    double delay;
    Token token;
  };
  // These four are called under the lock.
  bool NeedsRefresh() const;
  double SecondsLeftOfInterval() const;
  std::optional<ScheduledRun> TryBeginSchedule();        // none when there is nothing to do, or a run already
  std::optional<base::CancellationSource> ResetState();  // what was under way, to be cancelled after the lock

  void Start(const std::optional<ScheduledRun>& run);
  base::SharedTask<> RunAsync(ScheduledRun run);
  base::SharedTask<> WaitAndRefreshAsync(ScheduledRun run);
  std::optional<double> DecideAtFireTime(const Token& token);  // seconds to wait before the refresh; none: no refresh
  std::optional<ScheduledRun> CompleteRun(const Token& token);
  static double NextSharedRandom();

  const std::shared_ptr<IRefreshSignalService> signals_;
  const int scope_;
  const Refresh refresh_;
  const std::shared_ptr<const RemoteConfigSettingsAsset> settings_;
  const Wait delay_;
  const std::function<double()> random_, clock_;

  std::mutex mutex_;
  std::optional<base::CancellationSource> pending_;  // of the run that waits or refreshes
  std::string baseline_, latest_, lastAttempted_;    // values of the scope: refreshed, signalled, tried
  std::optional<double> lastSuccessAt_;
  int resetGeneration_ = firstGeneration;
  bool isDisposed_ = false;
};

}  // namespace server
