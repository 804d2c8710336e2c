#include "engine/Loop.h"

#include "base/MainThread.h"
#include "base/Routine.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "engine/scene/World.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Interface.h"

namespace engine {
using base::Routines;
using base::Wait;

static void RunSteps() {
  while (Clock::BeginStep()) {
    AppEvents::Step.Raise();
    World::RunStepCallbacks();
    Physics::Step();
    Routines::Run(Wait::Moment::PhysicsStep);
    Clock::EndStep();
  }
}

void Loop::RunFrame(double realSeconds) {
  Clock::BeginFrame(realSeconds);
  Routines::BeginFrame(Clock::GameTime(), Clock::RealTime());
  base::MainThread::RunPosted();

  Input::BeginFrame();
  Interface::HandleTouches();
  RunSteps();
  AppEvents::Frame.Raise();
  World::RunFrameCallbacks();
  Routines::Run(Wait::Moment::Frame);
  Tweens::Run();
  World::RunLateCallbacks();

  Interface::LayOut();
  Graphics::DrawFrame();
  Routines::Run(Wait::Moment::EndOfFrame);
  World::EndFrame();
  Preferences::EndFrame();
}

void Loop::Quit() {
  World::Quit();
  Preferences::Save();
}

}  // namespace engine
