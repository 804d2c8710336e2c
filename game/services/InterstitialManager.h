#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/master/bus/GSEvents.h"

namespace sdk {
enum class ItemType;
}

namespace game {
enum class MoneyTransactionType;
enum class TransactionPlacementID;

// What the SDK says to the next interstitial.
struct MorvikAdsWrapper {
  static bool IsInterstitialValid();  // enough time or games have passed since the last one
};

// Shows an interstitial that is due, for VortelAdsManager; with a short break before it and a reward after it when the
// configuration says so. It goes on by itself when the player has come back from the advert and the SDK says nothing.
class InterstitialManager : public SingletonMB<InterstitialManager> {
 public:
  inline static float BreakTime = 3;      // seconds
  inline static int BreakReward = 5;      // coins
  GSEvents* events = &GSEvents::World();  // where the panel of the break listens

  // Calls back once: when the advert is over, or at once when there is none.
  void ShowInterstitial(std::function<void()> onComplete, bool forceAds, const std::string& adTag);
  static bool IsCanShowFS();
  static bool IsInterstitialBreakActive();
  // Tells analytics of coins for an advert; in the present level, when none is named (from 0).
  static void CurrencyTransactionEvent(int amount, sdk::ItemType currencyType, TransactionPlacementID placement,
                                       const std::string& subPlacement, MoneyTransactionType type,
                                       std::optional<int> playLevel = {});

 protected:
  void OnFocus(bool focused) override;

 private:
  struct Waiting {
    std::function<void()> onComplete;
    std::string adTag;
  };
  void ShowInterstitialInternal(std::function<void()> onComplete, bool forceAds, const std::string& adTag);
  void GiveBreakReward(const std::function<void()>& onComplete, int playLevel);
  void Complete(const std::shared_ptr<Waiting>& flow);
  void GiveUpOn(const std::shared_ptr<Waiting>& flow);

  std::shared_ptr<Waiting> pendingComplete_;
  bool leftAppDuringAd_ = false;
};

}  // namespace game
