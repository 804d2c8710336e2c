#include "game/meta/rewards/collections/LetterCollectionController.h"

#include <utility>

#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "game/config/FeatureManager.h"
#include "game/config/MetaConfigs.h"
#include "game/flow/VortelAnalyticsManager.h"
#include "game/kits/Constants.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/levels/LevelChoice.h"
#include "game/meta/rewards/collections/LetterCollectionBannerUI.h"
#include "game/meta/rewards/collections/LetterCollectionManager.h"
#include "game/meta/rewards/collections/SeasonalWordHunt.h"
#include "game/save/CurrencyManager.h"

namespace game {

namespace {
constexpr const char* TOTAL_COLLECTED_LETTERS = PlayerPrefsKeys::LETTERS;
constexpr const char* LAST_COLLECTED_LETTER_LEVEL = PlayerPrefsKeys::LETTER_LEVEL;
constexpr const char* WORD_ID = PlayerPrefsKeys::LETTERS_WORD;

enum class RewardState { Settled, Pending, Dropped };
struct PendingLetter {
  RewardState state = RewardState::Settled;
  int letters = 0, level = 0, wordLength = 0, coins = 0;
  std::string huntKey = {};
  int huntIndex = -1;
};
PendingLetter pending;  // of the level that is played; outlives its scene

int Saved() { return Preferences::GetInt(TOTAL_COLLECTED_LETTERS); }
}  // namespace

int LetterCollectionController::PendingCoins() { return pending.coins; }
int LetterCollectionController::CurrentLetters() { return Saved() + pending.letters; }

void LetterCollectionController::PrepareForNewLevel() {
  complete = false;
  if (FeatureManager::Config().LetterCollection) SetWord();
}

bool LetterCollectionController::IsLetterSpawnLevel(int level) const {
  const KWZLetterCollectionConfig& config = Config<KWZLetterCollectionConfig>();
  return FeatureManager::Config().LetterCollection && LevelChoice::Type() == LevelType::NORMAL &&
         level >= config.FirstTimeAppearLevel - 1 &&
         Preferences::GetInt(LAST_COLLECTED_LETTER_LEVEL) + config.AppearLevelInterval - 1 < level;
}

void LetterCollectionController::SetWord() {
  currentWord_.clear();
  currentLetter_.clear();
  huntEventKey_.clear();
  huntWordIndex_ = -1;
  if (const auto hunted = SeasonalWordHunt::TryGetCurrentWord()) {
    huntEventKey_ = hunted->eventKey;
    huntWordIndex_ = hunted->index;
    currentWord_ = hunted->word;
  } else if (!words.empty()) {
    currentWord_ = words[static_cast<std::size_t>(Preferences::GetInt(WORD_ID)) % words.size()];
  }
  if (currentWord_.empty()) return;
  const int length = static_cast<int>(currentWord_.size());
  if (Saved() < 0 || Saved() >= length) Preferences::Set(TOTAL_COLLECTED_LETTERS, 0);
  currentLetter_ = currentWord_.substr(static_cast<std::size_t>(Saved()), 1);
}

void LetterCollectionController::LetterCollected(int level) {
  if (currentWord_.empty()) return;
  const int length = static_cast<int>(currentWord_.size());
  pending = {.state = RewardState::Pending,
             .letters = pending.letters + 1,
             .level = level,
             .wordLength = length,
             .coins = pending.coins,
             .huntKey = huntEventKey_,
             .huntIndex = huntWordIndex_};
  const int progress = CurrentLetters();
  if (const Ref<LetterCollectionBannerUI> banner = LetterCollectionBannerUI::Instance()) {
    banner->ShowNotificationBanner(currentWord_, progress);
  }
  complete = progress >= length;
  if (const Ref<VortelAnalyticsManager> analytics = VortelAnalyticsManager::Instance()) {
    analytics->SendCustomEvent(Constants::Tracking::LetterCollection::c_LETTERCOLLECT_ID);
  }
  onLetterCollected.Raise();
}

void LetterCollectionController::CommitPendingLetter() {
  if (pending.letters == 0) return;
  const PendingLetter won = std::exchange(pending, {});
  const auto hunted = SeasonalWordHunt::TryGetCurrentWord();
  const bool isStillAsked = (hunted ? hunted->eventKey : "") == won.huntKey;  // a season may have begun or ended
  const int letters = Saved() + won.letters;
  Preferences::Set(LAST_COLLECTED_LETTER_LEVEL, won.level);
  if (isStillAsked && letters < won.wordLength) {
    Preferences::Set(TOTAL_COLLECTED_LETTERS, letters);
  } else if (isStillAsked && hunted) {
    SeasonalWordHunt::AdvanceWord(won.huntKey, won.huntIndex, false);
  } else if (isStillAsked) {
    Preferences::Set(WORD_ID, Preferences::GetInt(WORD_ID) + 1);
    Preferences::Set(TOTAL_COLLECTED_LETTERS, 0);
  }
  if (won.coins > 0) CurrencyManager::AddCurrency(won.coins);
}

void LetterCollectionController::DiscardPendingLetter() {
  if (pending.letters == 0) return;
  pending = {.state = RewardState::Dropped};
  LetterCollectionManager::ResetSession();
}

bool LetterCollectionController::TryDeferCoins(int amount) {
  if (pending.state == RewardState::Pending) pending.coins += amount;
  return pending.state != RewardState::Settled;
}

}  // namespace game
