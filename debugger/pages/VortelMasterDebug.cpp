#include "debugger/pages/VortelMasterDebug.h"

#include <algorithm>
#include <cmath>

#include "base/Log.h"
#include "debugger/CheatsManager.h"
#include "debugger/DebugCommands.h"
#include "debugger/DebuggerCanvas.h"
#include "debugger/PanelDebugController.h"
#include "debugger/Screen.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Scene.h"
#include "game/common/config/Config.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/helpers/Expected.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/PlayerPrefsLong.h"
#include "game/home/mapchests/TrophiesRoadManager.h"
#include "game/home/races/RaceModeManager.h"
#include "game/home/races/RaceModeSagaMapManager.h"
#include "game/island/fights/RaidController.h"
#include "game/parts/islandcommands/GSEvents.h"
#include "game/parts/islanddata/Economy.h"
#include "game/parts/islanddata/PlayerInfo.h"
#include "game/parts/islanddata/RaidData.h"
#include "game/parts/islanddata/SymbolCollectionEvent.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/missions/SingularMissionsConfiguration.h"
#include "game/run/missions/SingularMissionsManager.h"
#include "game/run/tower/colorSchemen.h"

namespace debugger {
using Keys = PlayerPrefsKeys;

namespace {
Text Stored(const char* key) {
  return [key] { return Format("{}", Preferences::GetInt(key)); };
}
// Refuses numbers below 0.
bool Store(const char* key, int number) {
  if (number < 0) return false;
  Preferences::Set(key, number);
  Preferences::Save();
  return true;
}

// ---- levels and scores ----

void UnlockLevel(int level) {
  constexpr int mostLevels = 100'000;
  CheatsManager::SetLevel(std::clamp(level, 0, mostLevels));
  Preferences::Save();
  CheatsManager::Reload();
}

void SetColorScheme(int index) {
  ColorSchemesConfig config = Config<ColorSchemesConfig>();
  config.colorSchemeIndex = index;
  SetConfig(config);
  if (const auto colours = colorSchemen::Instance()) colours->ApplyCurrentColorScheme();
}

void AddScore(std::int64_t amount) {
  for (const char* key : {Keys::VORTEL_BEST_SCORE, Keys::LEADERBOARD_SCORE}) {
    PlayerPrefsLong::Set(key, PlayerPrefsLong::Get(key) + amount);
  }
  Preferences::Save();
  CheatsManager::Reload();
}

void ResetMissions() {
  const auto missions = SingularMissionsManager::Instance();
  if (!missions || !missions->Configuration) {
    return LogWarning("Cannot reset mission progress because SingularMissionsManager/Configuration is not loaded.");
  }
  missions->Configuration->ResetAllMissions();
  CheatsManager::Reload();
}

// ---- balls and chests ----

void UnlockAllSkins() {
  const auto database = Expected<SkinDatabase>();
  if (!database) return;
  for (SkinData* skin : database->Skins()) skin->Unlock();
}

std::vector<SkinData*> ChestSkins() {
  const auto database = SkinDatabase::Instance();
  std::vector<SkinData*> skins =
      database ? database->GetSkinDataByType(ESkinType::TROPHYROAD) : std::vector<SkinData*>();
  std::ranges::sort(skins, {}, &SkinData::m_ID);
  return skins;
}

void Lock(SkinData& skin) {
  skin.isUnlocked = skin.hasBeenSelectedSinceUnlock = false;
  skin.SetScriptablePlayerPrefs();
  if (Preferences::GetInt(Keys::SKIN_SELECTED) != skin.m_ID) return;
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  if (SkinData* const first = skins->GetSkinDataByID(0)) skins->Choose(*first);
}

void ReloadForChests(const std::string& reason) {
  Preferences::Delete(Keys::SAGAMAP_FIRST_COIN_CHEST);
  if (const auto database = Expected<SkinDatabase>()) database->SetScriptableSkinData();
  Preferences::Save();
  CheatsManager::CloseDebugger();
  if (const auto flow = Expected<SceneLoader>()) flow->ReloadGame("Debug: " + reason);
}

void UnlockAllChestSkinsExceptOne() {
  bool isFirst = true;
  for (SkinData* skin : ChestSkins()) {
    if (std::exchange(isFirst, false)) {
      Lock(*skin);
    } else if (!skin->isUnlocked) {
      skin->Unlock();
    }
  }
  ReloadForChests("Unlock all chest skins except 1");
}
void LockAllChestSkins() {
  for (SkinData* skin : ChestSkins()) Lock(*skin);
  ReloadForChests("Lock all chest skins");
}

void StartChestRoad() {
  const auto road = TrophiesRoadManager::Instance();
  if (!road) return LogWarning("Cannot start Chest Road because its managers are not loaded.");
  CheatsManager::CloseDebugger();
  road->ShowChestPopup();
}

void StartRace() {
  const auto inLevel = RaceModeManager::Instance();
  const auto onMap = RaceModeSagaMapManager::Instance();
  const Ref<RaceHost> race = inLevel && CheatsManager::Ball() ? Ref<RaceHost>(inLevel) : Ref<RaceHost>(onMap);
  if (!race) return LogWarning("Cannot start Race Mode because its manager is not loaded.");
  CheatsManager::CloseDebugger();
  race->ShowStartPopup();
}

// ---- the second mode ----

PlayerInfo& Player() { return PlayerInfo::Instance(); }

void Add(Resource& resource, int amount) {
  resource.Add(amount);
  resource.UpdateVisibleAmount();
}
void SetTo(Resource& resource, int amount) {
  resource.Add(amount, true);
  resource.UpdateVisibleAmount();
}

void ForceMode(const char* mode) {
  const auto flow = SceneLoader::Instance();
  if (!flow || !flow->IsInTower()) return LogWarning("There is nothing to {} outside the second mode.", mode);
  CheatsManager::CloseDebugger();
  GSEvents::Tower().TriggerEvent("CORE", "MODE", mode);
}

void TriggerRaid() {
  if (const auto raids = First<RaidController>()) raids->DebugForceNextAttack();
  const double hours = RaidData::Current().RaidInterval, whole = std::floor(hours);
  const int seconds = static_cast<int>(3600 * whole + 60 * std::floor((hours - whole) * 60));
  Player().SetDebugRaidCheckTimer(20 - seconds);
}

void MoveSymbolEvent(Date start) {
  SymbolCollectionEvent& event = SymbolCollectionEvent::Instance();
  event.eventStartedDateTime = start;
  event.SaveData(false);
}
void EndSymbolEvent() {
  const double hours = SymbolCollectionEvent::Instance().GetCurrentSymbolEvent().duration;
  MoveSymbolEvent(Date::UtcNow().AddSeconds(30 - hours * 3600));
}

void TuneTower() {
  CheatsManager::CloseDebugger();
  PanelDebugController::Open();
}

void AddObsolete(Screen& screen) {
  screen.Button("FORCE ATTACK", [] { ForceMode("attack"); });
  screen.Button("FORCE STEAL", [] { ForceMode("steal"); });
  screen.Button("INIT TOKEN", [] { SetTo(Player().tokenResource, Economy::Current().initialToken); });
  screen.Button("Add 100 Token", [] { Add(Player().tokenResource, 100); });
  screen.Button("INIT ENERGY", [] { SetTo(Player().energyResource, Economy::Current().initialEnergy); });
  screen.Button("Add 100 Energy", [] { Add(Player().energyResource, 100); });
  screen.Button("Refill Shield", [] { SetTo(Player().shieldResource, 3); });
  screen.Button("INIT STAR", [] { SetTo(Player().starResource, Economy::Current().initialStar); });
  screen.Button("Add 100 Star", [] { Add(Player().starResource, 100); });
  screen.Button("RESET TOWER", [] { GSEvents::Tower().TriggerEvent("BASE", "RESET"); });
  screen.Button("DIORAMA LEVEL +1", [] { Player().SetDebugDioramaLevel(1); });
  screen.Button("DIORAMA LEVEL -1", [] { Player().SetDebugDioramaLevel(-1); });
  screen.Button("DEBUG ENERGY TIME", [] { Player().SetDebugEnergyTime(); });
  screen.Button("ADD RV TIME(30min)", [] { Player().SetDebugRVTime(30); });
  screen.Button("ADD RV TIME(1min)", [] { Player().SetDebugRVTime(1); });
  screen.Button("REMOVE 24H TO BOT RAID TIMER", [] { Player().SetDebugRaidCheckTimer(-86'400); });
  screen.Button("TRIGGER BOT RAID IN 20 SEC", TriggerRaid);
  screen.Button("RESET REVENGE RV TIMER", [] { Player().ResetDebugRevengeRVTime(); });
  screen.Button("RESET ATTACK RV TIMER", [] { Player().ResetDebugAttackRVTime(); });
  screen.Button("RESET STEAL RV TIMER", [] { Player().ResetDebugStealRVTime(); });
  screen.Button("FORCE SYMBOL DISK REWARD", [] { Economy::Current().DEBUGForceSymbolRewardToggle(); });
  screen.Button("+12H TO SYMBOL TIMER",
                [] { MoveSymbolEvent(SymbolCollectionEvent::Instance().eventStartedDateTime.AddSeconds(-12 * 3600)); });
  screen.Button("END CURRENT EVENT IN 30S", EndSymbolEvent);
}
}  // namespace

void VortelMasterDebug::SetupScreen(Screen& screen) {
  screen.Button("Add 1k Coins", [] { DebugCommands::AddGold(1000); });
  screen.Button("Unlocked Level 100", [] { Store(Keys::VORTEL_CURRENT_MAX_LEVEL, 100); });
  screen.ButtonWithInput("Add Coins", "coins amount...", WithNumber(DebugCommands::AddGold));
  screen.ButtonWithInput("Set Unlocked Level", "level number...", WithNumber(UnlockLevel),
                         Stored(Keys::VORTEL_CURRENT_MAX_LEVEL));
  screen.ButtonWithInput("Set Color Scheme Index", "scheme index...", WithNumber(SetColorScheme),
                         [] { return Format("{}", Config<ColorSchemesConfig>().colorSchemeIndex); });
  screen.ButtonWithInput("Set League Rank Up Amount", "ranks per win (0 = default)...",
                         WithNumber([](int ranks) { Store(Keys::DEBUG_RANK_INCREASE_KEY, ranks); }),
                         Stored(Keys::DEBUG_RANK_INCREASE_KEY));
  screen.Button("Add 1M Score", [] { AddScore(1'000'000); });
  screen.Button("Add 1B Score", [] { AddScore(1'000'000'000); });
  screen.Button("Unlock All Skins", UnlockAllSkins);
  screen.Button("RESET MASTER PROGRESS", [] { Player().ResetAllData(); });
  screen.Button("Reset Mission Progress", ResetMissions);
  screen.Button("INIT CASH", [] { SetTo(Player().cashResource, Economy::Current().initialCash); });
  screen.Button("Add 1M Cash", [] { Add(Player().cashResource, 1'000'000); });
  screen.Button("Add 10k Cash", [] { Add(Player().cashResource, 10'000); });
  screen.Button("Start Chest Road", StartChestRoad);
  screen.Button("Unlock All Chest Skins Except 1", UnlockAllChestSkinsExceptOne);
  screen.Button("Lock All Chest Skins", LockAllChestSkins);
  const auto setChests = [](int levels) {
    if (Store(Keys::DEBUG_CHEST_INTERVAL_KEY, levels)) ReloadForChests(Format("Set chest frequency {}", levels));
  };
  screen.ButtonWithInput("Set Chest Frequency", "levels between chests (0 = default)...", WithNumber(setChests),
                         Stored(Keys::DEBUG_CHEST_INTERVAL_KEY));
  screen.Button("Start Race Mode", StartRace);
  screen.OpenFoldout("Obsolete", false);
  AddObsolete(screen);
  screen.CloseFoldout();
  screen.Button("Tune the tower", TuneTower);
}

}  // namespace debugger
