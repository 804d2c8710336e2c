#pragma once
#include "game/Game.h"
#include "game/kits/SingletonMB.h"

namespace engine {
class Toggle;
}

namespace game {

// Before a level starts: the choice between the level and the tower without an end. The first touch beside it starts
// what is chosen. It is there only when the configuration has the endless mode.
class PreStartScreen : public SingletonMB<PreStartScreen> {
 public:
  Ref<Toggle> m_slider;                           // on: without an end
  Ref<GameObject> m_normalImage, m_endlessImage;  // the chosen one is there
  Ref<Group> m_canvasGroup;

  bool IsEndlessSelected() const;
  void Play_OnClick();  // hides the screen, starts the tower and moves the camera to its place

  // The game flow calls them from level to level in the same scene.
  void SuspendForLevelTransition();
  void ResetForNewLevel();
  void ResumeAfterLevelTransition();

 private:
  void OnCreated() override;
  void OnStart() override { UpdateState(); }
  void OnEnabled() override;
  void OnDisabled() override;
  void OnSwitched(bool endless);
  void UpdateState();
  void ShowChoice();
  Routine MoveToPlay();

  inline static bool lastEndlessSelectedState = false;  // holds for the next level, not for the next start of the game
  bool m_transitionSuspended = false, m_playPending = false;
};

}  // namespace game
