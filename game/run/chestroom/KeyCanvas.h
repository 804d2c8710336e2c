#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Shows the number of keys for a moment after a key is found.
class KeyCanvas : public Component {
 public:
  std::vector<Ref<GameObject>> disabledKeys, enableKeys;  // one of each for every slot
  Ref<GameObject> root;

 private:
  void OnCreated() override;
  void ShowKeys();
  Playback hiding_;
};

}  // namespace game
