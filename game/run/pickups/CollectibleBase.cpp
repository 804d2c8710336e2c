#include "game/run/pickups/CollectibleBase.h"

namespace game {

bool CollectibleBase::TryCollect() {
  if (collected_) return false;
  Collect();
  collected_ = true;
  OnCollected.Raise(*this);
  return true;
}

}  // namespace game
