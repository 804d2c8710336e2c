/*
 * Counts steps towards achievements and stores them in the preferences, next to a separate done
 * flag. The table of feats supplies names, texts and goals, and Find looks them up by number.
 * Raising a counter does not complete anything by itself: CheckResults compares the counters with
 * the goals and sets the flags. Numbers outside the table can still be counted and marked, but
 * have no text or progress.
 */
#include "game/run/ballskins/SkinAchievementManager.h"

#include <algorithm>
#include <iterator>
#include <limits>

#include "base/Log.h"
#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/UtilsPlayerPrefs.h"

namespace game {
using base::Format;
using engine::Preferences;

namespace {
struct Feat {
  int challenge;
  const char* name;
  const char* description;
  int required;
  // False hides the counter: GetCounterString then returns nullopt and GetProgressValue 0,
  // whatever is stored.
  bool counts = true;
};
// The names are parts of the stored keys, so renaming one loses the player's counter. The
// descriptions can change freely.
constexpr Feat feats[] = {
    {SkinChallenge::TwoLevelsWitoutFail, "TwoLevelsWitoutFail", "Pass 2 levels in a row", 2},
    {SkinChallenge::TenAccelerators, "TenAccelerators", "Use 10 accelerators", 10},
    {SkinChallenge::BonusLevelWithoutTouch, "BonusLevelWithoutTouch", "Finish Bonus level without touching", 1, false},
    {SkinChallenge::OneBounceOnly, "OneBounceOnly", "Finish level with only 1 bounce on each stage", 1, false},
    {SkinChallenge::FiveBonusLevels, "FiveBonusLevels", "Complete 5 Bonus levels", 5},
    {SkinChallenge::ThirtyLevel, "ThirtyLevel", "Complete 30 levels", 30},
    {SkinChallenge::UpsideDown, "UpsideDown", "Pass any level with upside-down phone", 1, false},
    {SkinChallenge::SixFloors, "SixFloors", "Cross 6 floors in one shot", 6, false},
};

const Feat* Find(int challenge) {
  const auto* const found = std::ranges::find(feats, challenge, &Feat::challenge);
  return found == std::end(feats) ? nullptr : found;
}
// A number outside the table takes the place of the name, so each such number has its own counter.
std::string CounterKey(int challenge) {
  const Feat* const feat = Find(challenge);
  const std::string name = feat ? feat->name : std::to_string(challenge);
  return PlayerPrefsKeys::VORTEL_SKIN_ACHIEVEMENT_PREFIX + name;
}
std::string DoneKey(int challenge) {
  return PlayerPrefsKeys::VORTEL_SKIN_ACHIEVEMENT_DONE_PREFIX + std::to_string(challenge);
}
}  // namespace

void SkinAchievementManager::SetChallengeStatus(int challenge, bool done) {
  Preferences::Set(DoneKey(challenge), static_cast<int>(done));
}
bool SkinAchievementManager::IsChallengeDone(int challenge) { return UtilsPlayerPrefs::GetBool(DoneKey(challenge)); }

int SkinAchievementManager::GetValue(int challenge) { return Preferences::GetInt(CounterKey(challenge)); }
// Does not stop at the goal and does not set the done flag, which needs a call of CheckResults.
void SkinAchievementManager::IncreaseValue(int challenge) {
  Preferences::Set(CounterKey(challenge), GetValue(challenge) + 1);
}
void SkinAchievementManager::DecreaseValue(int challenge) {
  Preferences::Set(CounterKey(challenge), GetValue(challenge) - 1);
}
void SkinAchievementManager::ResetValue(int challenge) { Preferences::Set(CounterKey(challenge), 0); }

// Clears both the counter and the flag. With a full counter left behind, the next CheckResults
// would mark the achievement as done again.
void SkinAchievementManager::ResetData() {
  for (const Feat& feat : feats) {
    ResetValue(feat.challenge);
    SetChallengeStatus(feat.challenge, false);
  }
}

void SkinAchievementManager::CheckResults() {
  for (const Feat& feat : feats) {
    // A completed achievement stays done, even if its counter falls later.
    if (IsChallengeDone(feat.challenge)) continue;
    const int value = GetValue(feat.challenge);
    // Other achievements need at least their goal, so SixFloors is done at 6 or 7. This one needs
    // exactly 1: a 0 or a 2 sets the counter back to 0 and leaves the flag unset.
    if (feat.challenge != SkinChallenge::BonusLevelWithoutTouch) {
      if (value >= feat.required) SetChallengeStatus(feat.challenge, true);
      continue;
    }
    base::LogInfo("= Value of Bounces: {}", value);
    if (value != 1) {
      ResetValue(feat.challenge);
      continue;
    }
    SetChallengeStatus(feat.challenge, true);
    base::LogInfo("= BL Challenge is done: {}", IsChallengeDone(feat.challenge) ? "True" : "False");
  }
}

int SkinAchievementManager::GetRequiredValue(int challenge) {
  const Feat* const feat = Find(challenge);
  // The greatest int keeps an unknown achievement out of reach when a caller compares a counter
  // with it.
  return feat ? feat->required : std::numeric_limits<int>::max();
}
std::optional<std::string> SkinAchievementManager::GetDescription(int challenge) {
  const Feat* const feat = Find(challenge);
  return feat ? std::optional<std::string>(feat->description) : std::nullopt;
}
std::optional<std::string> SkinAchievementManager::GetCounterString(int challenge) {
  const Feat* const feat = Find(challenge);
  if (!feat || !feat->counts) return std::nullopt;
  return Format("{} / {}", GetValue(challenge), feat->required);
}
float SkinAchievementManager::GetProgressValue(int challenge) {
  const Feat* const feat = Find(challenge);
  if (!feat || !feat->counts) return 0;
  // Converts before dividing, since 3 / 10 in integers would be 0 instead of 0.3.
  return static_cast<float>(GetValue(challenge)) / static_cast<float>(feat->required);
}

}  // namespace game
