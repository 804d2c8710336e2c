#pragma once
#include <functional>
#include <string>
#include <vector>

#include "game/master/bus/GSEventHandler.h"

namespace game {

// Acts on the channel "SYSTEM": what reaches out of the second mode. Adverts, the banner, the way back to the map, what
// the configuration says, and what is added to the player's record.
class SystemEventHandler : public GSEventHandler {
 public:
  using Fields = std::vector<std::string>;
  std::vector<Ref<Button>> buttons;  // that ENABLE and DISABLE name by their index

  SystemEventHandler() { eventGroupHandlerObjects = {"SYSTEM"}; }

  static void SetButtonAnalytics(const Fields& fields);  // screen, button, and the screen that it opens
  void EnableButton(int index);
  void DisableButton(int index);
  void ToMap();
  void AddResources(const std::string& resource, int amount);  // "CASH"; others than the player's own do nothing
  void CheckRemoteConfig(const std::string& name);             // answers "PanelMenu", or tells the player's record
  void ShopActions(const std::string& request, const std::string& productId);  // answers "PanelShop"
  static void OnToggleSoundsClick();
  static void OnShowGDPRClick();
  static void OnShowGameCenterClick();  // the phone's own leaderboard

  // Both always call back once: whether the video was watched to its end, whether an advert was due.
  static void PlayRVAD(const std::string& placement, std::function<void(bool)> onComplete);
  static void PlayISAD(const std::string& placement, std::function<void(bool)> onComplete);

 private:
  void OnEventRaised(const std::string& action, const std::string& parameter) override;
  bool RaiseOutside(const std::string& action, const std::string& parameter, const Fields& fields);
  static void SetBanner(bool isShown);
  void OnStart() override { StartRoutine(HandOutEarlierPurchases()); }
  Routine HandOutEarlierPurchases();
  void HandOutPurchases();
  void AnswerPurchase(const std::string& productId, bool isPaid);
  std::function<void(bool)> Reply(const std::string& parameter) const;  // the command after the placement
};

}  // namespace game
