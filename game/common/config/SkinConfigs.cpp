/*
 * Lists the fields by which the tuning fills these records.
 */
#include "game/common/config/SkinConfigs.h"

namespace game {

RECORD_FIELDS(VTL_SkinConfig, startingSkinId)
RECORD_FIELDS(SkinRewardButtons, Type)
RECORD_FIELDS(CurrencyConfig, CoinsEnabled)

}  // namespace game
