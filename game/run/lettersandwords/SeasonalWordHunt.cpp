#include "game/run/lettersandwords/SeasonalWordHunt.h"

#include <algorithm>
#include <sstream>
#include <utility>

#include "base/Letters.h"
#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "game/common/config/CollectionConfigs.h"
#include "game/common/config/FeatureManager.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/Table.h"
#include "game/parts/texts/LocalizationManager.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/ballskins/SkinDatabase.h"
#include "game/run/lettersandwords/LetterCollectionController.h"
#include "game/save/CurrencyManager.h"
#include "game/save/sections/CollectionsData.h"
#include "game/save/sections/SkinsData.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

RECORD_FIELDS(SeasonalWordHuntData::EventEntry, eventType, words, skinId, hudIcon, popupArt, title, instructions)
RECORD_FIELDS(SeasonalWordHuntData, wordCoins, grandPrizeCoins, events)

static const SeasonalWordHuntData* loaded = nullptr;

const SeasonalWordHuntData& SeasonalWordHuntData::Load() {
  if (!loaded) loaded = &ReadTable<SeasonalWordHuntData>(ResourcesPath);
  return *loaded;
}
void SeasonalWordHuntData::ResetCache() { loaded = nullptr; }

const SeasonalWordHuntData::EventEntry* SeasonalWordHuntData::Get(VortelEventType type) const {
  const auto found =
      std::find_if(events.begin(), events.end(), [type](const EventEntry& entry) { return entry.eventType == type; });
  return found != events.end() && type != VortelEventType::Unknown ? &*found : nullptr;
}

