#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"
#include "game/run/flow/SurvivesLevelChange.h"

namespace game {

// Shows the number of keys for a moment after a key is found.
class KeyCanvas : public Component, public SurvivesLevelChange {
 public:
  std::vector<Ref<GameObject>> disabledKeys, enableKeys;  // one of each for every slot
  Ref<GameObject> root;

  void SuspendForLevelTransition() override { Hide(); }

 private:
  void OnCreated() override;
  void ShowKeys();
  void Hide();
  Playback hiding_;
};

}  // namespace game
