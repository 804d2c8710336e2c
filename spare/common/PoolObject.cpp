/*
 * Lets an object rise every frame and gives it back to its pool when its time is over.
 */
#include "spare/common/PoolObject.h"

#include "engine/platform/Clock.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/common/helpers/PoolManager.h"

namespace game {

// Taken at every enabling, so a reused object gets its full time again.
void PoolObject::OnEnabled() { enableTime_ = Clock::GameTime(); }

void PoolObject::OnFrame() {
  Place().SetPosition(Place().Position() + Vec3::Up * (c_Speed * Clock::FrameTime()));
  if (Clock::GameTime() - enableTime_ <= c_TimeToFree) return;
  if (const Ref<PoolManager> pools = PoolManager::Instance()) pools->FreeInstance("TestPool", Object());
}

}  // namespace game
