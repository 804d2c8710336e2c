#pragma once
#include <string>
#include <vector>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/View.h"
#include "game/sound/SagaMapSoundEffectType.h"
#include "game/ui/kits/TapGuard.h"

namespace engine {
class Rect;
}

namespace game {
class Confetti;
class CurrencyFlyFx;
struct CurrencyFlyAnimationConfig;
class SingularMissionProgressView;
class TweenAnimation;

// What a player sees after a won level: a short title, then score, bonus of the small mission and coins, with a video
// that doubles them. The coins are in the wallet already; only the doubling is paid here. Any part may be missing:
// there are fewer steps then.
class NewWinPanel : public View<NewWinPanel> {
 public:
  Event<> Next;  // once for each Show, when the player goes on

  void Show() override;

  Ref<GameObject> titlePhase, rewardPhase;
  Ref<Transform> title;
  Ref<Button> skipButton, rewardSkipButton;  // all over the screen
  Ref<Label> skipHint;
  float titleScale = 1;
  Ref<GameObject> perfectPanel, scorePanel;
  Ref<Label> praiseText;
  Ref<Label> levelText, scoreText, coinText;
  Ref<GameObject> highScoreLabel;
  Ref<Label> highScoreText;  // none: the one in highScoreLabel
  float highScoreColorTweenDuration = 0.6f;
  float scoreCountTime = 0;            // seconds; 0: the score is there at once
  std::string coinFormat = "{}";       // of the coins that were won
  bool beatsOlderRecordsOnly = false;  // while one level is won after the other, each has the highest score so far
  Ref<Rect> coinGroup;
  Ref<TweenAnimation> coinAppear, coinClose;  // of the coin group, in place of its usual movements
  Ref<Button> nextButton, rvButton;
  int winsBeforeVideo = 0;              // rvButton is offered once the player has won so many levels
  Ref<Label> rvCoinText;                // what the video brings
  std::vector<Ref<Confetti>> confetti;  // before and behind the panel
  Ref<Picture> coinPileImage;
  std::string missionPileSprite;  // what the pile becomes with the bonus of a mission; none: it stays
  Ref<CurrencyFlyFx> coinFly;
  const CurrencyFlyAnimationConfig* bonusFlyConfig = nullptr;  // of the mission's coins; none: the default of coinFly
  const CurrencyFlyAnimationConfig* coinFlyConfig = nullptr;   // of those that fly into the wallet
  Ref<GameObject> wallet;                                      // comes when the coins fly into it
  Ref<Label> walletText;
  Ref<Rect> walletIcon;
  Ref<SingularMissionProgressView> missionView;
  Ref<Transform> trophy;  // smaller below the mission
  float missionSlideOffset = 700;
  float missionCoinGroupShift = 80;  // how far the coins make room for the mission

 private:
  void OnCreated() override;
  void OnFrame() override;
  void OnDisabled() override;

  void PlayTitle();
  void ShowRewardPhase();
  bool IsRecord() const;
  void PrepareReward();
  void Sound(Sequence& steps, SagaMapSoundEffectType sound);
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
  int showing_ = 0;  // a video of an earlier one pays nothing
  int earnedCoins_ = 0, missionBonus_ = 0;
  bool rvAvailable_ = false, rvClaimed_ = false, bonusPlaying_ = false;
  bool collecting_ = false, hasHurried_ = false, collectDone_ = false;
  bool inTitlePhase_ = false, rewardIntroPlaying_ = false;
};

}  // namespace game
