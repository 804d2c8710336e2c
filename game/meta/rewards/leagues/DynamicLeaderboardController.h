#pragma once
#include "base/Event.h"
#include "base/Turn.h"
#include "game/Game.h"
#include "game/kits/SingletonMB.h"
#include "game/meta/rewards/leagues/LeaderboardClimb.h"

namespace game {
class DynamicLeaderboardScreen;

// After each won level the player climbs past rivals in the leaderboard of his league. This keeps his rank and score,
// decides how far he comes, and tells whoever leads on from the level when he has seen it.
class DynamicLeaderboardController : public SingletonMB<DynamicLeaderboardController> {
 public:
  static constexpr const char* popup = "league-leaderboard";
  Ref<DynamicLeaderboardScreen> leaguesDynamicLeaderboardScreen;  // while its popup is there

  Event<bool> RvWatch;  // he wanted to climb again; true: he has watched the video for it
  Event<> Next;         // he goes on

  // For a won level, and again when he has watched the video. It counts from then on, whenever he sees the climb.
  void CountLevel(std::int64_t levelScore);
  void CorrectScore(std::int64_t levelScore);  // of the level that was counted last
  void ShowDynamicLeaderboard();
  void OnNextClicked() { Next.Raise(); }  // also for what follows a promotion

  static std::int64_t GetCurrentScore();  // of all levels
  bool IsNumberOne() const;               // at the top of the last league

 private:
  void OnStart() override;
  void ShowClimb();
  void OfferVideo();  // as soon as there is one
  void GoOnWhenItFails();
  void OnMultiplierClick();
  void OnFinish();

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
