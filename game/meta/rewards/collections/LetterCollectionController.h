#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// The word that the player spells letter by letter, one in a level, for coins. What he has picked up counts when the
// level is won. During a season the words come from its hunt.
class LetterCollectionController : public KnownFromStart<LetterCollectionController> {
 public:
  std::vector<std::string> words;  // one after the other, and again
  bool debug = false;              // for testers: always the word of this number
  int debugLevel = 0;
  Event<> onLetterCollected;
  bool complete = false;  // with the letter of this level

  void PrepareForNewLevel();
  void SetWord();                            // the next one to spell
  void SetLetter(GameObject& pickUp) const;  // which one it shows
  bool IsLetterSpawnLevel(int level) const;  // from 0
  const std::string& CurrentWord() const { return currentWord_; }
  const std::string& CurrentLetter() const { return currentLetter_; }  // the next one; empty without a word
  void LetterCollected(int level);
  static int LetterCount();  // of the word, that count
  static void SetLetterCount(int letters);
  int CurrentLetters() const;        // with the one that does not count yet
  static int LastCollectedLetter();  // in which level, from 0
  static void SetLastCollectedLetter(int level);
  int LettersNeededToOpen() const { return lettersNeededToOpen_; }
  bool HasEnoughLetters() const { return CurrentLetters() >= lettersNeededToOpen_; }
  bool CanOpenChestRoom() const { return HasEnoughLetters(); }
  static int LevelsToWait() { return LetterCount() == 1 ? 1 : 2; }
  static int GetFirstStickersPackAppearance();  // the first level with a letter, from 0
  static int GetStickersPackAppearamceRatio();  // levels without one between two others

  // ---- how the level ends ----
  static void CommitPendingLetter();
  static void DiscardPendingLetter();
  // The coins of a full word come with the win. False: no letter waits for one, so pay them now.
  static bool TryDeferCoins(int amount);
  static int PendingCoins();

 private:
  void OnStart() override {
    KnownFromStart::OnStart();
    PrepareForNewLevel();
  }
  const char* KeyOfLetters() const;  // the preference with those of the current word

  std::string currentWord_, currentLetter_;
  int lettersNeededToOpen_ = 0;
  std::string huntEventKey_;  // empty: one of `words`
  int huntWordIndex_ = -1;
};

}  // namespace game
