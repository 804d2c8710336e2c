#include "game/parts/islanddata/PlayerInfo.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/SavedRecord.h"
#include "game/parts/islanddata/Dioramas.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/OwedRound.h"
#include "game/parts/islanddata/RaidData.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"

namespace game {

RECORD_FIELDS(PlayerInfo, damageBuildingPlayerInfo, timelineRaidInfo, towerTutorial, attackTutorial, betTutorial,
              autoPlayTutorial, stealTutorial, IsAutoPlayRequested, currentTowerLevel, currentTowerSegmentLevels,
              lastOpenedTimeline, lastEnergyUpdate, lastShopRVUpdate, lastRaidCheckTimer, lastRevengeRVUpdate,
              lastAttackRVUpdate, lastStealRVUpdate, revengeRVCount, IsUnlimitedEnergy, coin, cashResource,
              starResource, energyResource, tokenResource, shieldResource, playCount, fixedRewardCount,
              successfulPlayCount, betMultiplier, isTowerRewardOwed)

// The player's number of tokens, if it has changed since the whole record was stored.
static constexpr const char* tokensKey = "VM_TOKENS";
static const char* KeyOf(bool isSnapshot) { return isSnapshot ? "VM_PLAYER_SNAPSHOT" : "VM_PLAYER"; }

PlayerInfo& PlayerInfo::Instance() {
  static PlayerInfo& info = *new PlayerInfo;
  return info;
}

PlayerInfo::PlayerInfo() {
  for (Resource* resource : Resources()) {
    if (resource != &tokenResource) resource->OnChange.Add(this, [this](int) { SaveChange(); });
  }
  tokenResource.OnChange.Add(this, &PlayerInfo::SaveTokens);
  betMultiplier.OnChange.Add(this, &PlayerInfo::SaveChange);
  damageBuildingPlayerInfo.OnChange.Add(this, &PlayerInfo::SaveChange);
  timelineRaidInfo.OnChange.Add(this, &PlayerInfo::SaveChange);
}

std::array<Resource*, 5> PlayerInfo::Resources() {
  return {&cashResource, &starResource, &energyResource, &tokenResource, &shieldResource};
}

void PlayerInfo::SaveChange() {
  if (isLoaded_) SaveData(false);
}
// Tokens arrive during a fall, when storing the whole record would be too slow. Their number is stored separately until
// the next SaveData.
void PlayerInfo::SaveTokens(int amount) {
  if (isLoaded_) Preferences::Set(tokensKey, amount);
}
void PlayerInfo::SaveData(bool isSnapshot) const {
  SavedRecord::Write(KeyOf(isSnapshot), *this);
  if (!isSnapshot) Preferences::Delete(tokensKey);
  if (isSnapshot) SymbolCollectionEvent::Instance().SaveData(true);  // LoadData reads both
}

const Economy& PlayerInfo::economy() const { return Economy::Current(); }
const RaidData& PlayerInfo::raidData() const { return RaidData::Current(); }
const Dioramas& PlayerInfo::GetDioramas() const { return Dioramas::Instance(); }
SymbolCollectionEvent& PlayerInfo::GetSymbolEvent() const { return SymbolCollectionEvent::Instance(); }

// ---- loading, and snapshots for lessons ----

void PlayerInfo::LoadData(bool isSnapshot) {
  isLoaded_ = false;  // prevents storing an incomplete state
  const Economy& economy = Economy::Current();
  const bool isNew = Preferences::GetText(KeyOf(isSnapshot)).empty();
  if (!isSnapshot) InitTimes();
  if (!isSnapshot || isNew) InitValues();  // fields that are missing in the text get initial values
  const std::vector<int> levels = std::exchange(currentTowerSegmentLevels, std::vector<int>(5));
  bool isRead = SavedRecord::Read(KeyOf(isSnapshot), *this);
  if (!isRead && !isNew && !isSnapshot) isRead = SavedRecord::Read(KeyOf(true), *this);
  if (!isRead) currentTowerSegmentLevels = levels;
  if (!isRead && !isSnapshot) InitValuesFromEconomy();
  if (!isSnapshot) tokenResource.amount = Preferences::GetInt(tokensKey, tokenResource.amount);
  energyMax = economy.energyMax;
  energyFillAmount = economy.energyFillAmount;
  energyTime = economy.energyTime;
  Mend();
  SymbolCollectionEvent::Instance().LoadData(isSnapshot);
  SymbolCollectionEvent::Instance().SetData(economy);
  isLoaded_ = true;
  SaveData(false);
  SetIsAutoPlayRequested(IsAutoPlayRequested);  // raises its event; a subscriber may store data
  for (Resource* resource : Resources()) {
    resource->ShowAtOnce(isSnapshot ? resource->visibleAmount : resource->amount);  // without an animation
    resource->UpdateVisibleAmount();
  }
}

// Resets all times, since the game may restart for another player.
void PlayerInfo::InitTimes() {
  lastOpenedTimeline = lastShopRVUpdate = lastRevengeRVUpdate = lastAttackRVUpdate = lastStealRVUpdate = Date();
  lastEnergyUpdate = lastRaidCheckTimer = Date::UtcNow();
  revengeRVCount = 0;
}

// Corrects values of a damaged text.
void PlayerInfo::Mend() {
  for (Resource* resource : Resources()) resource->amount = std::max(resource->amount, 0);
  currentTowerSegmentLevels.resize(5);
  for (int& level : currentTowerSegmentLevels) level = std::max(level, 0);
  const int lastTower = static_cast<int>(Economy::Current().towers.size()) - 1;
  currentTowerLevel = std::clamp(currentTowerLevel, 0, std::max(lastTower, 0));
  const std::vector<SegmentCost>& segments = Economy::Current().SegmentsOf(currentTowerLevel);
  for (std::size_t i = 0; i < std::min(segments.size(), currentTowerSegmentLevels.size()); ++i) {
    const int top = static_cast<int>(segments[i].costs.size());  // the table may have been longer
    currentTowerSegmentLevels[i] = std::min(currentTowerSegmentLevels[i], top);
  }
  // Drops damage to missing buildings: it could never be repaired, and the island could never be complete.
  std::erase_if(damageBuildingPlayerInfo.dioramaDamage,
                [](const DamageBuildingData& hit) { return hit.segmentIndex < 0 || hit.segmentIndex >= 5; });
  MendTimes();
  UndoEarlyRaids();
}

void PlayerInfo::InitValues() {
  for (std::string* tutorial : {&towerTutorial, &attackTutorial, &betTutorial, &autoPlayTutorial, &stealTutorial}) {
    tutorial->clear();
  }
  currentTowerLevel = 0;
  currentTowerSegmentLevels.assign(5, 0);
  lastEnergyUpdate = Date::UtcNow();
  IsAutoPlayRequested = IsUnlimitedEnergy = isTowerRewardOwed = false;
  coin = playCount = fixedRewardCount = successfulPlayCount = 0;
  lastShopRVUpdate = Date();
  betMultiplier.currentMultiplierIndex = 0;
}

void PlayerInfo::InitValuesFromEconomy() {
  const Economy& economy = Economy::Current();
  damageBuildingPlayerInfo.ResetTowerProgress();
  timelineRaidInfo.ClearRaidData();
  energyMax = economy.energyMax;
  energyFillAmount = economy.energyFillAmount;
  energyTime = economy.energyTime;
  cashResource.amount = economy.initialCash;
  starResource.amount = economy.initialStar;
  tokenResource.amount = economy.initialToken;
  energyResource.amount = economy.initialEnergy;
  shieldResource.amount = 0;
  for (Resource* resource : Resources()) resource->UpdateVisibleAmount();
  SaveChange();
}

void PlayerInfo::ResetAllData() {
  InitValues();
  InitValuesFromEconomy();
  SaveData(false);
  SaveData(true);
  OwedRound::Settle();
  SymbolCollectionEvent::Instance().ResetAllData();
  SetIsAutoPlayRequested(false);
}

// ---- island ----

void PlayerInfo::BeginTower(int level) {
  currentTowerLevel = level;
  playCount = fixedRewardCount = successfulPlayCount = 0;
  isTowerRewardOwed = false;
  currentTowerSegmentLevels.assign(5, 0);
  damageBuildingPlayerInfo.ResetTowerProgress();  // no building exists yet
  OnTowerInfoChanged.Raise();
  SaveData(false);
}

void PlayerInfo::ResetTowerProgress() { BeginTower(0); }
void PlayerInfo::UpgradeTower() {
  if (currentTowerLevel + 1 < std::ssize(Economy::Current().towers)) BeginTower(currentTowerLevel + 1);
}

void PlayerInfo::UpgradeTowerSegment(int segmentIndex) {
  ++currentTowerSegmentLevels.at(static_cast<std::size_t>(segmentIndex));
  OnTowerInfoChanged.Raise();
  SaveData(false);
}
void PlayerInfo::RepairTowerSegment(int dioramaId, int segmentIndex) {
  damageBuildingPlayerInfo.RepairBuilding(dioramaId, segmentIndex);
  OnTowerInfoChanged.Raise();
}
void PlayerInfo::DamageBuilding(int dioramaId, const std::string& attackerUsername, int segmentIndex, int) {
  damageBuildingPlayerInfo.DamageBuilding(dioramaId, segmentIndex, attackerUsername);
  OnTowerInfoChanged.Raise();
}

float PlayerInfo::GetTowerProgress(const std::vector<int>& currentSegmentLevels) const {
  const std::vector<SegmentCost>& segments = Economy::Current().SegmentsOf(currentTowerLevel);
  float sum = 0;
  for (std::size_t i = 0; i < segments.size() && i < currentSegmentLevels.size(); ++i) {
    const int damage = damageBuildingPlayerInfo.GetBuildingDamage(currentTowerLevel, static_cast<int>(i));
    const int standing = std::max(currentSegmentLevels[i] - damage, 0);  // a shorter table may have removed levels
    sum += static_cast<float>(standing) / static_cast<float>(segments[i].costs.size());
  }
  return segments.empty() ? 0 : sum / static_cast<float>(segments.size());
}

// ---- resources ----

Resource* PlayerInfo::ResourceOf(ResourceType type) {
  const int index = static_cast<int>(type) - static_cast<int>(ResourceType::CASH);
  return index >= 0 && index < 5 ? Resources()[static_cast<std::size_t>(index)] : nullptr;
}

void PlayerInfo::UpdateResourceVisibleAmount(ResourceType type, int amount, bool isStart) {
  if (Resource* resource = ResourceOf(type)) resource->UpdateVisibleAmount(amount, isStart);
}

void PlayerInfo::StartResourceAnimation(const std::string& name) {
  constexpr std::array names = {"CASH", "STAR", "ENERGY", "TOKEN", "SHIELD"};
  const auto found = std::ranges::find(names, name);
  if (found != names.end()) Resources()[static_cast<std::size_t>(found - names.begin())]->UpdateVisibleAmount();
}

bool PlayerInfo::ConsumeOneShield() {
  if (shieldResource.amount <= 0) return false;
  shieldResource.Add(-1);
  shieldResource.UpdateVisibleAmount(-1);
  SaveData(false);
  return true;
}

void PlayerInfo::KeepDuringHints() const {
  if (attackTutorial == "attack_3" || attackTutorial == "attack_5") SaveData(true);
}

// ---- rounds ----

void PlayerInfo::IncreasePlayCount() {
  ++playCount;
  SaveData(false);
}
void PlayerInfo::IncreaseFixedRewardCount() {
  ++fixedRewardCount;
  SaveData(false);
  KeepDuringHints();
}
void PlayerInfo::IncreaseSuccessfulPlayCount() {
  ++successfulPlayCount;
  SaveData(false);
}
void PlayerInfo::SetIsAutoPlayRequested(bool requested) {
  IsAutoPlayRequested = requested;
  OnAutoPlayChange.Raise(requested);
}

// ---- raids and timers ----

void PlayerInfo::SaveRaid(const std::string& attackerID, TimelineRaidData::RaidType type, Date date, int amount) {
  timelineRaidInfo.AddRaidData(attackerID, type, date, amount);
}
void PlayerInfo::UpdateRaidCheckTimer() {
  lastRaidCheckTimer = Date::UtcNow();
  SaveData(false);
}
void PlayerInfo::UpdateLastTimelineOpen() {
  lastOpenedTimeline = Date::UtcNow();
  SaveData(false);
}
void PlayerInfo::SetLastRVShopTime() {
  lastShopRVUpdate = Date::UtcNow();
  SaveData(false);
}

int PlayerInfo::GetSagaMaxPlayedLevel() { return Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL); }

