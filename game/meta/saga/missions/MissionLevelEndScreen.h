#pragma once
#include "base/Turn.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {
class Confetti;
struct Mission;
enum class MissionRewardType;

// After a mission level: the boosters that it brought, or how much was missing, with a video for the rest.
class MissionLevelEndScreen : public Component {
 public:
  // ---- won ----
  Ref<Rect> rewards;
  Ref<Picture> reward;
  Ref<Label> quantityText, effectText;
  Ref<Confetti> confetti;

  // ---- missed ----
  Ref<Rect> missedPickupScene;
  Ref<Picture> missedReward, filler;  // the second one rises over the first, which is dark
  Ref<Label> missedText, percentText;
  Ref<Button> missingPickupsButton;

  Ref<Label> title;
  Ref<Button> continueButton;

  void ShowEndScreen(const Mission& mission, int collected, int objective);
  void ShowCorrespondingRewardScene(MissionRewardType type);                // the booster that was won
  void ShowCorrespondingFailVisual(MissionRewardType type, float percent);  // that much of it

  // ---- what its buttons do ----
  void GetMissingPickupsRV();
  void MissionCompletedByRV(bool success);  // the video for the rest was seen
  void ContinueButtonClicked();
  void ContinueOnFailButtonClicked();
  void AutoContinueWinScreen();  // by itself, after some seconds

  void SuspendForLevelTransition();  // ends what is still to come

 private:
  void OnCreated() override;
  void OnDisabled() override { SuspendForLevelTransition(); }
  void ShowWon();
  void ShowMissed(int collected, int objective);

  const Mission* currentMission_ = nullptr;  // lives as long as the game
  bool missed_ = false;
  bool isLeaving_ = false;  // an advert leads out of the mission: a video would bring nothing any more
  Turn showing_;
  Playback autoContinue_;
};

}  // namespace game
