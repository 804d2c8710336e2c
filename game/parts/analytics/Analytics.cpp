#include "game/parts/analytics/Analytics.h"

#include <cmath>
#include <stdexcept>

#include "engine/platform/Preferences.h"
#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/RaidData.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "sdk/analytics/AnalyticsStorageHelper.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {
using sdk::MorvikTevla;
using sdk::Properties;

ENUM_NAMES(TransactionItemID, COIN, CASH, ENERGY, SHIELD, GEM)
ENUM_NAMES(TransactionPlacementID, DIORAMA_PART_UPGRADE, DIORAMA_COMPLETE, GAME_FINISH, DOUBLE_RV, SHOP_RV, LOBBY_RV,
           IAP_NOAD, IAP_ENERGY, IAP_CASH, LOBBY, INGAME, DIORAMA_REPAIR, SHIELD_CONVERTED, ATTACK, SHOP,
           ATTACK_BLOCKED, RECEIVED_BLOCKED, STEAL, COLLECTION_EVENT, MAP_UPGRADE, MAP_GIFT_CLAIM, IDLE_EARNINGS,
           REWARDED_FS, IAP_UPCELL_POPUP)
ENUM_NAMES(MoneyTransactionType, GAMEPLAY, RV, IAP)

static PlayerInfo& Player() { return PlayerInfo::Instance(); }

static Properties Merge(Properties first, const Properties& second) {
  for (const auto& [name, value] : second) first[name] = value;
  return first;
}

static Properties Progress() {
  const PlayerInfo& player = Player();
  return {{"diorama_id", player.currentTowerLevel},
          {"round_id", player.playCount},
          {"user_stars", player.starResource.amount}};
}

static Properties Balances() {
  const PlayerInfo& player = Player();
  return {{"cash_balance", player.cashResource.amount},
          {"battery_balance", player.energyResource.amount},
          {"shield_balance", player.shieldResource.amount}};
}

void Analytics::CustomEvent(const std::string& key, const Properties& properties) {
  MorvikTevla::TrackCustomEventWithContext(key, properties);
}

void Analytics::AppStartEvent() {
  const PlayerInfo& player = Player();
  CustomEvent("app_open_balance",
              Merge(Merge(Progress(), Balances()),
                    {{"lightning_balance", player.tokenResource.amount}, {"level", player.currentTowerLevel}}));
  if (PlayerInfo::GetSagaMaxPlayedLevel() > 0) return;
  if (sdk::AnalyticsStorageHelper::Instance().IsFirstAppLaunch()) CustomEvent("Session_1_Started");
  CustomEvent("app_open_new_user");
}

// ---- rounds ----

void Analytics::GameStartEvent(bool isAutoPlay) {
  PlayerInfo& player = Player();
  player.IncreasePlayCount();
  const Properties round = {{"level", player.currentTowerLevel},
                            {"progression", "vortel_master"},
                            {"game_mode", "vortel_master"},
                            {"level_type", "master"},
                            {"battery_multiplier", player.betMultiplier.GetActualMultiplier()},
                            {"lightning_balance", player.tokenResource.amount},
                            {"is_auto_played", isAutoPlay}};
  MorvikTevla::OnGameStarted(Preferences::GetText("MorvikTevla_Level", "0"),
                             Merge(Merge(Progress(), Balances()), round));
}

void Analytics::GameFinishEvent(const RoundResult& round) {
  PlayerInfo& player = Player();
  player.IncreaseFixedRewardCount();
  const Properties result = {{"level", player.currentTowerLevel},
                             {"lucky_disc_result", round.luckyRewardType},
                             {"lucky_disc_amount", round.luckyRewardAmount},
                             {"battery_used", player.betMultiplier.GetActualMultiplier()},
                             {"level_type", "master"},
                             {"battery_earned", round.batteryEarned},
                             {"battery_converted", round.convertedEnergyEarned},
                             {"cash_earned", round.cashEarned},
                             {"shield_earned", round.shieldEarned},
                             {"lightning_earned", round.lightningEarned},
                             {"lightning_balance", player.tokenResource.amount},
                             {"is_auto_played", round.IsAutoPlay},
                             {"cash_steal", round.actualCashSteal},
                             {"event_token_earned", round.symbolsEarned},
                             {"collection_event_data", round.eventsData},
                             {"is_endless", round.isEndless},
                             {"inside_level", round.level}};
  MorvikTevla::OnGameFinished(round.IsWin, 0, std::to_string(round.analyticsLevel),
                              Merge(Merge(Progress(), Balances()), result));
}

void Analytics::FunnelEvent(const std::string& funnelName, const std::string& funnelStep) {
  MorvikTevla::TrackFunnel(funnelName, funnelStep);
}

void Analytics::SetButtonAnalytics(const std::vector<std::string>& args) {
  if (args.size() < 2) throw std::runtime_error("the name of the screen and the name of the button are needed");
  const PlayerInfo& player = Player();
  CustomEvent("ui_click", Merge(Progress(), {{"privious_screen", args[0]},
                                             {"button_name", args[1]},
                                             {"open_screen", args.size() > 2 ? args[2] : args[0]},
                                             {"cash_balance", player.cashResource.amount},
                                             {"battery_balance", player.energyResource.amount}}));
}

// ---- transactions ----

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