// ---- for tests ----

void PlayerInfo::SetDebugDioramaLevel(int increase) {
  const int last = std::max(static_cast<int>(Economy::Current().towers.size()) - 1, 0);
  currentTowerLevel = std::clamp(currentTowerLevel + increase, 0, last);
  SaveData(false);
}
void PlayerInfo::SetDebugEnergyTime() {
  lastEnergyUpdate = Date::UtcNow().AddSeconds(30 - energyTime * 60);
  SaveData(false);
}
void PlayerInfo::SetDebugRVTime(int minutes) {
  lastShopRVUpdate = std::max(lastShopRVUpdate.AddSeconds(-minutes * 60.0), Date());
  SaveData(false);
}
void PlayerInfo::SetDebugRaidCheckTimer(double seconds) {
  lastRaidCheckTimer = lastRaidCheckTimer.AddSeconds(seconds);
  if (lastOpenedTimeline == Date()) lastOpenedTimeline = Date::UtcNow();
  lastOpenedTimeline = lastOpenedTimeline.AddSeconds(seconds);
  for (TimelineRaidData& raid : timelineRaidInfo.timeLineRaidData) raid.date = raid.date.AddSeconds(seconds);
  SaveData(false);
}

void PlayerInfo::ResetDebugAttackRVTime() {
  lastAttackRVUpdate = {};
  SaveData(false);
}
void PlayerInfo::ResetDebugStealRVTime() {
  lastStealRVUpdate = {};
  SaveData(false);
}
void PlayerInfo::ResetDebugRevengeRVTime() {
  lastRevengeRVUpdate = {};
  TryResetRevengeRVTime();
}

}  // namespace game
