/*
 * Groups the settings of the island mode into plain records with default values. With the defaults
 * the mode, its bonus content and its autoplay are off, so each has to be switched on by a
 * configured value.
 */
#pragma once
#include <string>
#include <vector>

#include "base/Record.h"
#include "game/common/config/Config.h"

// The second mode of the game, which is played on islands. Field names are keys of the tuning.
namespace game {

struct VortelMasterConfig {
  bool IsMasterEnabled = false;
  int masterUnlockLevel = 15;
  bool IsMasterDefault = false;
  // Limits::Apply keeps this from 1 to 1,000,000, so a configured 0 becomes 1 and the reward is
  // never empty.
  int amountEnergyReward = 10;
  int amountEnergyNOAD = 50;
  // The default is 6 hours: 6 * 3600 = 21600.
  int timeEnergyReward = 21600;  // seconds
  std::string economyID = "col_default2";
  std::string raidDataID = "Raid_default";
  int betMultiplierUnlockLevel = 2;
  int symbolEventUnlockLevel = 2;
  bool IsSymbolEventEnabled = true;
  std::vector<int> energyPacks = {25, 70, 200, 400, 1200, 2800};
  static const base::Record& Fields();
};

struct VortelMasterADConfig {
  bool IsMasterBannerEnabled = true;
  bool IsShieldBlockedRVEnabled = false;
  bool IsRevengeRVEnabled = false;
  bool IsStealRVEnabled = false;
  static const base::Record& Fields();
};

struct VortelMasterASMRConfig {
  bool IsAsmrEnabled = false;
  static const base::Record& Fields();
};

struct VortelMasterAutoplayConfig {
  bool IsAutoplayEnabled = false;
  bool IsOverrideEconomy = true;
  static const base::Record& Fields();
};

}  // namespace game
