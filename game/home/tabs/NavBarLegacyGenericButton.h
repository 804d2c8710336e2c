#pragma once
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/run/navbarandclouds/NavBarTab.h"

namespace game {
class SceneLoader;

// A tab of the navigation bar. Its action depends on its type, and on whether the player is on the map or in a level.
// The focus changes the size of the tab.
class NavBarLegacyGenericButton : public NavBarTab {
 public:
  bool ChangeNavBarButtonVisualOnSelect = true;  // a press gives it the focus, with an animation

  Ref<GameObject> buttonSelectedMarker;  // active only while the tab has the focus

  // A press raises the first event on the map, and the second event in a level. The tab's own action is a subscriber.
  Event<> sagaMapOpenedAction, sagaMapClosedAction;

  void ButtonPressed();
  void CheckForSagaMap();  // runs the action for the map or the level

  // ---- for callers outside this game ----
  void MasterActionButton();  // opens the second mode

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnLateFrame() override;
  void ActOnMap(SceneLoader& scenes);
  void ActInLevel(SceneLoader& scenes);
  void Act(void (NavBarLegacyGenericButton::*action)(SceneLoader&));
  void ChangeTo(bool isSelected);

  Vec2 shownSize_;  // of the present look
  Playback sizeTween_, fadeTween_, punchTween_;
};

}  // namespace game
