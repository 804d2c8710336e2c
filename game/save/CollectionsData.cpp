#include "game/save/CollectionsData.h"

#include <algorithm>

#include "game/save/PrefsIO.h"

namespace game {

RECORD_FIELDS_WITH_BASE(CollectionsData, SaveDataBase, LastKeyLevel, TotalKeys, LastLetterLevel, TotalLetters, WordId)

static constexpr PrefsIO::Mirrored<CollectionsData> numbers[] = {
    {"Morvik_Last_Collected_Key_Level", &CollectionsData::LastKeyLevel},
    {"Morvik_Total_Collected_Key", &CollectionsData::TotalKeys},
    {"Morvik_Last_Collected_Letter_Level", &CollectionsData::LastLetterLevel},
    {"Morvik_Total_Collected_Letters", &CollectionsData::TotalLetters},
    {"Morvik_Word_ID", &CollectionsData::WordId},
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
