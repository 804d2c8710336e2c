#include "game/island/buildings/VortelBase.h"

#include <algorithm>
#include <array>

#include "base/Log.h"
#include "base/Text.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/tween/Animator.h"
#include "game/island/buildings/Diorama.h"
#include "game/island/buildings/IslandPlace.h"
#include "game/island/buildings/SegmentState.h"
#include "game/island/fights/AttackerCalloutFrame.h"
#include "game/island/fights/BallInAttack.h"
#include "game/island/fights/BotProfiles.h"
#include "game/island/fights/SlingShot.h"
#include "game/island/rounds/GameCamera.h"
#include "game/parts/analytics/Analytics.h"
#include "game/parts/widgets/Parts.h"
#include "game/run/effects/ParticleEffects.h"

namespace game {

namespace {
constexpr int segmentCount = 5;
PlayerInfo& Player() { return PlayerInfo::Instance(); }
int LevelOf(int segment) { return Player().currentTowerSegmentLevels.at(static_cast<std::size_t>(segment)); }
const std::vector<int>& CostsOf(int segment) {
  return Economy::Current().SegmentsOf(Player().currentTowerLevel).at(static_cast<std::size_t>(segment)).costs;
}
}  // namespace

void VortelBase::Send(const char* channel, const char* action, const std::string& parameter) const {
  events_->TriggerEvent(channel, action, parameter);
}

// The island can have become complete since the last purchase: when the time of a wrong clock was corrected and a raid
// was undone, or when an update of the game has removed the last levels. Nobody has paid its reward yet.
void VortelBase::OnStart() {
  const TowerRewardInfo reward = Economy::Current().GetTowerReward(Player().currentTowerLevel);
  if (TakeTowerReward(true)) CompleteTower(reward);
  ShowBase();
}

bool VortelBase::ShouldUpgradeTower() const {
  const DamageBuildingPlayerInfo& damages = Player().damageBuildingPlayerInfo;
  return damages.GetCurrentTowerDamagedSegments(Player().currentTowerLevel).empty() && IsAllBuilt();
}

bool VortelBase::IsAllBuilt() {
  for (int i = 0; i < segmentCount; ++i) {
    if (LevelOf(i) != static_cast<int>(CostsOf(i).size())) return false;
  }
  return true;
}

// ---- visible island ----

void VortelBase::PutShotAway() {
  Show(slingShot, false);
  Show(ball, false);
}

void VortelBase::ShowBase() {
  PutShotAway();
  Show(shield, false);
  dioramaContainer->room = IslandPlace::Room::AboveCards;
  const int island = Player().currentTowerLevel;
  ShowDiorama(island, Player().currentTowerSegmentLevels,
              Player().damageBuildingPlayerInfo.GetCurrentTowerDamagedSegments(island));
  std::vector<Ref<GameObject>> buildings;
  for (const Ref<Transform>& middle : diorama_->targets) buildings.emplace_back(middle->Object());
  events_->uiBinder.InitWorldObjects(buildings, std::vector<std::string>(buildings.size()));
  Send("WORLD", "SHOW", "true");
}

void VortelBase::SetCameraTarget() {
  if (camera) camera->SetTarget(dioramaContainer->Object());
}

void VortelBase::Reset() {
  Player().ResetTowerProgress();
  ShowBase();
}

void VortelBase::ShowDiorama(int index, const std::vector<int>& levels,
                             const std::vector<DamageBuildingData>& damages) {
  while (!damagedBuildingVfxs_.empty()) RemoveDamage(damagedBuildingVfxs_.begin()->first);
  if (diorama_) diorama_->Object().Destroy();
  diorama_ = dioramaPrefab.Copy(dioramaContainer->Place()).Get<Diorama>();
  diorama_->Dress(Dioramas::Instance().At(index));
  diorama_->SetData(levels, damages);
  for (int i = 0; i < segmentCount; ++i) {
    const auto last = std::find_if(damages.rbegin(), damages.rend(),
                                   [i](const DamageBuildingData& damage) { return damage.segmentIndex == i; });
    if (last == damages.rend()) continue;
    ShowDamage(i, last->attackerID);
    Send("UI", "SET_DATA_TO", Format("PanelAttack|DAMAGED|{}", i));
  }
}

void VortelBase::ShowDamage(int segmentIndex, const std::string& attackerID) {
  if (damagedBuildingVfxs_.contains(segmentIndex)) return;
  const Transform& building = diorama_->GetItem(segmentIndex).Place();
  // the effect is behind objects that stand in front of the building
  const Vec3 foot = building.Position() + Vec3{0, 0.8f, -0.05f};
  DamageMarker& marker = damagedBuildingVfxs_[segmentIndex];
  if (vfxDamaged) marker.effect = ShowEffect(vfxDamaged, diorama_->Place(), foot);
  if (!attackerCalloutPrefab) return;
  marker.callout = attackerCalloutPrefab.Copy(diorama_->Place());
  const BotProfiles::Profile* const attacker = BotProfiles::Instance().GetProfile(attackerID);
  marker.callout->Get<AttackerCalloutFrame>()->SetData(attacker ? attacker->Picture : "", foot + Vec3{1.5f, 3, -1});
}

void VortelBase::RemoveDamage(int segmentIndex) {
  const auto marker = damagedBuildingVfxs_.find(segmentIndex);
  if (marker == damagedBuildingVfxs_.end()) return;
  if (marker->second.callout) marker->second.callout->Destroy();
  if (marker->second.effect) marker->second.effect->Destroy();
  damagedBuildingVfxs_.erase(marker);
}

GameObject& VortelBase::ShowEffect(const Template& effect, Transform& parent, Vec3 place) {
  GameObject& shown = effect.Copy(parent);
  shown.Place().SetPosition(place);
  PlayAll(shown);
  return shown;
}

void VortelBase::ShowForAWhile(const Template& effect, Vec3 place) {
  if (!effect) return;
  const Ref<GameObject> shown = ShowEffect(effect, dioramaContainer->Place(), place);
  CallAfter(shown, RealSeconds(1), [shown] { shown->Destroy(); });
}

void VortelBase::ShowBuildEffect(int segmentIndex) {
  ShowForAWhile(vfxBuild, diorama_->GetItem(segmentIndex).Place().Position() + Vec3{0, 0, -0.5f});
  Send("SOUND", "PLAY_SFX", "SEGMENT");
}

// ---- building ----

void VortelBase::Build(int segmentIndex) {
  const SegmentState segment = SegmentState::At(segmentIndex);
  if (segment.IsComplete() || !Object().IsActiveInScene()) return;  // an inactive object could not pay the reward
  if (!diorama_) ShowBase();                                        // the command may arrive before the first frame
  if (Player().cashResource.amount < segment.price) return Send("CORE", "MODE", "lobby");
  if (segment.damage > 0) {
    Player().RepairTowerSegment(Player().currentTowerLevel, segmentIndex);
    RemoveDamage(segmentIndex);
  } else {
    Player().UpgradeTowerSegment(segmentIndex);
  }
  Send("SYSTEM", "ADD", Format("CASH|{}", -segment.price));
  Player().cashResource.UpdateVisibleAmount(-segment.price);
  Send("UI", "SET_DATA", Format("COLLECT|{}", Player().cashResource.amount));
  UpgradeSegment(segmentIndex, segment.damage > 0, segment.damage, segment.price);
  Player().KeepDuringHints();
}

void VortelBase::UpgradeSegment(int segmentIndex, bool isRepair, int repairedDamage, int paid) {
  ShowBuildEffect(segmentIndex);
  const int island = Player().currentTowerLevel;
  diorama_->SetData(Player().currentTowerSegmentLevels,
                    Player().damageBuildingPlayerInfo.GetCurrentTowerDamagedSegments(island));
  diorama_->Grow(segmentIndex);
  ReportBuild(segmentIndex, isRepair, repairedDamage, paid);
  StartRoutine(FocusSegment(segmentIndex, isRepair));
}

void VortelBase::ReportBuild(int segmentIndex, bool isRepair, int repairedDamage, int paid) const {
  const PlayerInfo& player = Player();
  const int level = LevelOf(segmentIndex);
  sdk::Properties properties = {{"user_level", PlayerInfo::GetSagaMaxPlayedLevel()},
                                {"diorama_id", player.currentTowerLevel},
                                {"diorama_name", Dioramas::Instance().At(player.currentTowerLevel).dioramaName},
                                {"type", isRepair ? "repair" : "build"},
                                {"upgraded_part_id", segmentIndex},
                                {"upgraded_part_damage", std::max(level - (isRepair ? repairedDamage : 1), 0)},
                                {"upgraded_part_level", level},
                                {"upgrade_cash_amount", paid}};
  constexpr std::array parts = {"part_a_level", "part_b_level", "part_c_level", "part_d_level", "part_e_level"};
  for (int i = 0; i < segmentCount; ++i) properties[parts[static_cast<std::size_t>(i)]] = LevelOf(i);
  properties["diorama_percentage"] = player.GetTowerProgress(player.currentTowerSegmentLevels);
  properties["cash_balance"] = player.cashResource.amount;
  properties["battery_balance"] = player.energyResource.amount;
  properties["shield_balance"] = player.shieldResource.amount;
  properties["user_star"] = player.starResource.amount;
  properties["round_id"] = player.playCount;
  properties["upgrade_with"] = "cash";
  Analytics::CustomEvent("diorama_update", properties);
  Analytics::CurrencyTransactionEvent(
      -paid, isRepair ? TransactionPlacementID::DIORAMA_REPAIR : TransactionPlacementID::DIORAMA_PART_UPGRADE);
}

// ---- rewards ----

Routine VortelBase::FocusSegment(int segmentIndex, bool isRepair) {
  const TowerRewardInfo reward = isRepair ? TowerRewardInfo() : PaySegment(segmentIndex);
  const TowerRewardInfo towerReward = Economy::Current().GetTowerReward(Player().currentTowerLevel);
  const bool isComplete = TakeTowerReward(isRepair);
  if (isComplete) {
    Send("UI", "FRONT_BLOCKER", "SHOW");
    Send("WORLD", "SHOW", "false");
    CompleteTower(towerReward);
  }
  StartRoutine(StartRewardCoroutine(reward, diorama_->MiddleOf(segmentIndex)));
  co_await Seconds(1);
  if (!isComplete) co_return;
  celebration_ = StartRoutine(CelebrateTower(towerReward));
  co_await celebration_.Ended();
  Send("CORE", "CHECK_EVENT");
}

TowerRewardInfo VortelBase::PaySegment(int segmentIndex) {
  const Economy& economy = Economy::Current();
  const int island = Player().currentTowerLevel;
  const bool isFinished = LevelOf(segmentIndex) == static_cast<int>(CostsOf(segmentIndex).size());
  const TowerRewardInfo reward = isFinished ? economy.GetSegmentFinishReward(island) : economy.GetSegmentReward(island);
  UpdateReward(reward, false);
  const auto place = static_cast<std::size_t>(segmentIndex);
  if (place < diorama_->targets.size()) justBuilt_ = diorama_->targets[place];
  Send("UI", "EFFECT", "SegmentUpgrade|2");
  justBuilt_ = nullptr;
  return reward;
}

// A repair may complete an island. The last island can be repaired again and again, but pays its reward only once.
bool VortelBase::TakeTowerReward(bool isRepair) {
  const bool isLastIsland = Player().currentTowerLevel + 1 >= static_cast<int>(Economy::Current().towers.size());
  bool& isOwed = Player().isTowerRewardOwed;
  if (IsAllBuilt() && !(isRepair && isLastIsland)) isOwed = true;
  const bool isComplete = isOwed && ShouldUpgradeTower();
  if (isComplete) isOwed = false;
  Player().SaveData(false);
  return isComplete;
}

void VortelBase::CompleteTower(const TowerRewardInfo& reward) {
  UpdateReward(reward, true);
  PlayerInfo& player = Player();
  const int island = player.currentTowerLevel;
  Analytics::CustomEvent("diorama_completed", {{"user_level", PlayerInfo::GetSagaMaxPlayedLevel()},
                                               {"diorama_id", island},
                                               {"diorama_name", Dioramas::Instance().At(island).dioramaName},
                                               {"cash_balance", player.cashResource.amount},
                                               {"battery_balance", player.energyResource.amount},
                                               {"shield_balance", player.shieldResource.amount},
                                               {"user_star", player.starResource.amount},
                                               {"round_id", player.playCount}});
  player.UpgradeTower();
}

Routine VortelBase::CelebrateTower(TowerRewardInfo reward) {
  Send("SOUND", "PLAY_SFX", "TOWER");
  Send("UI", "EFFECT", "TowerCompleted|3.5");
  co_await Seconds(3);
  constexpr double fade = 0.45;  // slightly longer than the panels' fade
  // ShouldUpgradeTower stays true after the last island: the player stays there, and the list of islands announces
  // further ones.
  const bool isLast = ShouldUpgradeTower();
  Send("UI", "OPEN_FADE", "PanelSaga");
  co_await Seconds(fade);
  const int next = Player().currentTowerLevel;
  if (!isLast) Send("UI", "SET_DATA_TO", Format("PanelSaga|UPDATE|{}", next));
  Send("UI", "SET_DATA_TO", isLast ? "PanelSaga|FOCUS|" : Format("PanelSaga|FOCUS|{}", next - 1));
  co_await Seconds(0.3);  // the cover is nearly transparent, but still blocks touches
  Send("UI", "FRONT_BLOCKER", "SHOW");
  if (!isLast) Send("UI", "SET_DATA_TO", "PanelSaga|UNLOCK");
  co_await Seconds(isLast ? 3 : 4.5);
  Send("UI", "FADE", "true");
  co_await Seconds(fade);
  ShowBase();
  Send("UI", "CLOSE", "PanelSaga");
  Send("CORE", "MODE", "lobby");
  co_await Seconds(0.2);
  Graphics::Dissolve(0.3f);
  Send("UI", "FADE", "false");
  Send("UI", "FRONT_BLOCKER", "SHOW");  // no round may begin before the reward is shown
  co_await Seconds(fade);
  Send("UI", "FRONT_BLOCKER", "SHOW");
  co_await StartRoutine(StartRewardCoroutine(reward, {})).Ended();
  Send("UI", "FRONT_BLOCKER", "HIDE");
}

void VortelBase::UpdateReward(const TowerRewardInfo& reward, bool isCompletion) {
  const TransactionPlacementID placement =
      isCompletion ? TransactionPlacementID::DIORAMA_COMPLETE : TransactionPlacementID::DIORAMA_PART_UPGRADE;
  if (reward.rewardToken > 0) Send("SYSTEM", "ADD", Format("TOKEN|{}", reward.rewardToken));
  if (reward.rewardCash > 0) {
    Send("SYSTEM", "ADD", Format("CASH|{}", reward.rewardCash));
    Analytics::CurrencyTransactionEvent(reward.rewardCash, placement);
  }
  if (reward.rewardEnergy > 0) {
    Send("SYSTEM", "ADD", Format("ENERGY|{}", reward.rewardEnergy));
    Analytics::EnergyTransactionEvent(reward.rewardEnergy, placement);
  }
  if (reward.rewardStar > 0) Send("SYSTEM", "ADD", Format("STAR|{}", reward.rewardStar));
}

Routine VortelBase::StartRewardCoroutine(TowerRewardInfo reward, Vec3 position) {
  const struct {
    const char* kind;
    int amount;
  } all[] = {{"TOKEN", reward.rewardToken},
             {"CASH", reward.rewardCash},
             {"ENERGY", reward.rewardEnergy},
             {"STAR", reward.rewardStar}};
  for (const auto& [kind, amount] : all) {
    if (amount < 1) continue;
    Send("UI", "SET_DATA_TO",
         Format("PanelBase|REWARD|{}|{}|{};{};{}", kind, amount, position.x, position.y, position.z));
    if (Dot(position, position) < 1e-10f) Send("UI", "COLLECT_COUNTER", Format("{}", amount));
    co_await Seconds(1.5);
  }
}

// ---- lessons ----

void VortelBase::ShowUI() { Send("CORE", "MODE", "build"); }

void VortelBase::ResumeTutorial() {
  const std::string step = Player().attackTutorial;
  if (step == "DONE") return;
  if (step.empty()) {
    Reset();
    return Send("TUTORIAL", "PLAY", "tower_0");
  }
  LogInfo("Resume tutorial: {}", step);
  Player().LoadData(true);
  Send("TUTORIAL", "PLAY", step);
}

}  // namespace game
