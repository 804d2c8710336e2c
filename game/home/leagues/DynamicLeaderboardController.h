#pragma once
#include "base/Event.h"
#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/common/helpers/SingletonMB.h"
#include "game/home/leagues/LeaderboardClimb.h"
#include "game/home/leagues/League.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {
class DynamicLeaderboardScreen;
enum class PopupCompletion;

// Lets the player climb past rivals after each won level, in the leaderboard of the league, or in a plain one without
// leagues. Stores rank and score, decides the length of the climb, and raises Next when the player continues.
class DynamicLeaderboardController : public KnownFromStart<DynamicLeaderboardController>, public SurvivesLevelChange {
 public:
  static constexpr const char* popup = GamePopupRequests::LeagueLeaderboard;
  static constexpr const char* RV_TAG = "DoubleRV";  // placement of the video
  // Keys of preferences.
  static constexpr const char* CURRENT_RANK_KEY = PlayerPrefsKeys::LEADERBOARD_RANK;  // without leagues
  static constexpr const char* CURRENT_SCORE_KEY = PlayerPrefsKeys::LEADERBOARD_SCORE;
  static constexpr const char* COUNTRY_CODE_KEY = PlayerPrefsKeys::VORTEL_LEADERBOARD_COUNTRY;

  // ---- set in the scene, for a leaderboard without leagues ----
  DynamicLeaderboardSettingsModel settings;
  Ref<DynamicLeaderboardScreen> dynamicLeaderboardScreen;

  Ref<DynamicLeaderboardScreen> leaguesDynamicLeaderboardScreen;  // null unless its popup is open
  bool hasUnevenScores = false;     // of the rivals; false: their scores lie at equal distances
  bool waitsForShop = false;        // true: no video for another climb before IBallShop::IsShopIntroduced
  bool offersVideoNearTop = false;  // true: only near the top of a league; the win panel then offers none
  int rivalDraws = 1;               // each draw gives 18 rivals; ranks beyond them show the same rivals again
  // Things around the leaderboard of a league, or null. When a climb begins, this object is deactivated and activated
  // again at once.
  Ref<GameObject> leaderboardUIGroup;

  Event<bool> RvWatch;  // the video for another climb has ended; true: the player has watched it to its end
  // Raised after RvWatch if leagues are enabled. LeagueTab then animates the arrows beside the league's medal.
  Event<> OnHighlightArrow;
  Event<> Next;  // the player continues

  static bool HasAppeared();  // true if leaderboard and leagues are enabled and unlocked

  void LevelWon() override;
  void WinScored() override;
  // Called for each won level. Call it again after the video. Rank and score change immediately, before the climb is
  // shown.
  void CountLevel(std::int64_t levelScore);
  void CorrectScore(std::int64_t levelScore);  // corrects the score of the last counted level
  bool IsDue() const;  // whether to show the last climb: it has news, and the break has room for the screen
  // Returns true if the leaderboard offers the only video after this win, so that the win panel offers none.
  bool HasOnlyVideo() const { return offersVideoNearTop && IsDue() && MayOfferVideo(); }
  void ShowDynamicLeaderboard();
  // Also counts the level, and returns the duration of the climb in seconds. `isFirst` has no effect.
  float ShowDynamicLeaderboard(std::int64_t levelScore, bool isFirst = true);
  // Starts the climb now, or when the screen opens. The returned playback ends when the player's row begins to rise. It
  // has already ended if the row is rising, or if there is no screen yet.
  Playback Play();
  void Hide();
  void BindScreen();                      // subscribes to GetLeaderboardScreen(); called for each climb
  void ReleaseScreen(PopupCompletion);    // ignores further events of the screen
  void OnMultiplierClick();               // shows a video, then raises RvWatch
  void OnNextClicked() { Next.Raise(); }  // call also after a promotion

  static std::int64_t GetCurrentScore();  // sum of all levels
  static void SetCurrentScore(std::int64_t score);
  int GetCurrentRank() const;
  void SetCurrentRank(int rank);
  const DynamicLeaderboardSettingsModel& GetSettings() const;  // of the league, or `settings` without leagues
  const DynamicLeaderboardSettingsModel& Settings() const { return GetSettings(); }
  Ref<DynamicLeaderboardScreen> GetLeaderboardScreen() const;
  static std::string LocalCountryCode();
  bool IsNumberOne() const;  // at the top of the last league

  // ---- for callers outside this game ----
  void HideRvButton();  // hides all buttons

 private:
  void OnCreated() override;
  void OnStart() override;
  void ShowClimb();
  void DrawRivals();
  void ShowGroup(bool shown);
  PlayerProfile OwnProfile() const;
  void Unbind();
  bool MayOfferVideo() const;
  void OfferVideo();  // call when a video is loaded; offers another climb for it
  void OnFinish();

  bool isLeague_ = true;
  Ref<DynamicLeaderboardScreen> boundScreen_;
  bool playRequested_ = false;
  Turn showing_;
  std::optional<LeaderboardClimb> climb_;  // of the last counted level
  std::vector<PlayerProfile> rivals_;
  // From this the rivals' scores are generated. It stays the same while the player remains at the top of the last
  // league, so that these scores do not change.
  struct Rest {
    std::int64_t scoreBelow;
    int spacing;
    bool isAtTheTop;
  };
  inline static OfPlayer<std::optional<Rest>> rest;
};

}  // namespace game
