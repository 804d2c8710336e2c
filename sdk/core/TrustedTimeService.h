#pragma once
#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>

#include "sdk/core/ConnectivityService.h"
#include "sdk/core/ITrustedTimeService.h"

namespace sdk {

// Takes the time from servers: at the start, whenever the device comes online or back from a pause, and every few
// hours. In between it counts real time. Until the first answer it follows the device's clock.
class TrustedTimeService : public ITrustedTimeService, public base::Referable {
 public:
  struct Sources {
    std::vector<std::string> headerUrls;  // tell it in their "date" header; asked in this order, before the others
    std::string serverUrl;                // answers {"epoch_seconds": 1}; asked last
  };
  TrustedTimeService(std::shared_ptr<OstraLifecycleService> lifecycle,
                     std::shared_ptr<IConnectivityService> connectivity, Sources sources,
                     std::function<double()> secondsSinceBoot = SecondsSinceBoot);
  ~TrustedTimeService() override;

  std::int64_t Timestamp() const override { return seconds_; }
  bool Trusted() const override { return trusted_; }
  base::Date UtcNow() const override { return base::Date::UtcNow(); }
  base::Date LocalNow() const override { return base::Date::Now(); }
  std::string TimeZoneId() const override;
  void SetGameTimeEndpoint(const std::string& address) override;
  void AddDebugTime(std::int64_t seconds) override;

  static double SecondsSinceBoot();  // also counts while the device sleeps

 private:
  void Update();
  void SetPause(bool paused);
  void RefreshZone(bool);
  void SetConnectivity(NetworkState state);
  void Restart();  // on the device's clock
  void Advance(double seconds);
  base::Routine Synchronize();
  void SetSynced(std::int64_t seconds);

  std::shared_ptr<OstraLifecycleService> lifecycle_;
  std::shared_ptr<IConnectivityService> connectivity_;
  const Sources sources_;
  const std::function<double()> secondsSinceBoot_;
  std::atomic<std::int64_t> seconds_ = 0;
  double fraction_ = 0;  // of the running second
  std::atomic<bool> trusted_ = false;
  double countedTo_ = 0;  // on the clock of base::Uptime
  std::optional<double> pauseStart_;
  double untilSync_ = 0;
  std::string gameEndpoint_;
  base::RoutineHandle sync_;
  mutable std::mutex zoneMutex_;
  std::string zone_;
};

}  // namespace sdk
