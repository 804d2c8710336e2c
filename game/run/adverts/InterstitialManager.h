#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/parts/islandcommands/GSEvents.h"

namespace sdk {
enum class ItemType;
}

namespace game {
enum class MoneyTransactionType;
enum class TransactionPlacementID;

// The SDK's rules for the next interstitial.
struct MorvikAdsWrapper {
  static bool IsInterstitialValid();  // false too soon after the start or the last advert
};

// Shows an interstitial for VortelAdsManager if one is due. If configured, a short break comes before it and a reward
// after it. With VTL_InterstitialFallbackConfig, the game also continues if the player has returned from the advert and
// the SDK does not report its end in time.
class InterstitialManager : public SingletonMB<InterstitialManager> {
 public:
  inline static float BreakTime = 3;      // seconds
  inline static int BreakReward = 5;      // coins
  GSEvents* events = &GSEvents::World();  // the break's panel subscribes here

  // Calls back exactly once: when the advert and its reward are over, or at once if no advert is due. `forceAds` has no
  // effect: an advert that is not due is never shown.
  void ShowInterstitial(std::function<void()> onComplete, bool forceAds, const std::string& adTag);
  static bool IsCanShowFS();                // true if an interstitial is loaded and due
  static bool IsInterstitialBreakActive();  // true if the configuration has a break before interstitials
  // Reports coins or gems for an advert to analytics.
  static void CurrencyTransactionEvent(int amount, sdk::ItemType currencyType, TransactionPlacementID placement,
                                       const std::string& subPlacement, MoneyTransactionType type);

 protected:
  void OnFocus(bool focused) override;

 private:
  struct Waiting {
    std::function<void()> onComplete;
    std::string adTag;
  };
  void ShowInterstitialInternal(std::function<void()> onComplete, bool forceAds, const std::string& adTag);
  void GiveBreakReward(const std::function<void()>& onComplete);
  void Complete(const std::shared_ptr<Waiting>& flow);
  void GiveUpOn(const std::shared_ptr<Waiting>& flow);

  std::shared_ptr<Waiting> pendingComplete_;
  bool leftAppDuringAd_ = false;
};

}  // namespace game
