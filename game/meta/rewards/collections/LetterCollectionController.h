#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace game {

// The word that the player spells letter by letter, one in a level, for coins. What he has picked up counts when the
// level is won. During a season the words come from its hunt.
class LetterCollectionController : public SingletonMB<LetterCollectionController> {
 public:
  std::vector<std::string> words;  // one after the other, and again
  Event<> onLetterCollected;
  bool complete = false;  // with the letter of this level

  void PrepareForNewLevel();
  bool IsLetterSpawnLevel(int level) const;  // from 0
  const std::string& CurrentWord() const { return currentWord_; }
  const std::string& CurrentLetter() const { return currentLetter_; }  // the next one; empty without a word
  void LetterCollected(int level);
  static int CurrentLetters();  // with the one that does not count yet

  // ---- how the level ends ----
  static void CommitPendingLetter();
  static void DiscardPendingLetter();
  // The coins of a full word come with the win. False: no letter waits for one, so pay them now.
  static bool TryDeferCoins(int amount);
  static int PendingCoins();

 private:
  void OnStart() override { PrepareForNewLevel(); }
  void SetWord();

  std::string currentWord_, currentLetter_;
  std::string huntEventKey_;  // empty: one of `words`
  int huntWordIndex_ = -1;
};

}  // namespace game
