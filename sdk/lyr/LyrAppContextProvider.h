#pragma once
#include <optional>
#include <string>

#include "base/Time.h"

namespace sdk {

// The facts about the app and its player that the game sends to the advert network. Unknown values are empty. Main
// thread only.
class ILyrAppContextProvider {
 public:
  virtual ~ILyrAppContextProvider() = default;
  virtual std::string GetHostVersion() = 0;
  virtual std::optional<base::Date> GetFirstAppLaunchDate() = 0;
  virtual std::optional<int> GetAppLaunchCount() = 0;
  virtual std::optional<int> GetGameCount() = 0;
  virtual std::string GetUserId() = 0;
  virtual std::string GetAppleStoreId() = 0;
  virtual std::string GetAttributionUserId() = 0;
  virtual std::string GetSessionId() = 0;
  virtual std::optional<int> GetSessionCountSinceInstall() = 0;
  virtual std::optional<int> GetInterstitialAdCountSinceInstall() = 0;
  virtual std::optional<int> GetRewardedVideoAdCountSinceInstall() = 0;
};

class LyrAppContextProvider : public ILyrAppContextProvider {
 public:
  std::string GetHostVersion() override;
  std::optional<base::Date> GetFirstAppLaunchDate() override;
  std::optional<int> GetAppLaunchCount() override;
  std::optional<int> GetGameCount() override;
  std::string GetUserId() override;
  std::string GetAppleStoreId() override { return ""; }  // does not exist on Android
  std::string GetAttributionUserId() override;
  std::string GetSessionId() override;
  std::optional<int> GetSessionCountSinceInstall() override;
  std::optional<int> GetInterstitialAdCountSinceInstall() override;
  std::optional<int> GetRewardedVideoAdCountSinceInstall() override;

 private:
  std::string attributionUserId_;  // empty until it is known
};

}  // namespace sdk
