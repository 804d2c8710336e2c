#pragma once
#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {
class Confetti;
struct Mission;
enum class MissionRewardType;

// The result of a mission: the won boosters, or the share of collected pick-ups, with a video for the missing ones.
class MissionLevelEndScreen : public Component {
 public:
  // ---- won ----
  Ref<Rect> rewards;
  Ref<Picture> reward;
  Ref<Label> quantityText, effectText;
  Ref<Confetti> confetti;

  // ---- missed ----
  Ref<Rect> missedPickupScene;
  Ref<Picture> missedReward, filler;  // `filler` rises over the dark `missedReward`
  Ref<Label> missedText, percentText;
  Ref<Button> missingPickupsButton;

  Ref<Label> title;
  Ref<Button> continueButton;

  void ShowEndScreen(const Mission& mission, int collected, int objective);
  void ShowCorrespondingRewardScene(MissionRewardType type);                // shows the won booster
  void ShowCorrespondingFailVisual(MissionRewardType type, float percent);  // `percent`: 0 to 100

  // ---- callbacks of its buttons ----
  void GetMissingPickupsRV();
  void MissionCompletedByRV(bool success);  // called after the video for the missing pick-ups
  void ContinueButtonClicked();
  void ContinueOnFailButtonClicked();
  void AutoContinueWinScreen();  // hides the button, and continues after the configured time

  void SuspendForLevelTransition();  // cancels all pending steps

 private:
  void OnCreated() override;
  void OnDisabled() override { SuspendForLevelTransition(); }
  void ShowWon();
  void ShowMissed(int collected, int objective);

  const Mission* currentMission_ = nullptr;  // lives as long as the program
  bool missed_ = false;
  bool isLeaving_ = false;  // the player has chosen to leave, and an advert runs: `missingPickupsButton` stays disabled
  Turn showing_;
  Playback autoContinue_;
};

}  // namespace game
