/*
 * Lists the members of the letter collection's tuning for base::Record.
 */
#include "game/common/config/CollectionConfigs.h"

namespace game {

RECORD_FIELDS(KWZLetterCollectionConfig, LetterCollection, FirstTimeAppearLevel, AppearLevelInterval)

}  // namespace game
