#include "game/save/sections/CollectionsData.h"

#include <algorithm>
#include <cstdlib>
#include <sstream>

#include "engine/platform/Preferences.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/save/islandandcountries/Estate.h"
#include "game/save/sections/PrefsIO.h"

namespace game {
using engine::Preferences;

RECORD_FIELDS_WITH_BASE(CollectionsData, SaveDataBase, LastKeyLevel, TotalKeys, LastLetterLevel, TotalLetters, WordId,
                        Word, HuntWords, Island, World)

static constexpr PrefsIO::Mirrored<CollectionsData> numbers[] = {
    {PlayerPrefsKeys::CHEST_KEY_LEVEL, &CollectionsData::LastKeyLevel},
    {PlayerPrefsKeys::CHEST_KEYS, &CollectionsData::TotalKeys, 0, CollectionsData::MostKeys},
    {PlayerPrefsKeys::LETTER_LEVEL, &CollectionsData::LastLetterLevel},
    {PlayerPrefsKeys::LETTERS_WORD, &CollectionsData::WordId, 0},
};

static constexpr const char *letters = PlayerPrefsKeys::LETTERS, *word = PlayerPrefsKeys::LETTERS_SPELLED,
                            *waiting = PlayerPrefsKeys::WORD_HUNT_PLAIN_LETTERS,
                            *huntWords = PlayerPrefsKeys::WORD_HUNT_FOUND;

std::map<std::string, int> CollectionsData::HuntFinds(const std::string& list) {
  std::map<std::string, int> finds;
  std::istringstream all(list);
  for (std::string one; std::getline(all, one, ',');) {
    const std::size_t colon = one.find(':');
    if (colon == std::string::npos) continue;
    int& most = finds[one.substr(0, colon)];
    most = std::max(most, std::atoi(one.c_str() + colon + 1));
  }
  return finds;
}

// `name`: see HuntFinds.
static bool IsOfCompletedWord(const std::string& name, const std::map<std::string, int>& finds) {
  const std::size_t space = name.rfind(' ');
  const auto season = space == std::string::npos ? finds.end() : finds.find(name.substr(0, space));
  return season != finds.end() && std::atoi(name.c_str() + space) < season->second;
}

std::string CollectionsData::SumUp(const std::string& list) {
  const std::map<std::string, int> finds = HuntFinds(list);
  std::string sum;
  for (const auto& [name, number] : finds) {
    if (!IsOfCompletedWord(name, finds)) sum += (sum.empty() ? "" : ",") + name + ":" + std::to_string(number);
  }
  return sum;
}

const char* CollectionsData::LettersKey() { return Preferences::Has(waiting) ? waiting : letters; }

bool CollectionsData::IsEmpty() const {
  return LastKeyLevel <= 0 && TotalKeys <= 0 && LastLetterLevel <= 0 && TotalLetters <= 0 && WordId < 1 &&
         Word.empty() && HuntWords.empty() && Island.empty() && World.empty();
}

void CollectionsData::Merge(const CollectionsData& other) {
  if (IsOlderThan(other, LastKeyLevel, other.LastKeyLevel)) TotalKeys = other.TotalKeys;
  if (WordId < other.WordId) {
    TotalLetters = other.TotalLetters;
    Word = other.Word;
  } else if (WordId == other.WordId) {  // letters of one word are never taken away
    TotalLetters = std::max(TotalLetters, other.TotalLetters);
    Word = std::max(Word, other.Word);
  }
  LastKeyLevel = std::max(LastKeyLevel, other.LastKeyLevel);
  LastLetterLevel = std::max(LastLetterLevel, other.LastLetterLevel);
  WordId = std::max(WordId, other.WordId);
  HuntWords = SumUp(HuntWords + "," + other.HuntWords);
  Island = Estate::Further(Island, other.Island);
  World = Estate::Further(World, other.World);
}

void CollectionsData::ClearCopies() {
  // A copy that replaces the state of a backup is news: the game restarts with it before the player plays on.
  if (!Estate::IsLaterThanBackup(Estate::IslandCopy, Island)) Island.clear();
  if (!Estate::IsLaterThanBackup(Estate::WorldCopy, World)) World.clear();
}

bool CollectionsData::BringIntoRange() {
  bool changed = PrefsIO::Take(std::max(TotalLetters, 0), TotalLetters);
  changed |= PrefsIO::Take(SumUp(HuntWords), HuntWords);
  return PrefsIO::BringIntoRange(numbers, *this) || changed;
}

// While the preference `waiting` exists, `letters` holds the letters of a season's hunt.
std::vector<std::string> CollectionsData::PlayerPrefsKeys() const {
  std::vector<std::string> keys{huntWords, word, Estate::IslandCopy, Estate::WorldCopy};
  PrefsIO::AddKeys(numbers, keys);
  if (!Preferences::Has(waiting)) keys.push_back(letters);
  return keys;
}
void CollectionsData::ImportFromPlayerPrefs() {
  PrefsIO::Import(numbers, *this);
  TotalLetters = Preferences::GetInt(LettersKey());
  Word = Preferences::GetText(word);
  HuntWords = SumUp(Preferences::GetText(huntWords));
  Island = Preferences::GetText(Estate::IslandCopy);
  World = Preferences::GetText(Estate::WorldCopy);
}
void CollectionsData::RefreshFromPlayerPrefs() {
  bool changed = PrefsIO::Pull(LettersKey(), TotalLetters);
  changed |= PrefsIO::Pull(word, Word);
  if (Preferences::Has(huntWords)) changed |= PrefsIO::Take(SumUp(Preferences::GetText(huntWords)), HuntWords);
  if (PrefsIO::Pull(numbers, *this) || changed) Changed();
  const bool isIslandNew = PrefsIO::Pull(Estate::IslandCopy, Island);
  if (PrefsIO::Pull(Estate::WorldCopy, World) || isIslandNew) CopiesChanged();
}
void CollectionsData::WriteToPlayerPrefs() const {
  PrefsIO::Write(numbers, *this);
  PrefsIO::SetInt(LettersKey(), TotalLetters);
  PrefsIO::SetString(word, Word);
  PrefsIO::SetString(huntWords, HuntWords);
  PrefsIO::SetString(Estate::IslandCopy, Island);
  PrefsIO::SetString(Estate::WorldCopy, World);
}

}  // namespace game
