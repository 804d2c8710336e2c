#pragma once
#include <atomic>
#include <cstdio>
#include <deque>
#include <memory>
#include <mutex>
#include <string>

#include "base/SharedTask.h"
#include "sdk/analytics/AnalyticsConfig.h"

namespace sdk {

// Keeps events in files until the analytics server has them. An event is in its file when TrackEvent returns, and stays
// there through crashes and restarts until the server accepts the file, refuses it as malformed, or it is too old. From
// any thread.
class Tracker {
 public:
  struct Settings {
    std::string folder;
    std::string gatewayUrl;  // empty: nothing is sent
    std::string bundleId;
    std::string proxyServer = {};  // see AnalyticsApi
    double requestTimeoutSeconds = 100;
  };
  Tracker(AnalyticsConfig config, Settings settings);  // takes over the files of earlier runs
  ~Tracker();
  Tracker(const Tracker&) = delete;
  Tracker& operator=(const Tracker&) = delete;

  bool TrackEvent(const std::string& name, std::string line);  // false when it is not kept
  void Start();       // looks for files to send every few seconds; less often, and for one, while the server fails
  void Stop();        // until the next Start
  void SendEvents();  // now

 private:
  struct Shared;  // with the requests that are under way
  static base::SharedTask<> SendFile(std::shared_ptr<Shared> shared, std::string path);
  static base::SharedTask<> SendRegularly(std::shared_ptr<Shared> shared, int start);
  static void SendAll(const std::shared_ptr<Shared>& shared);
  std::shared_ptr<Shared> shared_;
};

}  // namespace sdk
