#pragma once
#include <map>
#include <memory>
#include <string>

#include "base/MainThread.h"
#include "base/SharedTask.h"

namespace server {

// What the server is told about player and device, so that it can choose settings and offers for him.
struct QdParams {
  int AppOpenCount = 0, GamesCount = 0, SessionCount = 0, BestScore = 0;
  int ActivityDaysCount = 0, DaysSinceInstall = 0, LastActiveSince = 0;
  std::string AppVersion, BundleId, DeviceManufacturer, DeviceModel, Platform, UserId, MtVersion, AdvertisingId;
  std::string DeveloperDeviceId, Level, WinRate, AdjustAdId, Locale, SessionId, DeviceLocale, Timezone;
  std::string AdNetwork, CampaignId, CreativeId, AndroidScope, FirstRvCpm, FirstFsCpm;  // nobody knows them yet
  std::map<std::string, std::string> CustomParams;                                      // whatever else there is
};

// Collects them on the main thread, wherever it is called.
class QdParamsFactory {
 public:
  static base::SharedTask<QdParams> GetMTParamsAsync(std::string userId);
  // For the package. Until then, and where there is no main thread, they are read where they are asked for.
  static void SetMainThreadContext(const base::MainThread* context);
  static QdParams Build(std::map<std::string, std::string> known, std::string userId);
};

}  // namespace server
