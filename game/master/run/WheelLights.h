#pragma once
#include <array>

#include "game/Game.h"

namespace game {
class FinalDiskLuck;

// The bulbs round a reward disk, in two colours that change places while its wheel turns.
class WheelLights : public Component {
 public:
  Ref<FinalDiskLuck> wheel;  // none: they stay as they are
  std::array<Ref<Renderer>, 2> bulbs;

 private:
  void OnStart() override { Show(); }
  void OnFrame() override;
  void Show();

  float seconds_ = 0;  // since the last change
  std::size_t white_ = 0;
};

}  // namespace game
