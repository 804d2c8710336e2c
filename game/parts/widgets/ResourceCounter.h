#pragma once
#include "base/Event.h"
#include "engine/tween/Tween.h"
#include "game/common/Game.h"

namespace game {

// Shows a balance of the player, and animates its changes.
class ResourceCounter : public Component {
 public:
  Ref<Label> text;
  int minDigits = 4;  // numbers with at least this many digits are abbreviated

 private:
  virtual int Balance() const = 0;
  virtual Event<int>& Changed() const = 0;
  void OnEnabled() override;
  void OnDisabled() override;
  void CountTo(int amount);
  void Write(int amount);

  int currentValue_ = 0;  // the latest balance, not the number that is displayed during the animation
  Playback changeTween_;
};

class ResourceCoin : public ResourceCounter {
  int Balance() const override;
  Event<int>& Changed() const override;
};

class ResourceGem : public ResourceCounter {
  int Balance() const override;
  Event<int>& Changed() const override;
};

}  // namespace game