namespace {
using Hunt = SeasonalWordHunt;
// words and letters found in all seasons, see CollectionsData::HuntFinds. Kept after a season, since the clock may have
// been wrong, or another season may replace this one only for some days
constexpr const char* KeyFound = PlayerPrefsKeys::WORD_HUNT_FOUND;
// letters of the ordinary word during a hunt
constexpr const char* KeyPlainLetters = PlayerPrefsKeys::WORD_HUNT_PLAIN_LETTERS;
// letters of the hunt's word while the hunt rests
constexpr const char* KeyHuntLetters = "VTL_SeasonalWordHunt_Letters";
// letters that earlier releases have kept of unfinished words, in the same form as KeyFound
constexpr const char* KeyLettersOfSeasons = "VTL_SeasonalWordHunt_LettersOfSeasons";

void PutPlainWordAside() {
  Preferences::Set(KeyPlainLetters, Preferences::GetInt(Hunt::KeyLetters));
  Preferences::Set(Hunt::KeyLetters, 0);
}
void TakePlainWordUp() {
  Preferences::Set(Hunt::KeyLetters, Preferences::GetInt(KeyPlainLetters));
  Preferences::Delete(KeyPlainLetters);
}

int FoundIn(const char* key, const std::string& name) {
  return CollectionsData::HuntFinds(Preferences::GetText(key))[name];
}
void Remember(const std::string& name, int found) {
  Preferences::Set(KeyFound, CollectionsData::SumUp(Format("{},{}:{}", Preferences::GetText(KeyFound), name, found)));
}

std::string NameOf(const Hunt::CurrentWord& word) { return Format("{} {}", word.eventKey, word.index); }

// Notes the letters of the current word for the player's other devices, and takes over letters that were found there.
// `key` is the preference that has the letters now.
void ShareLetters(const Hunt::CurrentWord& word, const char* key) {
  // Another release may have a longer word. The player still has to find the last letter of this one.
  const int last = static_cast<int>(base::SplitLetters(word.word).size()) - 1;
  const int here = Preferences::GetInt(key), elsewhere = std::min(FoundIn(KeyFound, NameOf(word)), last);
  if (here > elsewhere) Remember(NameOf(word), here);
  if (here < elsewhere) Preferences::Set(key, elsewhere);
}

// Hides the hunt while it is disabled or the clock is wrong. During this time, the player spells the ordinary word.
void RestHunt(const Hunt::CurrentWord& word) {
  if (!Preferences::Has(KeyHuntLetters)) {
    Preferences::Set(KeyHuntLetters, Preferences::GetInt(Hunt::KeyLetters));
    TakePlainWordUp();
  }
  ShareLetters(word, KeyHuntLetters);
}
void WakeHunt() {
  if (!Preferences::Has(KeyHuntLetters)) return;
  PutPlainWordAside();
  Preferences::Set(Hunt::KeyLetters, Preferences::GetInt(KeyHuntLetters));
  Preferences::Delete(KeyHuntLetters);
}

int UnlessOwned(int skin) { return skin != 0 && !Hunt::IsSkinOwned(skin) ? skin : 0; }

void MarkPrizePending(const std::string& eventKey) {
  const SeasonalWordHuntData& data = Hunt::Data();
  const auto entry = std::ranges::find_if(
      data.events, [&](const auto& each) { return eventKey.starts_with(base::NameOf(each.eventType)); });
  // the prize of a chest that was never opened
  const Hunt::Prize earlier = Hunt::TryGetPendingPrize().value_or(Hunt::Prize());
  if (earlier.skin != 0) Hunt::UnlockSkin(earlier.skin);
  Preferences::Set(Hunt::KeyPrizeSkin, entry != data.events.end() ? UnlessOwned(entry->skinId) : 0);
  Preferences::Set(Hunt::KeyPrizeCoins, earlier.coins + data.grandPrizeCoins);
  Preferences::Set(Hunt::KeyPrizePending, 1);
}

// Gives the prize on this device, too, if the last word was found on another device, where the chest may never be
// opened. If the chest was opened, the player already owns the ball, and nothing is owed.
void OweMissedPrize(const std::string& eventKey, int found) {
  const auto* const entry = Hunt::ActiveEntry();
  const bool isWon = entry && entry->skinId != 0 && found >= static_cast<int>(Hunt::Words().size());
  if (isWon && !Hunt::IsSkinOwned(entry->skinId) && !Hunt::HasPendingPrize()) MarkPrizePending(eventKey);
}

// Takes over words that were found on another device.
void CatchUp(const std::string& eventKey) {
  const int all = static_cast<int>(Hunt::Words().size()), found = std::min(FoundIn(KeyFound, eventKey), all);
  if (found <= Preferences::GetInt(Hunt::KeyWordIndex)) return;
  Preferences::Set(Hunt::KeyWordIndex, found);
  found < all ? Preferences::Set(Hunt::KeyLetters, 0) : TakePlainWordUp();
  OweMissedPrize(eventKey, found);
}

// True if hunts are enabled, and there are letters in the tower.
bool IsOn(Date now) { return Hunt::Config().IsEnabledAt(now) && FeatureManager::Config().LetterCollection; }

// Returns the words in capitals, without surrounding white space.
std::vector<std::string> Sanitize(const std::vector<std::string>& words) {
  std::vector<std::string> clean;
  for (const std::string& each : words) {
    const std::string word = LocalizationManager::Capitals(std::string(base::Trim(each)));
    if (!word.empty() && word.find(Hunt::WordSeparator) == std::string::npos) clean.push_back(word);
  }
  return clean;
}
}  // namespace

// ---- dependencies ----

std::function<Date()> SeasonalWordHunt::Now;
std::function<const VTL_SeasonalSkinEvents&()> SeasonalWordHunt::Config;
std::function<const SeasonalWordHuntData&()> SeasonalWordHunt::Data;
std::function<bool(const VTL_SeasonalSkinEvents&)> SeasonalWordHunt::PlayerEligible;
std::function<bool(int skin)> SeasonalWordHunt::IsSkinOwned;
std::function<void(int skin)> SeasonalWordHunt::UnlockSkin;
std::function<void(int amount)> SeasonalWordHunt::AddCoins;
std::function<bool()> SeasonalWordHunt::IsVideoReady;
std::function<void(std::function<void(bool)>, const std::string&)> SeasonalWordHunt::ShowVideo;
std::function<void(const std::string&, const sdk::Properties&)> SeasonalWordHunt::Track;
[[maybe_unused]] static const bool hasDependencies = (SeasonalWordHunt::ResetDependencies(), true);

