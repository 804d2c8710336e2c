#include "engine/scene/World.h"

#include "engine/platform/AppEvents.h"

namespace engine {
void World::RunStepCallbacks() {}
void World::RunFrameCallbacks() {}
void World::RunLateCallbacks() {}
void World::EndFrame() {}
void World::Pause(bool paused) { AppEvents::Pause.Raise(paused); }
void World::Focus(bool focused) { AppEvents::Focus.Raise(focused); }
void World::Quit() {}
}  // namespace engine
