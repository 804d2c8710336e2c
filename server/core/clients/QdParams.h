#pragma once
#include <map>
#include <memory>
#include <string>

#include "base/MainThread.h"
#include "base/SharedTask.h"

namespace server {

// Data about player and device, by which the server chooses settings and offers.
struct QdParams {
  int AppOpenCount = 0, GamesCount = 0, SessionCount = 0, BestScore = 0;
  int ActivityDaysCount = 0, DaysSinceInstall = 0, LastActiveSince = 0;
  std::string AppVersion, BundleId, DeviceManufacturer, DeviceModel, Platform, UserId, MtVersion, AdvertisingId;
  std::string DeveloperDeviceId, Level, WinRate, AdjustAdId, Locale, SessionId, DeviceLocale, Timezone;
  std::string AdNetwork, CampaignId, CreativeId, AndroidScope, FirstRvCpm, FirstFsCpm;  // always empty so far
  std::map<std::string, std::string> CustomParams;                                      // all other values
};

// Collects the data on the main thread. Can be called on any thread.
class QdParamsFactory {
 public:
  static base::SharedTask<QdParams> GetMTParamsAsync(std::string userId);
  // Called at the start of the server client. Without a main thread, values are read on the calling thread.
  static void SetMainThreadContext(const base::MainThread* context);
  static QdParams Build(std::map<std::string, std::string> known, std::string userId);
};

}  // namespace server