void SeasonalWordHunt::ResetDependencies() {
  Now = [] { return Date::Now(); };
  Config = []() -> const VTL_SeasonalSkinEvents& { return game::Config<VTL_SeasonalSkinEvents>(); };
  Data = []() -> const SeasonalWordHuntData& { return SeasonalWordHuntData::Load(); };
  PlayerEligible = DefaultPlayerEligible;
  IsSkinOwned = [](int skin) { return Preferences::GetInt(SkinUnlockedKey(skin)) == 1; };
  UnlockSkin = DefaultUnlockSkin;
  AddCoins = [](int amount) { CurrencyManager::AddCurrency(amount); };
  IsVideoReady = [] {
    const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
    return ads && ads->IsVideoReady();
  };
  ShowVideo = [](std::function<void(bool)> answered, const std::string& placement) {
    const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
    ads ? ads->ShowVideo(std::move(answered), placement) : answered(false);
  };
  Track = [](const std::string& event, const sdk::Properties& values) {
    sdk::MorvikTevla::TrackCustomEventWithContext(event, values);
  };
}

std::string SeasonalWordHunt::SkinUnlockedKey(int skin) { return SkinsData::UnlockedKey(skin); }

void SeasonalWordHunt::DefaultUnlockSkin(int id) {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  if (SkinData* const skin = skins ? skins->GetSkinDataByID(id) : nullptr) return skin->Unlock();
  Preferences::Set(SkinUnlockedKey(id), 1);  // a later release may have this ball
}

bool SeasonalWordHunt::HasReachedUnlockLevel(const VTL_SeasonalSkinEvents& calendar, int highestLevel) {
  return highestLevel + 1 >= calendar.unlockLevel;
}

bool SeasonalWordHunt::DefaultPlayerEligible(const VTL_SeasonalSkinEvents& calendar) {
  const int reached = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL);
  return (calendar.IsDebugForced(Now()) || HasReachedUnlockLevel(calendar, reached)) &&
         FeatureManager::Config().LetterCollection &&
         reached >= game::Config<KWZLetterCollectionConfig>().FirstTimeAppearLevel - 1;
}

// ---- season ----

bool SeasonalWordHunt::IsForPlayer() { return Config().isEnabled && PlayerEligible(Config()); }

VortelEventType SeasonalWordHunt::ActiveEvent() { return Config().GetActiveEvent(Now()); }
const SeasonalWordHuntData::EventEntry* SeasonalWordHunt::ActiveEntry() { return Data().Get(ActiveEvent()); }

double SeasonalWordHunt::RemainingTime() {
  const VortelEventType type = ActiveEvent();
  if (type == VortelEventType::Unknown) return 0;
  const Date now = Now();
  return std::max(0.0, Config().GetEndDate(type, now).SecondsSince(now));
}

std::string SeasonalWordHunt::FormatRemaining(double seconds) {
  const auto whole = static_cast<std::int64_t>(seconds);
  const std::int64_t days = whole / 86400, hours = whole / 3600 % 24, minutes = whole / 60 % 60;
  const auto say = [](const char* key, std::int64_t large, const std::string& small) {
    return LocalizationManager::GetString(key, Format("{}", large), small);
  };
  if (days >= 1) return say("TIME_DAYS", days, Format("{}", hours));
  if (hours >= 1) return say("TIME_HOURS", hours, Format("{:02}", minutes));
  return say("TIME_MINUTES", minutes, Format("{:02}", whole % 60));
}

// Begins the hunt of the current season, and ends that of an earlier season.
void SeasonalWordHunt::EnsureState() {
  // A running video and a letter of the current level still count if the season ends in the meantime.
  if (skipPending || LetterCollectionController::IsHuntedLetterPending()) return;
  const VTL_SeasonalSkinEvents& calendar = Config();
  const Date now = Now();
  const bool enabled = IsOn(now);
  const std::string stored = Preferences::GetText(KeyEventKey);
  const bool isOpen = !stored.empty() && Preferences::GetInt(KeyClosed) != 1;
  if (!enabled && !isOpen) return;
  const VortelEventType type = calendar.GetActiveEvent(now);
  const std::string active = type == VortelEventType::Unknown ? "" : calendar.GetEventKey(type, now);
  // The hunt continues when the clock is right again.
  const bool isToCome = !Date::IsKnown() || (active.empty() && calendar.IsStillToCome(stored, now));
  const bool isResting = isOpen && (isToCome || (stored == active && !enabled));
  if (const auto word = StoredWord(); word && isResting) return RestHunt(*word);
  if (isToCome) return;
  if (isOpen && stored != active) {
    Exit();
    return EnsureState();  // a subscriber may have begun the next hunt
  }
  if (active.empty() || !enabled) return;
  if (stored == active) {
    if (!isOpen) Preferences::Delete(KeyClosed);  // the clock was wrong when the hunt was closed
    WakeHunt();
    CatchUp(active);
    if (const auto current = StoredWord()) ShareLetters(*current, KeyLetters);
    return;
  }
  const SeasonalWordHuntData::EventEntry* const entry = Data().Get(type);
  const std::vector<std::string> words = Sanitize(entry ? entry->words : std::vector<std::string>());
  if (!words.empty() && PlayerEligible(calendar)) Enter(active, words);
}

