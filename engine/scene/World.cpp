#include "engine/scene/World.h"

#include "engine/platform/AppEvents.h"
#include "engine/scene/Components.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"

namespace engine {

void World::RunStepCallbacks() { Components::Run(Components::Callback::PhysicsStep); }
void World::RunFrameCallbacks() { Components::Run(Components::Callback::Frame); }
void World::RunLateCallbacks() { Components::Run(Components::Callback::LateFrame); }

void World::EndFrame() {
  Lifecycle::DestroyDue();
  Lifecycle::FreeDestroyed();
}

void World::Pause(bool paused) { AppEvents::Pause.Raise(paused); }
void World::Focus(bool focused) { AppEvents::Focus.Raise(focused); }
void World::Quit() {}

}  // namespace engine