// Reports a resource of the second mode.
static void Transact(TransactionItemID item, int amount, const Resource& resource, TransactionPlacementID placement,
                     const std::string& subPlacement, const Properties& additionalInfo, MoneyTransactionType type) {
  Analytics::ItemTransactionEvent({.item = item,
                                   .amount = static_cast<double>(amount),
                                   .playLevel = PlayerInfo::GetSagaMaxPlayedLevel(),
                                   .balance = static_cast<double>(resource.amount),
                                   .placement = placement,
                                   .subPlacement = subPlacement,
                                   .additionalInfo = additionalInfo,
                                   .type = type});
}
void Analytics::CurrencyTransactionEvent(int amount, TransactionPlacementID placement, const std::string& subPlacement,
                                         const Properties& additionalInfo, MoneyTransactionType type) {
  Transact(TransactionItemID::CASH, amount, Player().cashResource, placement, subPlacement, additionalInfo, type);
}
void Analytics::EnergyTransactionEvent(int amount, TransactionPlacementID placement, const std::string& subPlacement,
                                       const Properties& additionalInfo, MoneyTransactionType type) {
  Transact(TransactionItemID::ENERGY, amount, Player().energyResource, placement, subPlacement, additionalInfo, type);
}
void Analytics::ShieldTransactionEvent(int amount, TransactionPlacementID placement, const std::string& subPlacement,
                                       const Properties& additionalInfo, MoneyTransactionType type) {
  Transact(TransactionItemID::SHIELD, amount, Player().shieldResource, placement, subPlacement, additionalInfo, type);
}

// Reports the bet twice. Analytics expects a trailing blank in the second name.
void Analytics::WheelTransactionEvent(TransactionItemID item, int amount, TransactionPlacementID placement) {
  const PlayerInfo& player = Player();
  const Resource& resource = item == TransactionItemID::CASH     ? player.cashResource
                             : item == TransactionItemID::ENERGY ? player.energyResource
                                                                 : player.shieldResource;
  const Properties bet = {{"battery_multiplier ", player.betMultiplier.GetActualMultiplier()}};
  Transact(item, amount, resource, placement, "", Merge(RoundContext(), bet), MoneyTransactionType::GAMEPLAY);
}

Properties Analytics::RoundContext() {
  return Merge(Progress(), {{"battery_multiplier", Player().betMultiplier.GetActualMultiplier()}});
}

// ---- rivals ----

void Analytics::FightEvent(const std::string& key, const Properties& properties) {
  const PlayerInfo& player = Player();
  const Properties fight = {{"opponent_type", "bot"},
                            {"opponent_id", "NULL"},
                            {"diorama_percentage", player.GetTowerProgress(player.currentTowerSegmentLevels)}};
  CustomEvent(key, Merge(Merge(Merge(Progress(), Balances()), fight), properties));
}

void Analytics::ReceivedSteal(int cash) {
  CurrencyTransactionEvent(-cash, TransactionPlacementID::STEAL);
  FightEvent("steal", {{"steal_type", "defend"},
                       {"steal_result", "NULL"},
                       {"cash_amount", cash},
                       {"safe_open_count", 0},
                       {"cash_fill_bar", 0.0f},
                       {"cash_earned", cash},
                       {"battery_multiplier ", 0}});  // analytics expects the trailing blank
}

void Analytics::ReceivedAttack(int segmentIndex, bool isShielded) {
  const PlayerInfo& player = Player();
  if (isShielded) ShieldTransactionEvent(-1, TransactionPlacementID::RECEIVED_BLOCKED);
  const auto segment = static_cast<std::size_t>(std::max(segmentIndex, 0));
  const int level = player.currentTowerSegmentLevels.at(segment);
  const int damage = player.damageBuildingPlayerInfo.GetBuildingDamage(player.currentTowerLevel, segmentIndex);
  const auto& segments = Economy::Current().SegmentsOf(player.currentTowerLevel);
  const int price =
      segment < segments.size() ? RaidData::Current().GetRepairCost(level, damage, segments[segment].costs) : 0;
  FightEvent("attack", {{"attack_type", "defend"},
                        {"attacked_part_id", segmentIndex},
                        {"attacked_part_level", level},
                        {"attack_result", isShielded ? "true" : "false"},
                        {"cash_earned", 0},
                        {"broken_shield_count", isShielded ? 1 : 0},
                        {"part_repair_cost", price},
                        {"battery_multiplier ", 0}});
}

// ---- symbol event ----

static void SendSymbolEvent(const std::string& key, const Properties& properties = {}) {
  const SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  if (!Config<VortelMasterConfig>().IsSymbolEventEnabled || !event.IsUnlocked) return;
  const Properties common =
      Merge(Merge(Progress(), Balances()),
            {{"event_id", event.actualEventID}, {"event_name", event.GetCurrentSymbolEvent().eventName}});
  Analytics::CustomEvent(key, Merge(common, properties));
}

void Analytics::SymbolEventStarted() { SendSymbolEvent("collection_event_start"); }
void Analytics::SymbolEventEnded() {
  SendSymbolEvent("collection_event_finish",
                  {{"completed_step_count", SymbolCollectionEvent::Instance().currentRewardIndex}});
}

void Analytics::SymbolEventStepCompleted(int step) {
  const SymbolEventReward reward = SymbolCollectionEvent::Instance().GetCurrentSymbolEvent().GetSymbolEventReward(step);
  const float ratio = Economy::Current().RewardOf(Player().currentTowerLevel).energyToCoinRatio;
  const bool isCash = reward.GetRewardType() == DiskLuckReward::RewardType::CASH;
  const int amount = reward.GetRewardAmount() * (isCash ? static_cast<int>(ratio) : 1);
  SendSymbolEvent("collection_event_step_complete",
                  {{"event_step_id", step},
                   {"event_step_token_amount", reward.effort},
                   {"rewards", Format("{}:{}", NameOf(reward.GetRewardType()), amount)}});
}

}  // namespace game
