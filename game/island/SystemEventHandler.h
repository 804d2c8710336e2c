#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/parts/islandcommands/GSEventHandler.h"

namespace game {

// Handles the channel "SYSTEM", which connects the second mode with the rest of the game: adverts, the banner, the way
// back to the map, the configuration, and additions to PlayerInfo.
class SystemEventHandler : public GSEventHandler {
 public:
  std::vector<Ref<Button>> buttons;  // addressed by index in ENABLE and DISABLE

  SystemEventHandler();

  // Reports a press to analytics: the screen, the button, and the screen that opens.
  static void SetButtonAnalytics(const Fields& fields);
  void EnableButton(int index);
  void DisableButton(int index);
  void ToMap();
  void AddResources(const std::string& resource, int amount);  // `resource`: such as "CASH"; unknown names are ignored
  // Reads from the tuning whether a feature is available. For "BET_MULTIPLIER_ENABLED" and "SYMBOL_EVENT_UNLOCKED",
  // sends this to "PanelMenu". For the videos, such as "ATTACK_RV_ENABLED", stores it in PlayerInfo.
  void CheckRemoteConfig(const std::string& name);
  void ShopActions(const std::string& request, const std::string& productId);  // sends the answer to "PanelShop"
  static void OnToggleSoundsClick();
  static void OnShowGDPRClick();
  static void OnShowGameCenterClick();  // opens the leaderboard of the phone's game service

  // Show a video or an interstitial, and call `onComplete` exactly once. Its argument is true if the video was watched
  // to the end, or if an interstitial was loaded, even if it was not due and not shown.
  static void PlayRVAD(const std::string& placement, std::function<void(bool)> onComplete);
  static void PlayISAD(const std::string& placement, std::function<void(bool)> onComplete);

 private:
  static void SetBanner(bool isShown);
  void OnStart() override { StartRoutine(HandOutPurchasesSoon()); }
  Routine HandOutPurchasesSoon();
  void HandOutPurchases();
  void AnswerPurchase(const std::string& productId, bool isPaid, int amount = 0);
  // Returns a callback that sends a command with the result of an advert. `fields` has this command (channel, action
  // and parameter) after its first field.
  std::function<void(bool)> Reply(const Fields& fields) const;
};

}  // namespace game
