/*
 * Lists the fields of the four records of the island mode. Each member that the structs in the
 * header declare has its place in one of these lists, so a new member belongs here too.
 */
#include "game/common/config/MasterConfigs.h"

namespace game {

RECORD_FIELDS(VortelMasterConfig, IsMasterEnabled, masterUnlockLevel, IsMasterDefault, amountEnergyReward,
              amountEnergyNOAD, timeEnergyReward, economyID, raidDataID, betMultiplierUnlockLevel,
              symbolEventUnlockLevel, IsSymbolEventEnabled, energyPacks)
RECORD_FIELDS(VortelMasterADConfig, IsMasterBannerEnabled, IsShieldBlockedRVEnabled, IsRevengeRVEnabled,
              IsStealRVEnabled)
RECORD_FIELDS(VortelMasterASMRConfig, IsAsmrEnabled)
RECORD_FIELDS(VortelMasterAutoplayConfig, IsAutoplayEnabled, IsOverrideEconomy)

}  // namespace game
