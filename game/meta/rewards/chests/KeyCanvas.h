#pragma once
#include <vector>

#include "engine/tween/Tween.h"
#include "game/Game.h"

namespace game {

// Shows for a moment how many keys there are, when one was found.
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
