#include "game/run/lettersandwords/LetterCollectionController.h"

#include <algorithm>
#include <utility>

#include "base/Letters.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/GameObject.h"
#include "game/common/config/CollectionConfigs.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/helpers/Constants.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/levels/nextlevel/LevelChoice.h"
#include "game/parts/analytics/VortelAnalyticsManager.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/lettersandwords/LetterCollectionBannerUI.h"
#include "game/run/lettersandwords/LetterCollectionManager.h"
#include "game/run/lettersandwords/LetterPickUp.h"
#include "game/run/lettersandwords/SeasonalWordHunt.h"
#include "game/save/CurrencyManager.h"
#include "game/save/sections/CollectionsData.h"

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
OfPlayer<PendingLetter> pending;  // the letters of the current level; outlives the scene

}  // namespace

int LetterCollectionController::LetterCount() { return Preferences::GetInt(TOTAL_COLLECTED_LETTERS); }
void LetterCollectionController::SetLetterCount(int letters) { Preferences::Set(TOTAL_COLLECTED_LETTERS, letters); }
int LetterCollectionController::LastCollectedLetter() { return Preferences::GetInt(LAST_COLLECTED_LETTER_LEVEL); }
void LetterCollectionController::SetLastCollectedLetter(int level) {
  Preferences::Set(LAST_COLLECTED_LETTER_LEVEL, level);
}
int LetterCollectionController::GetFirstStickersPackAppearance() {
  return Config<KWZLetterCollectionConfig>().FirstTimeAppearLevel - 1;
}
int LetterCollectionController::GetStickersPackAppearamceRatio() {
  return Config<KWZLetterCollectionConfig>().AppearLevelInterval - 1;
}

int LetterCollectionController::PendingCoins() { return pending->coins; }
bool LetterCollectionController::IsHuntedLetterPending() { return !pending->huntKey.empty(); }
// Returns the preference with the letters of the current word. Testers can spell one of `words` even during a hunt; in
// this case, the letters of the word and those of the hunt are in different preferences.
const char* LetterCollectionController::KeyOfLetters() const {
  return huntEventKey_.empty() ? CollectionsData::LettersKey() : TOTAL_COLLECTED_LETTERS;
}
int LetterCollectionController::CurrentLetters() const {
  return Preferences::GetInt(KeyOfLetters()) + pending->letters;
}

void LetterCollectionController::PrepareForNewLevel() {
  complete = false;
  if (FeatureManager::Config().LetterCollection) SetWord();
}

bool LetterCollectionController::IsLetterSpawnLevel(int level) const {
  return FeatureManager::Config().LetterCollection && LevelChoice::Type() == LevelType::NORMAL &&
         level >= GetFirstStickersPackAppearance() && LastCollectedLetter() + GetStickersPackAppearamceRatio() < level;
}

void LetterCollectionController::SetLetter(GameObject& pickUp) const {
  if (const Ref<LetterPickUp> letter = pickUp.FindBelow<LetterPickUp>()) letter->SetLetter(currentLetter_);
}

static std::string WordAt(const std::vector<std::string>& words, int number) {
  return words[static_cast<std::size_t>(std::max(number, 0)) % words.size()];
}

// An update may change the list of words. A word of which the player has letters stays the same.
std::string LetterCollectionController::WordUnderWay() const {
  constexpr const char* key = PlayerPrefsKeys::LETTERS_SPELLED;
  const int number = Preferences::GetInt(WORD_ID);
  const std::string mark = std::to_string(number) + ":", stored = Preferences::GetText(key);
  const bool hasLetters = SeasonalWordHunt::PlainLetters() > 0;
  if (hasLetters && stored.starts_with(mark)) return stored.substr(mark.size());
  const bool isOfEarlierRelease = hasLetters && stored.empty() && !formerWords.empty();
  const std::string word = WordAt(isOfEarlierRelease ? formerWords : words, number);
  Preferences::Set(key, mark + word);
  return word;
}

