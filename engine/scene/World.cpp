#include "engine/scene/World.h"

#include "engine/platform/AppEvents.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/Components.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/Scene.h"

namespace engine {

void World::RunStepCallbacks() { Components::Run(Components::Callback::PhysicsStep); }
void World::RunFrameCallbacks() {
  Components::Run(Components::Callback::Frame);
  Scenes::BeginBuilding();  // restarts the time for building scenes, for the coroutines that run next
}
void World::RunLateCallbacks() { Components::Run(Components::Callback::LateFrame); }

void World::EndFrame() {
  Lifecycle::DestroyDue();
  Scenes::EndFrame();
  FreeMemory();
}

void World::FreeMemory() {
  Lifecycle::FreeDestroyed();
  Scenes::FreeClosed();
}

void World::Pause(bool paused) {
  Lifecycle::TellPause(paused);
  AppEvents::Pause.Raise(paused);
  if (paused) Preferences::EndFrame();  // the system may end the program before the next frame
}
void World::Focus(bool focused) {
  Lifecycle::TellFocus(focused);
  AppEvents::Focus.Raise(focused);
}
void World::Quit() {
  Lifecycle::TellQuit();
  AppEvents::Quit.Raise();
  Scenes::CloseAll();
  FreeMemory();
}

void World::BeginContact(GameObject& object, const Contact& contact) { Lifecycle::TellContactBegin(object, contact); }
void World::EndContact(GameObject& object, const Contact& contact) { Lifecycle::TellContactEnd(object, contact); }
void World::EnterTrigger(GameObject& object, Collider& other) { Lifecycle::TellTriggerEnter(object, other); }

}  // namespace engine
