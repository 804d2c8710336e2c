#pragma once
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/helpers/View.h"

namespace game {

enum class EButtonType { NONE = 0, SKIN = 2 };

// An optional second button of the win panel.
struct WinButton {
  EButtonType buttonType = EButtonType::NONE;
  Ref<GameObject> object;
};

// The chances of the optional buttons, in percent. The rest up to 100 is the chance for none.
struct WinButtonData {
  struct WinButtonChance {
    EButtonType buttonType = EButtonType::NONE;
    float percentage = 0;
  };
  std::vector<WinButtonChance> winButtonsChance;

  EButtonType GetRandomButtonType() const;
};

// A simple end of a won level, perhaps with an optional button. The game continues by itself after
// `timerContinueButton` seconds; after a bonus or boss level, it waits two seconds longer. If `timerContinueButton` is
// 0, the game continues at once if FeatureConfiguration::WorldLeaderboard, the leaderboard after a win, is switched on.
// Otherwise it waits for the continue button.
class WinPanelView : public View<WinPanelView> {
 public:
  // ---- placed in the scene; each may be null ----
  Ref<Button> continueButton, skipButton;
  Ref<GameObject> eventContinueButton;
  WinButtonData winButtonData;
  std::vector<WinButton> winButtons;
  // Seconds. Show halves this value, also for later levels, if the player had already won the level before.
  int timerContinueButton = 2;

  bool lastWasExotic = false;  // set by Show: the won level was a bonus or boss level

  void Show() override;
  void Hide() override;
  void ShowEventButtons();
  void ActivateWinButtons(bool active);
  Ref<GameObject> GetWinButtonByType(EButtonType type) const;
  virtual void OnContinueButtonTimerEnd();

 private:
  void OnCreated() override;
  void ShowContinueButton();
  void Continue();
  void CallLater(Wait wait, void (WinPanelView::*step)());
  Playback wait_;  // until the game continues
};

}  // namespace game