bool LetterCollectionController::IsOneLetterMissing() {
  const auto hunted = SeasonalWordHunt::TryGetCurrentWord();
  const std::string stored = Preferences::GetText(PlayerPrefsKeys::LETTERS_SPELLED);  // see WordUnderWay
  const std::string word = hunted ? hunted->word : stored.substr(stored.find(':') + 1);
  return LetterCount() + 1 == static_cast<int>(base::SplitLetters(LocalizationManager::Capitals(word)).size());
}

void LetterCollectionController::SetWord() {
  std::erase(words, "");  // an empty word could never be completed
  lettersNeededToOpen_ = 0;
  currentWord_.clear();
  currentLetter_.clear();
  huntEventKey_.clear();
  huntWordIndex_ = -1;
  if (debug && !words.empty()) {
    currentWord_ = WordAt(words, debugLevel);
  } else if (const auto hunted = SeasonalWordHunt::TryGetCurrentWord()) {
    huntEventKey_ = hunted->eventKey;
    huntWordIndex_ = hunted->index;
    currentWord_ = hunted->word;
  } else if (!words.empty()) {
    currentWord_ = WordUnderWay();
  }
  if (currentWord_.empty()) return;
  currentWord_ = LocalizationManager::Capitals(currentWord_);
  const std::vector<std::string> letters = base::SplitLetters(currentWord_);
  lettersNeededToOpen_ = static_cast<int>(letters.size());
  const char* const key = KeyOfLetters();
  // An update may have replaced the word by a shorter one. The player still has to find its last letter.
  const int found = std::clamp(Preferences::GetInt(key), 0, lettersNeededToOpen_ - 1);
  if (found != Preferences::GetInt(key)) Preferences::Set(key, found);
  currentLetter_ = letters[static_cast<std::size_t>(found)];
}

void LetterCollectionController::LetterCollected(int level) {
  if (currentWord_.empty()) return;
  *pending = {.state = RewardState::Pending,
              .letters = pending->letters + 1,
              .level = level,
              .wordLength = lettersNeededToOpen_,
              .coins = pending->coins,
              .huntKey = huntEventKey_,
              .huntIndex = huntWordIndex_};
  const int progress = CurrentLetters();
  if (const Ref<LetterCollectionBannerUI> banner = LetterCollectionBannerUI::Instance()) {
    banner->ShowNotificationBanner(currentWord_, progress);
  }
  complete = HasEnoughLetters();
  VortelAnalyticsManager::Track(Constants::Tracking::LetterCollection::c_LETTERCOLLECT_ID);
  onLetterCollected.Raise();
}

// Counts the letter for the ordinary word, for which it was found: a season may have begun during the level.
static void CountPlainLetter(const PendingLetter& won) {
  const int letters = SeasonalWordHunt::PlainLetters() + won.letters;
  const bool isFull = letters >= won.wordLength;
  SeasonalWordHunt::SetPlainLetters(isFull ? 0 : letters);
  if (isFull) Preferences::Set(WORD_ID, Preferences::GetInt(WORD_ID) + 1);
}

void LetterCollectionController::CommitPendingLetter() {
  if (pending->letters == 0) return;
  const PendingLetter won = std::exchange(*pending, {});
  SetLastCollectedLetter(won.level);
  won.huntKey.empty() ? CountPlainLetter(won)
                      : SeasonalWordHunt::AddLetters(won.huntKey, won.huntIndex, won.letters, won.wordLength);
  if (won.coins > 0) CurrencyManager::AddCurrency(won.coins);
}

void LetterCollectionController::DiscardPendingLetter() {
  if (pending->letters == 0) return;
  *pending = {.state = RewardState::Dropped};
  LetterCollectionManager::ResetSession();
}

bool LetterCollectionController::TryDeferCoins(int amount) {
  if (pending->state == RewardState::Pending) pending->coins += amount;
  return pending->state != RewardState::Settled;
}

}  // namespace game
