#include "game/tower/CollectibleBase.h"

#include "engine/scene/Transform.h"
#include "engine/tween/Tween.h"
#include "game/tower/mc.h"

namespace game {

bool CollectibleBase::TryCollect() {
  if (collected) return false;
  Collect();
  collected = true;
  OnCollected.Raise(*this);
  return true;
}

void CollectibleBase::OnFrame() {
  constexpr float leftBehind = 8;  // no bounce leads back
  const Ref<mc> ball = collected ? nullptr : mc::Instance();
  if (!ball || ball->Place().Position().y > Place().Position().y - leftBehind) return;
  SetEnabled(false);
  Place().ScaleTo(0, 0.2f).Play(this);
}

}  // namespace game
