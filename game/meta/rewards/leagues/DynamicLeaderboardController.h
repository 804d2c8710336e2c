#pragma once
#include "base/Event.h"
#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/PlayerPrefsKeys.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/rewards/leagues/LeaderboardClimb.h"
#include "game/meta/rewards/leagues/League.h"

namespace game {
class DynamicLeaderboardScreen;
enum class PopupCompletion;

// After each won level the player climbs past rivals, in the leaderboard of his league, or in a plain one when there
// are no leagues. This keeps his rank and score, decides how far he comes, and tells whoever leads on from the level
// when he has seen it.
class DynamicLeaderboardController : public KnownFromStart<DynamicLeaderboardController> {
 public:
  static constexpr const char* popup = "league-leaderboard";
  static constexpr const char* RV_TAG = "DoubleRV";  // the placement of the video
  // Preferences.
  static constexpr const char* CURRENT_RANK_KEY = PlayerPrefsKeys::LEADERBOARD_RANK;  // without leagues
  static constexpr const char* CURRENT_SCORE_KEY = PlayerPrefsKeys::LEADERBOARD_SCORE;
  static constexpr const char* COUNTRY_CODE_KEY = PlayerPrefsKeys::VORTEL_LEADERBOARD_COUNTRY;

  // ---- placed by the author, for a leaderboard without leagues ----
  DynamicLeaderboardSettingsModel settings;
  Ref<DynamicLeaderboardScreen> dynamicLeaderboardScreen;

  Ref<DynamicLeaderboardScreen> leaguesDynamicLeaderboardScreen;  // while its popup is there
  bool hasUnevenScores = false;  // of the rivals; false: their scores lie at equal distances
  // The video for another climb is offered once the player has won so many levels.
  int winsBeforeVideo = 0;
  int rivalDraws = 1;                  // of 18 rivals each; after all of them the same ones come again
  Ref<GameObject> leaderboardUIGroup;  // placed by the author, if at all: appears anew with each climb in a league

  Event<bool> RvWatch;       // he wanted to climb again; true: he has watched the video for it
  Event<> OnHighlightArrow;  // after that, with leagues
  Event<> Next;              // he goes on

  static bool HasAppeared();  // it is switched on, with leagues, and the player has come far enough

  // For a won level, and again when he has watched the video. It counts from then on, whenever he sees the climb.
  void CountLevel(std::int64_t levelScore);
  void CorrectScore(std::int64_t levelScore);  // of the level that was counted last
  void ShowDynamicLeaderboard();
  float ShowDynamicLeaderboard(std::int64_t levelScore, bool isFirst = true);  // both; gives the seconds of the climb
  // He climbs, also when the screen has yet to open. Ends when his way up begins, or at once when it has begun or there
  // is no screen.
  Playback Play();
  void Hide();
  void BindScreen();                      // that of this mode; each climb does it
  void ReleaseScreen(PopupCompletion);    // what it still answers does nothing
  void HideRvButton();                    // and the other ways on
  void OnMultiplierClick();               // he climbs again, for a video
  void OnNextClicked() { Next.Raise(); }  // also for what follows a promotion

  static std::int64_t GetCurrentScore();  // of all levels
  static void SetCurrentScore(std::int64_t score);
  int GetCurrentRank() const;
  void SetCurrentRank(int rank);
  const DynamicLeaderboardSettingsModel& GetSettings() const;  // of the league, or without leagues `settings`
  const DynamicLeaderboardSettingsModel& Settings() const { return GetSettings(); }
  Ref<DynamicLeaderboardScreen> GetLeaderboardScreen() const;
  static std::string LocalCountryCode();
  bool IsNumberOne() const;  // at the top of the last league

 private:
  void OnCreated() override;
  void OnStart() override;
  void ShowClimb();
  void DrawRivals();
  void ShowGroup(bool shown);
  PlayerProfile OwnProfile() const;
  void Unbind();
  void OfferVideo();  // as soon as there is one
  void OnFinish();

  bool isLeague_ = true;
  Ref<DynamicLeaderboardScreen> boundScreen_;
  bool playRequested_ = false;
  Turn showing_;
  std::optional<LeaderboardClimb> climb_;  // of the level that was counted last
  std::vector<PlayerProfile> rivals_;
  // While he stays at the very top, the others keep the scores that they had when he came there.
  struct Rest {
    std::int64_t scoreBelow;
    int spacing;
    bool isAtTheTop;
  };
  inline static std::optional<Rest> rest;
};

}  // namespace game
