#pragma once
#include <cstdint>
#include <map>
#include <vector>

#include "game/common/Game.h"
#include "game/run/hud/ComboFeedbackData.h"

namespace engine {
class Rect;
}

namespace game {
class FeedbackUI;
class GameplayProgressBar;
class GameplayScoreWidget;
class mc;
enum class GamePhase;

// The display over a run: score, progress, points and praise, and after a failure the progress reached. Add it to the
// object that has the component UI.
class GameplayHudController : public Component {
 public:
  Ref<Group> everything;
  Ref<GameplayScoreWidget> scoreWidget;
  Ref<GameplayProgressBar> progressBar;
  std::vector<Ref<GameplayProgressBar>> ribbonBars;  // below the titles of boss and bonus levels
  Ref<Picture> progression;                          // another bar, for ProgressionLerp
  Ref<Label> restartPercentage, newRecord;           // after a failure
  Ref<Label> scoreAtStake;         // after a failure: the score that the player keeps only by going on; may be null
  bool tellsEndlessRecord = true;  // false: `newRecord` leaves out the score if the record is one of the endless tower
  Ref<Picture> wayDone;            // after a failure: the completed share as a bar, in a parent that is shown only then
  const ComboFeedbackData* comboFeedbackData = nullptr;  // lives as long as the game
  Ref<Rect> feedbackRoot;                                // where "+12" and praise appear; null: the safe area
  std::vector<Ref<GameObject>> hideDuringSkinShop;

  void SetTopScore(std::int64_t value);
  void SetSkinShopOpen(bool open);
  void HidePraise();
  void HideFailure();  // hides the texts about a lost run
  static ComboFeedbackTier GetComboTier(int comboStrength);

  // Hide parts of the display until the next level.
  void HideScore();
  void HideTopScore();
  void HideProgress();
  void HideEverything();

  // Called by the game flow between levels of the same scene. These calls also reach the other parts of the HUD.
  void SuspendForLevelTransition();
  void ResetForNewLevel();

  // ---- for callers outside this game ----
  // Returns a new fill for `progression`: a tenth of the way from its present fill to the ball's progress.
  float ProgressionLerp(int platformId, int lastPlatformId) const;

 private:
  void OnEnabled() override;
  void OnStart() override;
  void OnFrame() override;
  void OnLateFrame() override;
  void OnDisabled() override;

  void BindPlayer();
  void ShowLevel();
  void RefreshProgress(int platformId, int lastPlatformId);
  void DoScoreUI(int plusScore);
  void DoFeedbackUI(int plusScore, bool ignoreStatement);
  void DoTieredFeedbackUI(int plusScore);
  void AnnounceFever();
  Ref<FeedbackUI> ShownPraise() const;
  void ShowPraise(const std::string& text, ComboFeedbackTier tier, const ComboFeedbackData::TierStyle* style);
  void OnPhaseChanged(GamePhase previous, GamePhase phase);
  void OnLifeUsed(int livesLeft);
  void ShowFailure(int platformId, int lastPlatformId, std::int64_t value, bool isNewRecord);
  const std::string& PickComboMessage(ComboFeedbackTier tier, const std::vector<std::string>& messages);
  void ReleaseFeedback();
  void HideForSkinShop();

  Ref<mc> player_;
  std::vector<Ref<GameObject>> activeScorePopups_;
  Ref<GameObject> lastSpawnedPlusAwesome_;
  std::map<ComboFeedbackTier, std::vector<int>> remainingComboIndices_;  // messages not shown yet
  std::vector<Ref<GameObject>> skinShopHidden_;
  bool skinShopOpen_ = false, started_ = false;
  double lifeLostAt_ = -1;                            // game time
  bool isFeverCalled_ = false;                        // the latest text was the fever's; praise may replace it
  int lastPlatformId_ = -1, lastPlatformCount_ = -1;  // as displayed
};

}  // namespace game
