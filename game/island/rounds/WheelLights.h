#pragma once
#include <array>

#include "game/common/Game.h"

namespace game {
class FinalDiskLuck;

// The bulbs around a reward disk. Their two colours alternate while the wheel turns.
class WheelLights : public Component {
 public:
  Ref<FinalDiskLuck> wheel;  // null: the colours do not change
  std::array<Ref<Renderer>, 2> bulbs;

 private:
  void OnStart() override { Show(); }
  void OnFrame() override;
  void Show();

  float seconds_ = 0;  // since the last change
  std::size_t white_ = 0;
};

}  // namespace game