void SeasonalWordHunt::Enter(const std::string& eventKey, const std::vector<std::string>& words) {
  std::string joined;
  for (const std::string& word : words) joined += (joined.empty() ? "" : std::string(1, WordSeparator)) + word;
  Preferences::Set(KeyEventKey, eventKey);
  Preferences::Set(KeyWords, joined);
  Preferences::Set(KeyWordIndex, FoundIn(KeyFound, eventKey));
  for (const char* key : {KeySeen, KeyGrandPrizeClaimed, KeyGrantedSkin, KeyGrantedCoins, KeyClosed, KeyHuntLetters}) {
    Preferences::Delete(key);
  }
  if (const auto word = StoredWord()) {
    PutPlainWordAside();
    Preferences::Set(KeyLetters, FoundIn(KeyLettersOfSeasons, NameOf(*word)));
    ShareLetters(*word, KeyLetters);
  }
  OweMissedPrize(eventKey, FoundIn(KeyFound, eventKey));
  Track("word_hunt_started", {{"words_total", static_cast<int>(words.size())},
                              {"seconds_remaining", static_cast<std::int64_t>(RemainingTime())}});
  Changed.Raise();
}

void SeasonalWordHunt::Exit() {
  const int total = static_cast<int>(Words().size()), completed = CompletedWords();
  Preferences::Set(KeyClosed, 1);
  if (completed < total) {
    if (const auto word = StoredWord()) RestHunt(*word);
    Track("word_hunt_finished", {{"outcome", "expired"}, {"words_completed", completed}, {"words_total", total}});
  }
  Changed.Raise();
}

bool SeasonalWordHunt::IsVisible() {
  EnsureState();
  const VTL_SeasonalSkinEvents& calendar = Config();
  const Date now = Now();
  const VortelEventType type = calendar.GetActiveEvent(now);
  return IsOn(now) && type != VortelEventType::Unknown && Preferences::GetInt(KeyClosed) != 1 &&
         Preferences::GetText(KeyEventKey) == calendar.GetEventKey(type, now);
}

// ---- words ----

std::vector<std::string> SeasonalWordHunt::Words() {
  std::vector<std::string> words;
  std::istringstream stored(Preferences::GetText(KeyWords));
  for (std::string word; std::getline(stored, word, WordSeparator);) words.push_back(word);
  return words;
}
int SeasonalWordHunt::CompletedWords() {
  return std::clamp(Preferences::GetInt(KeyWordIndex), 0, static_cast<int>(Words().size()));
}
int SeasonalWordHunt::CollectedLetters() { return Preferences::GetInt(KeyLetters); }
int SeasonalWordHunt::PlainLetters() { return Preferences::GetInt(CollectionsData::LettersKey()); }
void SeasonalWordHunt::SetPlainLetters(int letters) { Preferences::Set(CollectionsData::LettersKey(), letters); }
bool SeasonalWordHunt::IsCompleted() {
  return IsVisible() && Preferences::GetInt(KeyWordIndex) >= static_cast<int>(Words().size());
}

std::optional<SeasonalWordHunt::CurrentWord> SeasonalWordHunt::TryGetCurrentWord() {
  return IsVisible() ? StoredWord() : std::nullopt;
}

std::optional<SeasonalWordHunt::CurrentWord> SeasonalWordHunt::StoredWord() {
  const std::vector<std::string> words = Words();
  const int index = Preferences::GetInt(KeyWordIndex);
  if (index < 0 || index >= static_cast<int>(words.size())) return {};
  return CurrentWord{Preferences::GetText(KeyEventKey), index, words[static_cast<std::size_t>(index)]};
}

bool SeasonalWordHunt::Seen() { return Preferences::GetInt(KeySeen) == 1; }
void SeasonalWordHunt::MarkSeen() {
  if (Seen()) return;
  Preferences::Set(KeySeen, 1);
  Changed.Raise();
}

