#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Turn.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/run/lettersandwords/SeasonalWordHuntData.h"
#include "sdk/analytics/Properties.h"

namespace game {

// During a season, the letters in the tower spell its words. The last word wins a ball and coins, which wait in a chest
// on the map. A hunt ends with its season. The state is stored in the preferences.
class SeasonalWordHunt {
 public:
  inline static base::Event<> Changed;

  // Keys of preferences.
  static constexpr const char* Prefix = "VTL_SeasonalWordHunt_";
  static constexpr const char* KeyEventKey = "VTL_SeasonalWordHunt_EventKey";
  static constexpr const char* KeyClosed = "VTL_SeasonalWordHunt_Closed";
  static constexpr const char* KeyWords = "VTL_SeasonalWordHunt_Words";
  static constexpr const char* KeyWordIndex = "VTL_SeasonalWordHunt_WordIndex";
  static constexpr const char* KeySeen = "VTL_SeasonalWordHunt_Seen";
  static constexpr const char* KeyGrandPrizeClaimed = "VTL_SeasonalWordHunt_GrandPrizeClaimed";
  static constexpr const char* KeyPrizePending = "VTL_SeasonalWordHunt_GrandPrizePending";
  static constexpr const char* KeyPrizeSkin = "VTL_SeasonalWordHunt_GrandPrizeSkin";
  static constexpr const char* KeyPrizeCoins = "VTL_SeasonalWordHunt_GrandPrizeCoins";
  static constexpr const char* KeyGrantedSkin = "VTL_SeasonalWordHunt_GrantedSkin";
  static constexpr const char* KeyGrantedCoins = "VTL_SeasonalWordHunt_GrantedCoins";
  static constexpr const char* KeyLetters = PlayerPrefsKeys::LETTERS;  // of the current word
  static constexpr char WordSeparator = ',';
  static constexpr const char* SkipPlacement = "SeasonalWordHunt_SkipWord";  // of the video

  // Dependencies on the game, replaceable in tests. ResetDependencies restores them.
  static std::function<base::Date()> Now;
  static std::function<const VTL_SeasonalSkinEvents&()> Config;
  static std::function<const SeasonalWordHuntData&()> Data;
  static std::function<bool(const VTL_SeasonalSkinEvents&)> PlayerEligible;
  static std::function<bool(int skin)> IsSkinOwned;
  static std::function<void(int skin)> UnlockSkin;
  static std::function<void(int amount)> AddCoins;
  static std::function<bool()> IsVideoReady;
  static std::function<void(std::function<void(bool watched)>, const std::string& placement)> ShowVideo;
  static std::function<void(const std::string& event, const sdk::Properties&)> Track;
  static bool DefaultPlayerEligible(const VTL_SeasonalSkinEvents& calendar);
  static void DefaultUnlockSkin(int skin);
  static std::string SkinUnlockedKey(int skin);
  // `highestLevel` is 0 for the first level.
  static bool HasReachedUnlockLevel(const VTL_SeasonalSkinEvents& calendar, int highestLevel);

  struct CurrentWord {
    std::string eventKey;  // such as "Halloween_2026"
    int index = 0;
    std::string word;
  };
  static std::optional<CurrentWord> TryGetCurrentWord();
  static bool IsInProgress() { return TryGetCurrentWord().has_value(); }
  static bool IsForPlayer();  // seasons are enabled, and the player has unlocked them
  static bool IsVisible();    // also true when all words are found
  static bool IsCompleted();
  static VortelEventType ActiveEvent();
  static const SeasonalWordHuntData::EventEntry* ActiveEntry();  // null outside of seasons
  static std::vector<std::string> Words();
  static int CompletedWords();
  static int CollectedLetters();
  static int PlainLetters();  // number of found letters of the ordinary word, which waits during a hunt
  static void SetPlainLetters(int letters);
  static double RemainingTime();  // in seconds
  static std::string FormatRemaining(double seconds);

  static bool Seen();  // true if the player has opened this season's hunt
  static void MarkSeen();

  // ---- the next word ----
  // Counts the letters of a won level for the word for which they were found, even if the season has ended since.
  static void AddLetters(const std::string& eventKey, int index, int letters, int wordLength);
  // Returns false if the given word is no longer the current one.
  static bool AdvanceWord(const std::string& eventKey, int index, bool payCoins);
  static bool CanSkip();
  static bool IsSkipPending() { return skipPending; }
  // Shows a video, and completes the word if the player has watched it. If CanSkip returns false, TrySkip does nothing
  // and returns false.
  static bool TrySkip(std::function<void(bool advanced)> result);

  // ---- grand prize, until the player opens its chest ----
  struct Prize {
    int skin = 0;  // 0: no ball, or the player owns it
    int coins = 0;
  };
  static Prize PreviewGrandPrize();
  static std::optional<Prize> TryGetPendingPrize();
  static bool HasPendingPrize();
  static std::optional<Prize> ClaimPendingPrize();  // pays the prize before it returns
  static Prize Granted();
  static int GrantedSkinId() { return Granted().skin; }
  static int GrantedCoins() { return Granted().coins; }

  // ---- for callers outside this game ----
  static void ResetDependencies();

 private:
  static void EnsureState();
  static std::optional<CurrentWord> StoredWord();
  static bool Advance(const std::optional<CurrentWord>& current, const std::string& eventKey, int index, bool payCoins);
  static void Enter(const std::string& eventKey, const std::vector<std::string>& words);
  static void Exit();
  inline static OfPlayer<bool> skipPending;
  inline static base::Turn skipping;
};

}  // namespace game
