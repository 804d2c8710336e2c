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

// Keeps events in files until the analytics server has accepted them. When TrackEvent returns, the event is in its
// file. It survives crashes and restarts until the server accepts the file or rejects it as malformed, or it is too
// old. Thread-safe.
class Tracker {
 public:
  struct Settings {
    std::string folder;
    std::string gatewayUrl;  // empty: nothing is sent
    std::string bundleId;
    std::string proxyServer = {};  // see AnalyticsApi
    double requestTimeoutSeconds = 100;
  };
  // Sends nothing yet. Finds the files that earlier runs of the program have left; Start and SendEvents send them, too.
  Tracker(AnalyticsConfig config, Settings settings);
  ~Tracker();
  Tracker(const Tracker&) = delete;
  Tracker& operator=(const Tracker&) = delete;

  bool TrackEvent(const std::string& name, std::string line);  // false if the event is not kept
  // Looks for files to send every few seconds, and sends a few of them at a time. While the server fails, looks less
  // often and sends only one.
  void Start();
  void Stop();          // until the next Start
  void SendEvents();    // sends at once what Start would send next
  void DeleteEvents();  // deletes all events, except those in a request that is already under way

 private:
  struct Shared;  // shared with the requests under way
  static base::SharedTask<> SendFile(std::shared_ptr<Shared> shared, std::string path);
  static base::FreeTask<> SendRegularly(std::shared_ptr<Shared> shared, int start);
  static void SendAll(const std::shared_ptr<Shared>& shared);
  std::shared_ptr<Shared> shared_;
};

}  // namespace sdk
