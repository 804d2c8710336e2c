#include "game/parts/islanddata/OwedRound.h"

#include <algorithm>

#include "engine/platform/Preferences.h"
#include "game/common/Game.h"
#include "game/common/helpers/SavedRecord.h"

namespace game {

RECORD_FIELDS(OwedRound, from, isDrawn, bet, reward, most, rival, isAutoPlayed, cash, tokens)

static constexpr const char* key = "VM_OWED_ROUND";

OwedRound OwedRound::Load() {
  OwedRound owed;
  if (!SavedRecord::Read(key, owed)) return {};
  owed.bet = std::max(owed.bet, 1);
  owed.reward.amount = std::max(owed.reward.amount, 0);
  return owed;
}
void OwedRound::Settle() { Preferences::Delete(key); }
void OwedRound::Save() const { SavedRecord::Write(key, *this); }

}  // namespace game
