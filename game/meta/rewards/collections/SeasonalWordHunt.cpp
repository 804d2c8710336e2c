#include "game/meta/rewards/collections/SeasonalWordHunt.h"

#include <algorithm>
#include <cctype>
#include <sstream>
#include <utility>

#include "base/Letters.h"
#include "base/Text.h"
#include "engine/platform/Preferences.h"
#include "game/config/FeatureManager.h"
#include "game/config/MetaConfigs.h"
#include "game/flow/VortelAdsManager.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/kits/Table.h"
#include "game/meta/rewards/skins/SkinDatabase.h"
#include "game/save/CurrencyManager.h"
#include "game/save/SkinsData.h"
#include "game/texts/LocalizationManager.h"
#include "sdk/facade/MorvikTevla.h"

namespace game {

RECORD_FIELDS(SeasonalWordHuntData::EventEntry, eventType, words, skinId)
RECORD_FIELDS(SeasonalWordHuntData, wordCoins, grandPrizeCoins, events)

const SeasonalWordHuntData& SeasonalWordHuntData::Load() {
  static const SeasonalWordHuntData& data = ReadTable<SeasonalWordHuntData>("tables/words.json");
  return data;
}

const SeasonalWordHuntData::EventEntry* SeasonalWordHuntData::Get(VortelEventType type) const {
  const auto found =
      std::find_if(events.begin(), events.end(), [type](const EventEntry& entry) { return entry.eventType == type; });
  return found != events.end() && type != VortelEventType::Unknown ? &*found : nullptr;
}

namespace {
constexpr const char* KeyEventKey = "VTL_SeasonalWordHunt_EventKey";
constexpr const char* KeyClosed = "VTL_SeasonalWordHunt_Closed";
constexpr const char* KeyWords = "VTL_SeasonalWordHunt_Words";
constexpr const char* KeyWordIndex = "VTL_SeasonalWordHunt_WordIndex";
constexpr const char* KeySeen = "VTL_SeasonalWordHunt_Seen";
constexpr const char* KeyGrandPrizeClaimed = "VTL_SeasonalWordHunt_GrandPrizeClaimed";
constexpr const char* KeyPrizePending = "VTL_SeasonalWordHunt_GrandPrizePending";
constexpr const char* KeyPrizeSkin = "VTL_SeasonalWordHunt_GrandPrizeSkin";
constexpr const char* KeyPrizeCoins = "VTL_SeasonalWordHunt_GrandPrizeCoins";
constexpr const char* KeyGrantedSkin = "VTL_SeasonalWordHunt_GrantedSkin";
constexpr const char* KeyGrantedCoins = "VTL_SeasonalWordHunt_GrantedCoins";
constexpr const char* KeyLetters = PlayerPrefsKeys::LETTERS;                  // of the current word
constexpr const char* KeyFound = "VTL_SeasonalWordHunt_Found";                // "Halloween_2026:3,Thanksgiving_2026:6"
constexpr const char* KeyPlainLetters = "VTL_SeasonalWordHunt_PlainLetters";  // of the word that waits meanwhile
constexpr char WordSeparator = ',';

void PutPlainWordAside() {
  Preferences::Set(KeyPlainLetters, Preferences::GetInt(KeyLetters));
  Preferences::Set(KeyLetters, 0);
}
void TakePlainWordUp() {
  Preferences::Set(KeyLetters, Preferences::GetInt(KeyPlainLetters));
  Preferences::Delete(KeyPlainLetters);
}

// The words that were found in a season, also after another one: the clock may have been wrong meanwhile.
int FoundIn(const std::string& eventKey) {
  const std::string all = "," + Preferences::GetText(KeyFound), name = "," + eventKey + ":";
  const std::size_t place = all.rfind(name);
  return place == std::string::npos ? 0 : std::atoi(all.c_str() + place + name.size());
}
void Remember(const std::string& eventKey, int found) {
  const std::string others = Preferences::GetText(KeyFound);
  Preferences::Set(KeyFound, Format("{}{}{}:{}", others, others.empty() ? "" : ",", eventKey, found));
}

using Tracked = sdk::Properties;
void Track(const char* event, const Tracked& values) { sdk::MorvikTevla::TrackCustomEventWithContext(event, values); }

SkinData* SkinOf(int id) {
  const Ref<SkinDatabase> skins = SkinDatabase::Instance();
  return skins && id != 0 ? skins->GetSkinDataByID(id) : nullptr;
}
int UnlessOwned(int skin) { return skin != 0 && Preferences::GetInt(SkinsData::UnlockedKey(skin)) != 1 ? skin : 0; }

bool IsPlayerEligible(const VTL_SeasonalSkinEvents& calendar) {
  const int reached = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL);
  return (calendar.IsDebugForced(Date::Now()) || reached + 1 >= calendar.unlockLevel) &&
         FeatureManager::Config().LetterCollection &&
         reached >= Config<KWZLetterCollectionConfig>().FirstTimeAppearLevel - 1;
}

// In capitals, without blanks around them.
std::vector<std::string> Sanitize(const std::vector<std::string>& words) {
  std::vector<std::string> clean;
  for (const std::string& each : words) {
    const std::string word = base::ToUpper(std::string(base::Trim(each)));
    if (!word.empty() && word.find(WordSeparator) == std::string::npos) clean.push_back(word);
  }
  return clean;
}
}  // namespace

