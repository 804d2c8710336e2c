#include "engine/scene/Destroyable.h"

#include "engine/scene/Lifecycle.h"

namespace engine {

void Destroyable::Destroy() {
  if (destroyed_) return;
  destroyed_ = true;
  PrepareDestroy();
  Lifecycle::Free(*this);
}

void Destroyable::DestroyAfter(float seconds) { Lifecycle::DestroyLater(*this, seconds); }

}  // namespace engine
