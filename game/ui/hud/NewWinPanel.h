#pragma once
#include <optional>
#include <vector>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/kits/View.h"
#include "game/sound/SagaMapSoundEffectType.h"

namespace engine {
class Rect;
}

namespace game {
class Confetti;
class CurrencyFlyFx;
class SingularMissionProgressView;

// What a player sees after a won level: a short title, then score, bonus of the small mission and coins, with a video
// that doubles them. The coins are in the wallet already; only the doubling is paid here.
class NewWinPanel : public View<NewWinPanel> {
 public:
  Event<> Next;  // once for each Show, when the player goes on

  void Show() override;

  Ref<GameObject> titlePhase, rewardPhase;
  Ref<Transform> title;
  Ref<Button> skipButton, rewardSkipButton;  // all over the screen
  Ref<Label> skipHint;
  Ref<GameObject> perfectPanel, scorePanel;
  Ref<Label> praiseText;
  Ref<Label> levelText, scoreText, coinText;
  Ref<GameObject> highScoreLabel;
  Ref<Label> highScoreText;
  bool beatsOlderRecordsOnly = false;  // while one level is won after the other, each has the highest score so far
  Ref<Rect> coinGroup;
  Ref<Button> nextButton, rvButton;
  Ref<Label> rvCoinText;                // what the video brings
  std::vector<Ref<Confetti>> confetti;  // before and behind the panel
  Ref<CurrencyFlyFx> coinFly;
  Ref<GameObject> wallet;  // comes when the coins fly into it
  Ref<Label> walletText;
  Ref<Rect> walletIcon;
  Ref<SingularMissionProgressView> missionView;
  Ref<Transform> trophy;  // smaller below the mission
  float missionSlideOffset = 1100;
  float missionCoinGroupShift = 0;

 private:
  void OnCreated() override;
  void OnDisabled() override;

  void PlayTitle();
  void ShowRewardPhase();
  bool IsRecord() const;
  void PrepareReward();
  void Follow(Sequence& steps, const Tween& next, std::optional<SagaMapSoundEffectType> sound = {});
  void ShowScore(double score);
  void AppendCoins(Sequence& steps);
  void AppendButtons(Sequence& steps);
  void Play(const Sequence& steps, float speed);
  void StartMissionBonus();
  void FinishMissionBonus();
  void TweenCoinText(int from, int to, std::function<void()> then);
  void ShowCoins(int coins);
  void SetButtonsInteractable(bool interactable);
  void HideButtons();

  void OnClickedSkipTitle();
  void OnClickedSkipReward();
  void OnClickedButtonNext();
  void OnClickedButtonRv();
  void OnVideo(bool watched);
  void CollectCoins(int coins);
  void FinishCollect();

  float nextStep_ = 0;  // in the sequence that is being made
  Playback sequence_, coinCountTween_, highScoreColorTween_;
  Color highScoreDefaultColor_;
  Vec2 coinGroupBasePosition_;
  int showing_ = 0;  // a video of an earlier one pays nothing
  int earnedCoins_ = 0, missionBonus_ = 0;
  bool rvAvailable_ = false, bonusPlaying_ = false, collecting_ = false, collectDone_ = false;
  bool inTitlePhase_ = false, rewardIntroPlaying_ = false;
};

}  // namespace game