void SeasonalWordHunt::AddLetters(const std::string& eventKey, int index, int letters, int wordLength) {
  const std::optional<CurrentWord> word = StoredWord();
  if (!word || word->eventKey != eventKey) return;
  const int found = CollectedLetters() + letters;
  if (found >= wordLength) {
    Advance(word, eventKey, index, false);
  } else {
    Preferences::Set(KeyLetters, found);
    ShareLetters(*word, KeyLetters);
  }
}

bool SeasonalWordHunt::AdvanceWord(const std::string& eventKey, int index, bool payCoins) {
  return Advance(TryGetCurrentWord(), eventKey, index, payCoins);
}

bool SeasonalWordHunt::Advance(const std::optional<CurrentWord>& current, const std::string& eventKey, int index,
                               bool payCoins) {
  if (!current || eventKey.empty() || current->eventKey != eventKey || current->index != index) return false;
  const int letters = CollectedLetters(), done = index + 1, total = static_cast<int>(Words().size());
  Preferences::Set(KeyWordIndex, done);
  Remember(eventKey, done);
  done < total ? Preferences::Set(KeyLetters, 0) : TakePlainWordUp();
  if (payCoins) AddCoins(Data().wordCoins);
  sdk::Properties word = {{"word_number", done}, {"word", current->word}, {"method", payCoins ? "rv_skip" : "letters"}};
  if (payCoins) word["letters_collected_before_skip"] = letters;
  if (done >= total) MarkPrizePending(eventKey);
  Track("word_hunt_word_completed", word);
  if (done >= total) {
    Track("word_hunt_finished", {{"outcome", "completed"}, {"words_completed", done}, {"words_total", total}});
  }
  Changed.Raise();
  return true;
}

bool SeasonalWordHunt::CanSkip() { return !skipPending && IsVideoReady() && IsInProgress(); }

bool SeasonalWordHunt::TrySkip(std::function<void(bool advanced)> result) {
  if (!CanSkip()) return false;
  skipPending = true;
  skipping.Next();
  const auto answered = [word = *StoredWord(), result = std::move(result)](bool watched) {
    if (!std::exchange(*skipPending, false)) return;  // another player has taken over
    const bool advanced = watched && Advance(StoredWord(), word.eventKey, word.index, true);  // the season may be over
    Changed.Raise();
    if (result) result(advanced);
  };
  ShowVideo(skipping.Only(answered), SkipPlacement);
  return true;
}

// ---- grand prize ----

SeasonalWordHunt::Prize SeasonalWordHunt::PreviewGrandPrize() {
  const SeasonalWordHuntData::EventEntry* const entry = ActiveEntry();
  return {entry ? UnlessOwned(entry->skinId) : 0, Data().grandPrizeCoins};
}
bool SeasonalWordHunt::HasPendingPrize() { return TryGetPendingPrize().has_value(); }
SeasonalWordHunt::Prize SeasonalWordHunt::Granted() {
  return {Preferences::GetInt(KeyGrantedSkin), Preferences::GetInt(KeyGrantedCoins)};
}

std::optional<SeasonalWordHunt::Prize> SeasonalWordHunt::TryGetPendingPrize() {
  if (Preferences::GetInt(KeyPrizePending) != 1) return {};
  const Prize prize{Preferences::GetInt(KeyPrizeSkin), Preferences::GetInt(KeyPrizeCoins)};
  if (prize.skin == 0 || !IsSkinOwned(prize.skin)) return prize;
  // The player did not own the ball when the chest appeared, so the same chest was opened on another device. What
  // remains is the prize of an earlier hunt.
  const int earlierCoins = prize.coins - Data().grandPrizeCoins;
  return earlierCoins > 0 ? std::optional(Prize{.coins = earlierCoins}) : std::nullopt;
}

std::optional<SeasonalWordHunt::Prize> SeasonalWordHunt::ClaimPendingPrize() {
  const std::optional<Prize> pending = TryGetPendingPrize();
  if (!pending) return {};
  const Prize prize = *pending;
  Preferences::Delete(KeyPrizePending);
  Preferences::Set(KeyGrandPrizeClaimed, 1);
  Preferences::Set(KeyGrantedSkin, prize.skin);
  Preferences::Set(KeyGrantedCoins, prize.coins);
  if (prize.skin != 0) UnlockSkin(prize.skin);
  if (prize.coins > 0) AddCoins(prize.coins);
  Changed.Raise();
  return prize;
}

}  // namespace game
