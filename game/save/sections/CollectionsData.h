#pragma once
#include <map>
#include <string>
#include <vector>

#include "game/save/sections/SaveDataBase.h"

namespace game {

// Chest keys and letters found in the tower, and a copy of the player's island and countries.
class CollectionsData final : public SaveSection<CollectionsData> {
 public:
  static constexpr int MostKeys = 99;

  int LastKeyLevel = 0;
  int TotalKeys = 0;
  int LastLetterLevel = 0;
  int TotalLetters = 0;  // found for the word WordId, not for a season's word
  int WordId = 0;
  std::string Word;           // WordId and its word: "5:JUMP". Empty in saves of earlier releases
  std::string HuntWords;      // found in seasons: "Christmas_2026:2,Christmas_2026 2:4", see HuntFinds
  std::string Island, World;  // copies, see Estate

  // Returns the numbers in a list like HuntWords by their names. "Christmas_2026" has the number of words that the
  // player has completed in this season, and "Christmas_2026 2" the number of letters found for the word after the
  // first two. If a name is listed twice, the larger number counts.
  static std::map<std::string, int> HuntFinds(const std::string& list);
  // Returns such a list with each name once, and without the letters of completed words.
  static std::string SumUp(const std::string& list);
  // Returns the key of the preference that has TotalLetters now. While the player spells the word of a season, this is
  // not PlayerPrefsKeys::LETTERS, which then counts the letters of that word.
  static const char* LettersKey();

  std::string Name() const override { return "collections"; }
  bool IsEmpty() const override;
  void Merge(const CollectionsData& other);
  bool BringIntoRange() override;

  std::vector<std::string> PlayerPrefsKeys() const override;
  void ImportFromPlayerPrefs() override;
  void RefreshFromPlayerPrefs() override;
  void WriteToPlayerPrefs() const override;

  static const base::Record& Fields();

 private:
  void ClearCopies() override;
};

}  // namespace game
