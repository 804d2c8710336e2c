#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/common/Game.h"
#include "game/common/helpers/SingletonMB.h"

namespace game {

// The word that the player spells for coins. The player gets at most one letter in a level. It counts when the level is
// won. During a season, the words are those of SeasonalWordHunt.
class LetterCollectionController : public KnownFromStart<LetterCollectionController> {
 public:
  std::vector<std::string> words;        // used in turn
  std::vector<std::string> formerWords;  // the same in releases that did not store the word under way
  bool debug = false;                    // for testers: always uses the word with the index `debugLevel`
  int debugLevel = 0;
  Event<> onLetterCollected;
  bool complete = false;  // true if the word is full, including the letter of this level

  void PrepareForNewLevel();
  void SetWord();                            // updates CurrentWord and CurrentLetter
  void SetLetter(GameObject& pickUp) const;  // shows the next letter on the pick-up
  bool IsLetterSpawnLevel(int level) const;  // `level`: index
  const std::string& CurrentWord() const { return currentWord_; }
  const std::string& CurrentLetter() const { return currentLetter_; }  // the next letter; empty without a word
  void LetterCollected(int level);
  static int LetterCount();  // letters of the word from won levels
  static void SetLetterCount(int letters);
  static bool IsOneLetterMissing();  // without the letter of this level; also works while no level is loaded
  int CurrentLetters() const;        // including the letter of this level
  static int LastCollectedLetter();  // level index
  static void SetLastCollectedLetter(int level);
  int LettersNeededToOpen() const { return lettersNeededToOpen_; }
  bool HasEnoughLetters() const { return CurrentLetters() >= lettersNeededToOpen_; }
  bool CanOpenChestRoom() const { return HasEnoughLetters(); }
  static int LevelsToWait() { return LetterCount() == 1 ? 1 : 2; }
  static int GetFirstStickersPackAppearance();  // index of the first level with a letter
  // Returns how many levels after a won letter have no letter. If it is 0 or -1, the next level already has one.
  static int GetStickersPackAppearamceRatio();

  // ---- end of the level ----
  static void CommitPendingLetter();
  static void DiscardPendingLetter();
  // Call to pay the coins of a full word. During the level, keeps them: CommitPendingLetter pays them after a win, and
  // DiscardPendingLetter drops them after a loss. After a lost level, does nothing. Returns false if the level was won
  // already: the caller must pay now.
  static bool TryDeferCoins(int amount);
  static int PendingCoins();
  static bool IsHuntedLetterPending();  // true if this level has brought a letter of the seasonal hunt

 private:
  void OnStart() override {
    KnownFromStart::OnStart();
    PrepareForNewLevel();
  }
  std::string WordUnderWay() const;
  const char* KeyOfLetters() const;  // preference key for the letters of the current word

  std::string currentWord_, currentLetter_;
  int lettersNeededToOpen_ = 0;
  std::string huntEventKey_;  // empty: the word is from `words`
  int huntWordIndex_ = -1;
};

}  // namespace game