// ---- the season ----

bool SeasonalWordHunt::IsForPlayer() {
  const VTL_SeasonalSkinEvents& calendar = Config<VTL_SeasonalSkinEvents>();
  return calendar.isEnabled && IsPlayerEligible(calendar);
}

VortelEventType SeasonalWordHunt::ActiveEvent() { return Config<VTL_SeasonalSkinEvents>().GetActiveEvent(Date::Now()); }
const SeasonalWordHuntData::EventEntry* SeasonalWordHunt::ActiveEntry() {
  return SeasonalWordHuntData::Load().Get(ActiveEvent());
}

double SeasonalWordHunt::RemainingTime() {
  const VortelEventType type = ActiveEvent();
  if (type == VortelEventType::Unknown) return 0;
  return std::max(0.0, Config<VTL_SeasonalSkinEvents>().GetEndDate(type).SecondsSince(Date::Now()));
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

// Begins the hunt of the present season, and ends that of an earlier one.
void SeasonalWordHunt::EnsureState() {
  if (!Date::IsKnown()) return;
  if (skipPending) return;  // who watches a video gets what it is for, also when the season ends meanwhile
  const VTL_SeasonalSkinEvents& calendar = Config<VTL_SeasonalSkinEvents>();
  const Date now = Date::Now();
  const bool enabled = calendar.IsEnabledAt(now);
  const std::string stored = Preferences::GetText(KeyEventKey);
  const bool isOpen = !stored.empty() && Preferences::GetInt(KeyClosed) != 1;
  if (!enabled && !isOpen) return;
  const VortelEventType type = ActiveEvent();
  const std::string active = type == VortelEventType::Unknown ? "" : calendar.GetEventKey(type, now);
  if (active.empty() && calendar.IsStillToCome(stored, now)) return;  // it goes on when the clock is right again
  if (isOpen && stored != active) Exit();
  if (active.empty() || !enabled) return;
  if (stored == active) {
    if (isOpen) return;
    Preferences::Delete(KeyClosed);  // the clock was wrong when it was closed
    if (StoredWord()) PutPlainWordAside();
    return;
  }
  const SeasonalWordHuntData::EventEntry* const entry = ActiveEntry();
  const std::vector<std::string> words = Sanitize(entry ? entry->words : std::vector<std::string>());
  if (!words.empty() && IsPlayerEligible(calendar)) Enter(active, words);
}

void SeasonalWordHunt::Enter(const std::string& eventKey, const std::vector<std::string>& words) {
  std::string joined;
  for (const std::string& word : words) joined += (joined.empty() ? "" : std::string(1, WordSeparator)) + word;
  Preferences::Set(KeyEventKey, eventKey);
  Preferences::Set(KeyWords, joined);
  Preferences::Set(KeyWordIndex, FoundIn(eventKey));
  for (const char* key : {KeySeen, KeyGrandPrizeClaimed, KeyGrantedSkin, KeyGrantedCoins, KeyClosed}) {
    Preferences::Delete(key);
  }
  if (StoredWord()) PutPlainWordAside();
  Track("word_hunt_started", {{"words_total", std::to_string(words.size())},
                              {"seconds_remaining", std::to_string(static_cast<std::int64_t>(RemainingTime()))}});
  Changed.Raise();
}

void SeasonalWordHunt::Exit() {
  const int total = static_cast<int>(Words().size()), completed = CompletedWords();
  Preferences::Set(KeyClosed, 1);
  if (completed < total) {
    TakePlainWordUp();
    Track("word_hunt_finished", {{"outcome", "expired"},
                                 {"words_completed", std::to_string(completed)},
                                 {"words_total", std::to_string(total)}});
  }
  Changed.Raise();
}

bool SeasonalWordHunt::IsVisible() {
  EnsureState();
  const VTL_SeasonalSkinEvents& calendar = Config<VTL_SeasonalSkinEvents>();
  const Date now = Date::Now();
  const VortelEventType type = ActiveEvent();
  return calendar.IsEnabledAt(now) && type != VortelEventType::Unknown && Preferences::GetInt(KeyClosed) != 1 &&
         Preferences::GetText(KeyEventKey) == calendar.GetEventKey(type, now);
}

// ---- its words ----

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

bool SeasonalWordHunt::AdvanceWord(const std::string& eventKey, int index, bool payCoins) {
  const std::optional<CurrentWord> current = payCoins ? StoredWord() : TryGetCurrentWord();
  if (!current || eventKey.empty() || current->eventKey != eventKey || current->index != index) return false;
  const SeasonalWordHuntData& data = SeasonalWordHuntData::Load();
  const int letters = CollectedLetters(), done = index + 1, total = static_cast<int>(Words().size());
  Preferences::Set(KeyWordIndex, done);
  Remember(eventKey, done);
  done < total ? Preferences::Set(KeyLetters, 0) : TakePlainWordUp();
  if (payCoins) CurrencyManager::AddCurrency(data.wordCoins);
  const std::string number = std::to_string(done);
  Tracked word = {{"word_number", number}, {"word", current->word}, {"method", payCoins ? "rv_skip" : "letters"}};
  if (payCoins) word["letters_collected_before_skip"] = std::to_string(letters);
  Track("word_hunt_word_completed", word);
  if (done >= total) {
    const auto entry = std::ranges::find_if(
        data.events, [&](const auto& each) { return eventKey.starts_with(base::NameOf(each.eventType)); });
    Preferences::Set(KeyPrizeSkin, entry != data.events.end() ? entry->skinId : 0);
    Preferences::Set(KeyPrizeCoins, data.grandPrizeCoins);
    Preferences::Set(KeyPrizePending, 1);
    Track("word_hunt_finished",
          {{"outcome", "completed"}, {"words_completed", number}, {"words_total", std::to_string(total)}});
  }
  Changed.Raise();
  return true;
}

bool SeasonalWordHunt::CanSkip() {
  const Ref<VortelAdsManager> ads = VortelAdsManager::Instance();
  return !skipPending && ads && ads->IsVideoReady() && IsInProgress();
}

bool SeasonalWordHunt::TrySkip(std::function<void(bool advanced)> result) {
  if (!CanSkip()) return false;
  skipPending = true;
  const auto answered = [word = *TryGetCurrentWord(), result = std::move(result)](bool watched) {
    if (!std::exchange(skipPending, false)) return;
    const bool advanced = watched && AdvanceWord(word.eventKey, word.index, true);
    Changed.Raise();
    result(advanced);
  };
  VortelAdsManager::Instance()->ShowVideo(answered, "SeasonalWordHunt_SkipWord");
  return true;
}

// ---- the grand prize ----

SeasonalWordHunt::Prize SeasonalWordHunt::PreviewGrandPrize() {
  const SeasonalWordHuntData::EventEntry* const entry = ActiveEntry();
  return {entry ? UnlessOwned(entry->skinId) : 0, SeasonalWordHuntData::Load().grandPrizeCoins};
}
bool SeasonalWordHunt::HasPendingPrize() { return Preferences::GetInt(KeyPrizePending) == 1; }
SeasonalWordHunt::Prize SeasonalWordHunt::Granted() {
  return {Preferences::GetInt(KeyGrantedSkin), Preferences::GetInt(KeyGrantedCoins)};
}

std::optional<SeasonalWordHunt::Prize> SeasonalWordHunt::TryGetPendingPrize() {
  if (!HasPendingPrize()) return {};
  return Prize{UnlessOwned(Preferences::GetInt(KeyPrizeSkin)), Preferences::GetInt(KeyPrizeCoins)};
}

std::optional<SeasonalWordHunt::Prize> SeasonalWordHunt::ClaimPendingPrize() {
  const std::optional<Prize> pending = TryGetPendingPrize();
  if (!pending) return {};
  const Prize prize = *pending;
  Preferences::Delete(KeyPrizePending);
  Preferences::Set(KeyGrandPrizeClaimed, 1);
  Preferences::Set(KeyGrantedSkin, prize.skin);
  Preferences::Set(KeyGrantedCoins, prize.coins);
  if (SkinData* const skin = SkinOf(prize.skin)) {
    skin->Unlock();
  } else if (prize.skin != 0) {  // a later release may have it
    Preferences::Set(SkinsData::UnlockedKey(prize.skin), 1);
  }
  if (prize.coins > 0) CurrencyManager::AddCurrency(prize.coins);
  Changed.Raise();
  return prize;
}

}  // namespace game
