#pragma once
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Lets small pictures fly out of a point of the interface.
class HudBurst : public Component {
 public:
  std::vector<std::string> sprites = {"icons/glowing-star"};
  std::vector<Color> colors;  // if `sprites` is empty, the pictures are plain squares of these colours
  int count = 12;
  float size = 44;
  float reach = 260;
  float fall = 0;  // distance that the pictures sink on their way
  float seconds = 0.7f;

  void Play();
  void Clear();

 protected:
  void OnCreated() override;

 private:
  std::vector<Ref<Picture>> pictures_;
  Playback flight_;
};

}  // namespace game
