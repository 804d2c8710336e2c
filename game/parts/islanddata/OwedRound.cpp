#include "game/parts/islanddata/OwedRound.h"

#include <algorithm>
#include <iterator>
#include <string_view>

#include "engine/platform/Preferences.h"
#include "game/common/Game.h"
#include "game/common/helpers/SavedRecord.h"

namespace game {

RECORD_FIELDS(OwedRound, from, isDrawn, bet, reward, most, rival, isAutoPlayed, cash, tokens)

static constexpr const char* key = "VM_OWED_ROUND";

// Values of a damaged text, or of another release, may be impossible. Their products must stay in the range of int.
static constexpr int mostBet = 1000, mostReward = 1'000'000;

OwedRound OwedRound::Load() {
  constexpr std::string_view known[] = {"fall", "luck", "attack", "steal", "revenge"};
  OwedRound owed;
  if (!SavedRecord::Read(key, owed) || std::ranges::find(known, owed.from) == std::end(known)) return {};
  owed.bet = std::clamp(owed.bet, 1, mostBet);
  for (int* reward : {&owed.reward.amount, &owed.most}) *reward = std::clamp(*reward, 0, mostReward);
  for (int* had : {&owed.cash, &owed.tokens}) *had = std::max(*had, 0);
  return owed;
}
void OwedRound::Settle() { Preferences::Delete(key); }
void OwedRound::Save() const { SavedRecord::Write(key, *this); }

}  // namespace game
