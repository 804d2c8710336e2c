#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/common/helpers/View.h"
#include "game/parts/sound/SagaMapSoundEffectType.h"
#include "game/parts/widgets/TapGuard.h"

namespace engine {
class Rect;
}

namespace game {
class Confetti;
class CurrencyFlyFx;
struct CurrencyFlyAnimationConfig;
class SingularMissionProgressView;
class TweenAnimation;

// The screen after a won level: a short title, then score, bonus of the small mission and coins, with a video that
// doubles the coins. The wallet already has the coins; this panel only pays the doubling. Any part may be null: its
// step is left out. scenes/run/finish/WinPopup.cpp builds the panel.
class NewWinPanel : public View<NewWinPanel> {
 public:
  Event<> Next;  // raised once for each Show, after the player has continued and the coins have flown into the wallet

  void Show() override;

  Ref<GameObject> titlePhase, rewardPhase;
  Ref<Transform> title;
  Ref<Button> skipButton, rewardSkipButton;  // cover the whole screen
  Ref<Label> skipHint;
  float titleScale = 1;
  Ref<GameObject> perfectPanel, scorePanel;
  Ref<Label> praiseText;
  Ref<Label> levelText, scoreText, coinText;
  Ref<Label> scoreTitle;  // also tells how many points of the score are from this level; may be null
  Ref<GameObject> highScoreLabel;
  Ref<Label> highScoreText;  // null: the label in highScoreLabel
  float highScoreColorTweenDuration = 0.6f;
  float scoreCountTime = 0;       // seconds; 0 shows the score immediately
  std::string coinFormat = "{}";  // for the coins that were won
  // The score adds up over levels that are won in a row. After it has beaten the best score, each further win of the
  // row beats it again. True: shows only the first of these records.
  bool beatsOlderRecordsOnly = false;
  Ref<Rect> coinGroup;
  Ref<TweenAnimation> coinAppear, coinClose;  // animate the coin group instead of the default movements
  Ref<Button> nextButton, rvButton;
  bool waitsForShop = false;            // true: no rvButton before IBallShop::IsShopIntroduced
  bool offersVideo = true;              // false: rvButton does not appear after this win
  Ref<Label> rvCoinText;                // the coins of the level, doubled
  std::vector<Ref<Confetti>> confetti;  // in front of and behind the panel
  Ref<Picture> coinPileImage;
  std::string missionPileSprite;  // sprite of the pile after a mission's bonus; empty: unchanged
  Ref<CurrencyFlyFx> coinFly;
  const CurrencyFlyAnimationConfig* bonusFlyConfig = nullptr;  // for the mission's coins; null: the default of coinFly
  const CurrencyFlyAnimationConfig* coinFlyConfig = nullptr;   // for coins that fly into the wallet
  Ref<GameObject> wallet;                                      // appears when coins fly into it
  Ref<Label> walletText;
  Ref<Rect> walletIcon;
  Ref<SingularMissionProgressView> missionView;
  Ref<Transform> trophy;  // shrinks when the mission is shown below it
  float missionSlideOffset = 700;
  float missionCoinGroupShift = 80;  // how far down the coins move to make room for the mission

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;

  void PlayTitle();
  void ShowRewardPhase();
  bool IsRecord() const;
  void PrepareReward();
  void Sound(Sequence& steps, SagaMapSoundEffectType sound);
  void ShowScoreTitle();
  void ShowScore(double score);
  void AppendMission(Sequence& steps);
  void AppendCoins(Sequence& steps);
  void AppendButtons(Sequence& steps);
  void Play(const Sequence& steps, float speed);
  void StartMissionBonus();
  void FinishMissionBonus();
  void SwapToMissionPile(bool animated);
  void TweenCoinText(int from, int to, std::function<void()> then);
  void ShowCoins(int coins);
  void SetButtonsInteractable(bool interactable);
  void HideButtons();

  void OnClickedSkipTitle();
  void OnClickedSkipReward();
  void OnClickedButtonNext();
  void OnClickedButtonRv();
  void OnVideo(bool watched);
  void CollectCoins();
  void FillWallet();
  void HurryCollect();
  void FinishCollect();

  TapGuard buttonsGuard_;
  Playback sequence_, scoreCountTween_, coinCountTween_, highScoreColorTween_, pileTween_;
  Color highScoreDefaultColor_;
  Vec2 coinGroupBasePosition_;
  std::string defaultPileSprite_;
  Vec3 pileBaseScale_ = {1, 1, 1};
  int showing_ = 0;  // number of the present Show; a video of an earlier one pays nothing
  int earnedCoins_ = 0, missionBonus_ = 0;
  bool rvAvailable_ = false, rvClaimed_ = false, bonusPlaying_ = false;
  bool awaitsVideo_ = false;  // `rvButton` is disabled until another video is loaded
  bool collecting_ = false, hasHurried_ = false, collectDone_ = false;
  bool inTitlePhase_ = false, rewardIntroPlaying_ = false;
};

}  // namespace game
