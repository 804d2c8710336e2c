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

// Gets the time from servers: at the start, when the device comes online, when the game returns from the background,
// and every few hours. Between these it counts real time. Before the first answer it follows the device's clock.
class TrustedTimeService : public ITrustedTimeService, public base::Referable, public Disposable {
 public:
  struct Sources {
    std::vector<std::string> headerUrls;  // pages with a "date" header; asked first, in this order
    std::string serverUrl;                // answers {"epoch_seconds": 1}; asked after that of SetGameTimeEndpoint
    std::function<bool()> mayAsk = {};    // until it returns true, the device's clock is used; null: always true
  };
  // `timeZoneSource` returns the device's time zone and replaces TimeZoneResolver. It may be called on any thread.
  TrustedTimeService(std::shared_ptr<OstraLifecycleService> lifecycle,
                     std::shared_ptr<IConnectivityService> connectivity, std::shared_ptr<ITrustedTimeProvider> provider,
                     Sources sources, std::function<double()> secondsSinceBoot = SecondsSinceBoot,
                     std::function<std::string()> timeZoneSource = nullptr);
  ~TrustedTimeService() override;
  void Dispose() override;  // stops the clock and asks no more servers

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
  // For driven runs: from now on, no object of this class asks a server, and the time in the background is measured
  // with base::Date, which the run simulates.
  static void Pretend() { pretended_ = true; }

 private:
  void Update();
  void SetPause(bool paused);
  void RefreshZone(bool);
  void SetConnectivity(NetworkState state);
  void Restart();  // returns to the device's clock
  void CountOn();  // advances the time to this moment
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
  double fraction_ = 0;  // of the current second
  std::atomic<bool> trusted_ = false;
  bool isFromServer_ = false;  // true if the time came from a server, even if it is no longer trusted
  double countedTo_ = 0;       // by the clock of UptimeWithSleep
  std::optional<double> pauseStart_;
  double untilSync_ = 0;
  std::string gameEndpoint_, lastTriedGameEndpoint_;
  bool retryWhenSyncEnds_ = false;  // the endpoint has changed during a synchronization
  base::RoutineHandle sync_;

  bool debugUsed_ = false;
  bool overridesDate_ = false;
  mutable double offset_ = 0;
};

}  // namespace sdk
