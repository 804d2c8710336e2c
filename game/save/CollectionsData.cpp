#include "game/save/CollectionsData.h"

#include <algorithm>

#include "game/kits/PlayerPrefsKeys.h"
#include "game/save/PrefsIO.h"

namespace game {

RECORD_FIELDS_WITH_BASE(CollectionsData, SaveDataBase, LastKeyLevel, TotalKeys, LastLetterLevel, TotalLetters, WordId)

static constexpr PrefsIO::Mirrored<CollectionsData> numbers[] = {
    {PlayerPrefsKeys::CHEST_KEY_LEVEL, &CollectionsData::LastKeyLevel},
    {PlayerPrefsKeys::CHEST_KEYS, &CollectionsData::TotalKeys, 0, CollectionsData::MostKeys},
    {PlayerPrefsKeys::LETTER_LEVEL, &CollectionsData::LastLetterLevel},
    {PlayerPrefsKeys::LETTERS, &CollectionsData::TotalLetters, 0},
    {PlayerPrefsKeys::LETTERS_WORD, &CollectionsData::WordId, 0},
};

bool CollectionsData::IsEmpty() const {
  return LastKeyLevel <= 0 && TotalKeys <= 0 && LastLetterLevel <= 0 && TotalLetters <= 0 && WordId < 1;
}

void CollectionsData::Merge(const CollectionsData& other) {
  if (IsOlderThan(other)) TotalKeys = other.TotalKeys;
  if (WordId < other.WordId || (WordId == other.WordId && IsOlderThan(other))) TotalLetters = other.TotalLetters;
  LastKeyLevel = std::max(LastKeyLevel, other.LastKeyLevel);
  LastLetterLevel = std::max(LastLetterLevel, other.LastLetterLevel);
  WordId = std::max(WordId, other.WordId);
}

bool CollectionsData::BringIntoRange() { return PrefsIO::BringIntoRange(numbers, *this); }

std::vector<std::string> CollectionsData::PlayerPrefsKeys() const {
  std::vector<std::string> keys;
  PrefsIO::AddKeys(numbers, keys);
  return keys;
}
void CollectionsData::ImportFromPlayerPrefs() { PrefsIO::Import(numbers, *this); }
void CollectionsData::RefreshFromPlayerPrefs() {
  if (PrefsIO::Pull(numbers, *this)) Changed();
}
void CollectionsData::WriteToPlayerPrefs() const { PrefsIO::Write(numbers, *this); }

}  // namespace game
