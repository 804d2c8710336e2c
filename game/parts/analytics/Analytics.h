#pragma once
#include "base/Record.h"
#include "game/common/Game.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "sdk/facade/GameParameters.h"

namespace game {

enum class TransactionItemID { COIN, CASH, ENERGY, SHIELD, GEM };
const base::EnumNames& NamesOf(TransactionItemID);

// Where resources were earned or spent.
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

// How resources were earned or spent.
enum class MoneyTransactionType { GAMEPLAY, RV, IAP };
const base::EnumNames& NamesOf(MoneyTransactionType);

// Earned resources; spent ones if the amount is negative.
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

// The result of a round.
struct RoundResult {
  bool IsWin = false, IsAutoPlay = false;
  std::string luckyRewardType;
  int luckyRewardAmount = 0;
  int batteryEarned = 0, cashEarned = 0, lightningEarned = 0, shieldEarned = 0;
  int convertedEnergyEarned = 0;  // for shields above the limit
  int actualCashSteal = 0, symbolsEarned = 0;
  std::string eventsData;
  int level = 1, analyticsLevel = 1;  // Base::currentLevel() + 1, and Base::analyticsLevel()
  bool isEndless = false;
};

// Analytics events of the second mode, and all transactions. The events of rounds, fights and the symbol event contain
// the player's current resources.
class Analytics {
 public:
  static void CustomEvent(const std::string& key, const sdk::Properties& properties = {});
  static void AppStartEvent();
  static void GameStartEvent(bool isAutoPlay);            // also adds to the number of begun rounds
  static void GameFinishEvent(const RoundResult& round);  // also increases PlayerInfo::fixedRewardCount
  static void FunnelEvent(const std::string& funnelName, const std::string& funnelStep);
  // Fields: screen, button, and optionally the screen that opens. Throws if screen or button is missing.
  static void SetButtonAnalytics(const std::vector<std::string>& args);

  static void ItemTransactionEvent(const Transaction& transaction);
  // For resources of the second mode. Spent amounts are negative.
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
  // For the reward wheel of a round: cash, energy or shields.
  static void WheelTransactionEvent(TransactionItemID item, int amount, TransactionPlacementID placement);
  static sdk::Properties RoundContext();  // the player's progress in the second mode, and the bet of the round

  // ---- rivals ----
  // Reports an attack or a steal, by the player or by a rival. `key`: "attack" or "steal". Adds the player's progress
  // and resources.
  static void FightEvent(const std::string& key, const sdk::Properties& properties);
  static void ReceivedSteal(int cash);
  static void ReceivedAttack(int segmentIndex, bool isShielded);

  // ---- symbol event; does nothing while it is disabled or locked ----
  static void SymbolEventStarted();
  static void SymbolEventEnded();
  static void SymbolEventStepCompleted(int step);
};

}  // namespace game
