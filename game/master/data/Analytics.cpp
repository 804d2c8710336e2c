#include "game/master/data/Analytics.h"

#include <cmath>

#include "sdk/facade/MorvikTevla.h"

namespace game {
ENUM_NAMES(TransactionItemID, COIN, CASH, ENERGY, SHIELD, GEM)
ENUM_NAMES(TransactionPlacementID, DIORAMA_PART_UPGRADE, DIORAMA_COMPLETE, GAME_FINISH, DOUBLE_RV, SHOP_RV, LOBBY_RV,
           IAP_NOAD, IAP_ENERGY, IAP_CASH, LOBBY, INGAME, DIORAMA_REPAIR, SHIELD_CONVERTED, ATTACK, SHOP,
           ATTACK_BLOCKED, RECEIVED_BLOCKED, STEAL, COLLECTION_EVENT, MAP_UPGRADE, MAP_GIFT_CLAIM, IDLE_EARNINGS,
           REWARDED_FS, IAP_UPCELL_POPUP)
ENUM_NAMES(MoneyTransactionType, GAMEPLAY, RV, IAP)

void Analytics::ItemTransactionEvent(const Transaction& transaction) {
  using sdk::TransactionType;
  sdk::ItemTransactionParameters parameters({NameOf(transaction.item), transaction.currencyType},
                                            std::abs(transaction.amount),
                                            transaction.amount > 0 ? TransactionType::In : TransactionType::Out);
  parameters.level = std::to_string(transaction.playLevel);
  parameters.currencyUsed = NameOf(transaction.type);
  parameters.balance = transaction.balance;
  parameters.placement = parameters.placementId = NameOf(transaction.placement);
  parameters.subPlacement = transaction.subPlacement;
  parameters.eventContextProperties = transaction.additionalInfo;
  sdk::MorvikTevla::OnItemTransaction(parameters);
}

// That mode is not there yet: what a player has who never was in it.
sdk::Properties Analytics::RoundContext() {
  return {{"diorama_id", 0}, {"round_id", 0}, {"user_stars", 0}, {"battery_multiplier", 1}};
}

}  // namespace game
