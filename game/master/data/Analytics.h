#pragma once
#include "base/Record.h"
#include "game/Game.h"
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

// The events of the second game mode, and all transactions.
class Analytics {
 public:
  static void ItemTransactionEvent(const Transaction& transaction);
  static sdk::Properties RoundContext();  // how far the player is in the second game mode
};

}  // namespace game
