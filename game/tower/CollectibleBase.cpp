#include "game/tower/CollectibleBase.h"

namespace game {

bool CollectibleBase::TryCollect() {
  if (collected) return false;
  Collect();
  collected = true;
  OnCollected.Raise(*this);
  return true;
}

}  // namespace game
