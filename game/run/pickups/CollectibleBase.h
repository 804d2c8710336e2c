#pragma once
#include <utility>

#include "base/Event.h"
#include "game/common/Game.h"

namespace game {

// An item that the ball collects by touching it. It can be collected once.
class CollectibleBase : public Component {
 public:
  Event<CollectibleBase&> OnCollected;

  bool Collected() const { return collected_; }
  bool TryCollect();           // returns false if the item is already collected
  virtual void Collect() = 0;  // called by the first TryCollect

 private:
  bool collected_ = false;
};

}  // namespace game
