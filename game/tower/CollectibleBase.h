#pragma once
#include <utility>

#include "base/Event.h"
#include "game/Game.h"

namespace game {

// An item that the ball collects by touching it, once.
class CollectibleBase : public Component {
 public:
  Event<CollectibleBase&> OnCollected;

  bool Collected() const { return collected_; }
  bool TryCollect();           // false when it was collected before
  virtual void Collect() = 0;  // what TryCollect does the first time

 private:
  bool collected_ = false;
};

}  // namespace game
