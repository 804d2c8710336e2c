#pragma once
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/kits/View.h"

namespace game {

enum class EButtonType { NONE = 0, SKIN = 2 };

// An extra button of the win panel.
struct WinButton {
  EButtonType buttonType = EButtonType::NONE;
  Ref<GameObject> object;
};

// How often each extra button is there, in percent; what is missing to 100 is for none.
struct WinButtonData {
  struct WinButtonChance {
    EButtonType buttonType = EButtonType::NONE;
    float percentage = 0;
  };
  std::vector<WinButtonChance> winButtonsChance;

  EButtonType GetRandomButtonType() const;
};

// The simple end of a won level with buttons: one to go on, which comes after a while, and perhaps an extra one.
class WinPanelView : public View<WinPanelView> {
 public:
  // ---- placed by the author; each may be missing ----
  Ref<Button> continueButton, skipButton;
  Ref<GameObject> eventContinueButton;
  WinButtonData winButtonData;
  std::vector<WinButton> winButtons;
  int timerContinueButton = 2;  // seconds; shorter each time that a level is won again

  bool lastWasExotic = false;  // the level that is won was a bonus or boss level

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
  Playback wait_;  // until the game goes on
};

}  // namespace game
