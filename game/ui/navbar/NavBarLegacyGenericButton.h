#pragma once
#include <optional>

#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/Game.h"
#include "game/ui/navbar/NavBarButtonType.h"

namespace game {
class SceneLoader;

// A tab of the navigation bar. What a press does depends on its type, and on whether the player is on the map or in a
// level. The tab that has the focus is larger; what lies on it goes by its size.
class NavBarLegacyGenericButton : public Component {
 public:
  NavBarButtonType buttonType = NavBarButtonType::Map;
  bool ChangeNavBarButtonVisualOnSelect = true;  // a press moves it and gives it the focus

  Ref<GameObject> buttonSelectedMarker;  // only there with the focus

  // What a press does besides what belongs to the type: on the map, and in a level.
  Event<> sagaMapOpenedAction, sagaMapClosedAction;

  void ButtonPressed();
  void CheckForSagaMap();     // does it, wherever the player is
  void MasterActionButton();  // into the second mode

  // For the NavBarManager. The last one of a frame counts, and is seen at its end.
  void SetSelectedVisual() { selected_ = true; }
  void ResetAnimationTween() { selected_ = false; }

 private:
  void OnCreated() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnLateFrame() override;
  void ActOnMap(SceneLoader& scenes);
  void ActInLevel(SceneLoader& scenes);
  void Act(void (NavBarLegacyGenericButton::*action)(SceneLoader&));
  void ChangeTo(bool isSelected);

  std::optional<bool> selected_;  // the look that it was asked for
  Vec2 shownSize_;                // of the one that it has
  Playback sizeTween_, fadeTween_, punchTween_;
};

}  // namespace game
