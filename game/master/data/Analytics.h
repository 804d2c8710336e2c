#pragma once
#include "base/Record.h"
#include "game/Game.h"
#include "game/master/data/PlayerInfo.h"
#include "sdk/facade/GameParameters.h"

namespace game {

enum class TransactionItemID { COIN, CASH, ENERGY, SHIELD, GEM };
const base::EnumNames& NamesOf(TransactionItemID);

// Where something was earned or spent.
enum class TransactionPlacementID {
  DIORAMA_PART_UPGRADE,
  DIORAMA_COMPLETE,
  GAME_FINISH,
  DOUBLE_RV,
  SHOP_RV,
  LOBBY_RV,
  IAP_NOAD,
  IAP_ENERGY,
  IAP_CASH,
  LOBBY,
  INGAME,
  DIORAMA_REPAIR,
  SHIELD_CONVERTED,
  ATTACK,
  SHOP,
  ATTACK_BLOCKED,
  RECEIVED_BLOCKED,
  STEAL,
  COLLECTION_EVENT,
  MAP_UPGRADE,
  MAP_GIFT_CLAIM,
  IDLE_EARNINGS,
  REWARDED_FS,
  IAP_UPCELL_POPUP
};
const base::EnumNames& NamesOf(TransactionPlacementID);

// By which means.
enum class MoneyTransactionType { GAMEPLAY, RV, IAP };
const base::EnumNames& NamesOf(MoneyTransactionType);

// What was earned, or spent when the amount is negative.
struct Transaction {
  TransactionItemID item = TransactionItemID::COIN;
  sdk::ItemType currencyType = sdk::ItemType::soft_currency;
  double amount = 0;
  int playLevel = 0;
  double balance = 0;
  TransactionPlacementID placement = TransactionPlacementID::GAME_FINISH;
  std::string subPlacement = {};
  sdk::Properties additionalInfo = {};
  MoneyTransactionType type = MoneyTransactionType::GAMEPLAY;
};

// What a round has brought.
struct RoundResult {
  bool IsWin = false, IsAutoPlay = false;
  std::string luckyRewardType;
  int luckyRewardAmount = 0;
  int batteryEarned = 0, cashEarned = 0, lightningEarned = 0, shieldEarned = 0;
  int convertedEnergyEarned = 0;  // for shields that found no place
  int actualCashSteal = 0, symbolsEarned = 0;
  std::string eventsData;
  int level = 1, analyticsLevel = 1;  // of the tower that the player has come to, as Base counts it
  bool isEndless = false;
};

// The events of the second mode, and all transactions. Each event says how much the player has at that moment.
class Analytics {
 public:
  static void CustomEvent(const std::string& key, const sdk::Properties& properties = {});
  static void AppStartEvent();
  static void GameStartEvent(bool isAutoPlay);            // also counts the round
  static void GameFinishEvent(const RoundResult& round);  // the same
  static void FunnelEvent(const std::string& funnelName, const std::string& funnelStep);
  // Screen, button, and the screen that it opens, if any; throws without the first two.
  static void SetButtonAnalytics(const std::vector<std::string>& args);

  static void ItemTransactionEvent(const Transaction& transaction);
  // Of the second mode; negative when it was spent.
  static void CurrencyTransactionEvent(int amount, TransactionPlacementID placement,
                                       const std::string& subPlacement = "",
                                       const sdk::Properties& additionalInfo = RoundContext(),
                                       MoneyTransactionType type = MoneyTransactionType::GAMEPLAY);
  static void EnergyTransactionEvent(int amount, TransactionPlacementID placement, const std::string& subPlacement = "",
                                     const sdk::Properties& additionalInfo = RoundContext(),
                                     MoneyTransactionType type = MoneyTransactionType::GAMEPLAY);
  static void ShieldTransactionEvent(int amount, TransactionPlacementID placement, const std::string& subPlacement = "",
                                     const sdk::Properties& additionalInfo = RoundContext(),
                                     MoneyTransactionType type = MoneyTransactionType::GAMEPLAY);
  // What the reward wheel of a round has brought: cash, energy or shields.
  static void WheelTransactionEvent(TransactionItemID item, int amount, TransactionPlacementID placement);
  static sdk::Properties RoundContext();  // how far the player is in the second mode

  // ---- rivals ----
  // "attack" or "steal", whoever began it; adds how far the player is, and what he has.
  static void FightEvent(const std::string& key, const sdk::Properties& properties);
  static void ReceivedSteal(int cash);
  static void ReceivedAttack(int segmentIndex, bool isShielded);

  // ---- the symbol event; nothing is sent while it is off or locked ----
  static void SymbolEventStarted();
  static void SymbolEventEnded();
  static void SymbolEventStepCompleted(int step);
};

}  // namespace game
