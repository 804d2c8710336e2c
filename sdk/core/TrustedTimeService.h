#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "sdk/core/ConnectivityService.h"
#include "sdk/core/ITrustedTimeService.h"
#include "sdk/core/TimeZoneResolver.h"
#include "sdk/core/TrustedTimeProvider.h"

namespace sdk {

// Takes the time from servers: at the start, whenever the device comes online or back from a pause, and every few
// hours. In between it counts real time. Until the first answer it follows the device's clock.
class TrustedTimeService : public ITrustedTimeService, public base::Referable, public Disposable {
 public:
  struct Sources {
    std::vector<std::string> headerUrls;  // tell it in their "date" header; asked in this order, before the others
    std::string serverUrl;                // answers {"epoch_seconds": 1}; asked last
  };
  // `timeZoneSource` names the device's time zone, in place of TimeZoneResolver; it may be asked on any thread.
  TrustedTimeService(std::shared_ptr<OstraLifecycleService> lifecycle,
                     std::shared_ptr<IConnectivityService> connectivity, std::shared_ptr<ITrustedTimeProvider> provider,
                     Sources sources, std::function<double()> secondsSinceBoot = SecondsSinceBoot,
                     std::function<std::string()> timeZoneSource = nullptr);
  ~TrustedTimeService() override;
  void Dispose() override;  // it stands still then, and asks nobody any more

  std::int64_t Timestamp() const override { return seconds_; }
  bool Trusted() const override { return trusted_; }
  base::Date UtcNow() const override;
  std::string TimeZoneId() const override { return timeZoneSource_(); }
  void SetGameTimeEndpoint(const std::string& url) override;

  bool DebugUsed() const override { return debugUsed_; }
  double Offset() const override { return offset_; }
  void IncreaseOffset(double seconds) override;
  void ResetOffset() override;
  bool DebugOverrideDateTime() const override { return overridesDate_; }
  void SetDebugOverrideDateTime(bool on) override;
  void DEBUG_addTime(double seconds) override;
  void DEBUG_resetTime() override;

  static double SecondsSinceBoot();  // also counts while the device sleeps
  // For driven runs: from now on all of these ask no server, and what passes in a pause is what the calendar says.
  static void Pretend() { pretended_ = true; }

 private:
  void Update();
  void SetPause(bool paused);
  void RefreshZone(bool);
  void SetConnectivity(NetworkState state);
  void Restart();  // on the device's clock
  void CountOn();  // to this moment
  void Advance(double seconds);
  base::Routine Synchronize();
  void SetSynced(std::int64_t seconds);

  inline static std::atomic<bool> pretended_ = false;
  std::shared_ptr<OstraLifecycleService> lifecycle_;
  std::shared_ptr<IConnectivityService> connectivity_;
  std::shared_ptr<ITrustedTimeProvider> provider_;
  const Sources sources_;
  const std::function<double()> secondsSinceBoot_;
  const std::function<std::string()> timeZoneSource_;
  std::atomic<std::int64_t> seconds_ = 0;
  double fraction_ = 0;  // of the running second
  std::atomic<bool> trusted_ = false;
  bool isFromServer_ = false;  // also while it is not trusted any more
  double countedTo_ = 0;       // on the clock of UptimeWithSleep
  std::optional<double> pauseStart_;
  double untilSync_ = 0;
  std::string gameEndpoint_, lastTriedGameEndpoint_;
  bool retryWhenSyncEnds_ = false;  // another endpoint was given meanwhile
  base::RoutineHandle sync_;

  bool debugUsed_ = false;
  bool overridesDate_ = false;
  mutable double offset_ = 0;
};

}  // namespace sdk
