#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "game/meta/rewards/collections/SeasonalWordHuntData.h"

namespace game {

// During a season the letters of the tower spell its words. The last one wins a ball and coins, which wait in a chest
// on the map. A hunt that is not finished when its season ends is over; each season has one. All of it is in
// preferences.
class SeasonalWordHunt {
 public:
  inline static base::Event<> Changed;

  struct CurrentWord {
    std::string eventKey;  // of this season: "Halloween_2026"
    int index = 0;
    std::string word;
  };
  static std::optional<CurrentWord> TryGetCurrentWord();
  static bool IsInProgress() { return TryGetCurrentWord().has_value(); }
  static bool IsForPlayer();  // seasons are on, and he has come far enough
  static bool IsVisible();    // also when all words are found
  static bool IsCompleted();
  static VortelEventType ActiveEvent();
  static const SeasonalWordHuntData::EventEntry* ActiveEntry();  // null out of season
  static std::vector<std::string> Words();
  static int CompletedWords();
  static int CollectedLetters();
  static double RemainingTime();  // in seconds
  static std::string FormatRemaining(double seconds);

  static bool Seen();  // the player knows of this hunt
  static void MarkSeen();

  // ---- on to the next word; false when that word is no longer the current one ----
  static bool AdvanceWord(const std::string& eventKey, int index, bool payCoins);
  static bool CanSkip();
  static bool TrySkip(std::function<void(bool advanced)> result);  // for a video
  static void ResetSession() { skipPending = false; }              // its answer counts no more

  // ---- the grand prize, until the player opens its chest ----
  struct Prize {
    int skin = 0;  // 0: none, or he has it already
    int coins = 0;
  };
  static Prize PreviewGrandPrize();
  static std::optional<Prize> TryGetPendingPrize();
  static bool HasPendingPrize();
  static std::optional<Prize> ClaimPendingPrize();  // it belongs to the player when this returns
  static Prize Granted();

 private:
  static void EnsureState();
  static std::optional<CurrentWord> StoredWord();
  static void Enter(const std::string& eventKey, const std::vector<std::string>& words);
  static void Exit();
  inline static bool skipPending = false;
};

}  // namespace game
