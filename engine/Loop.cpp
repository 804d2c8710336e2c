#include "engine/Loop.h"

#include <algorithm>

#include "base/MainThread.h"
#include "base/Routine.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/Stopwatch.h"
#include "engine/render/Graphics.h"
#include "engine/scene/World.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Interface.h"

namespace engine {
using base::Routines;
using base::Wait;
using Phase = Stopwatch::Phase;

// Seconds. If more time has passed, the game was in the background. Its clocks do not count that time.
static constexpr double longestFrame = 1;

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
  Stopwatch::BeginFrame();
  Clock::BeginFrame(std::min(realSeconds, longestFrame));
  Routines::BeginFrame(Clock::GameTime(), Clock::RealTime());
  base::MainThread::RunPosted();

  Stopwatch::Enter(Phase::Interface);
  Input::BeginFrame();
  Interface::HandleTouches();
  Stopwatch::Enter(Phase::Physics);
  RunSteps();
  Stopwatch::Enter(Phase::Callbacks);
  AppEvents::Frame.Raise();
  World::RunFrameCallbacks();
  Stopwatch::Enter(Phase::Routines);
  Routines::Run(Wait::Moment::Frame);
  Tweens::Run();
  Stopwatch::Enter(Phase::Callbacks);
  AppEvents::LateFrame.Raise();
  World::RunLateCallbacks();

  Stopwatch::Enter(Phase::Interface);
  Interface::LayOut();
  Stopwatch::Enter(Phase::DrawList);
  Graphics::DrawFrame();
  Stopwatch::Enter(Phase::Rest);
  Routines::Run(Wait::Moment::EndOfFrame);
  World::EndFrame();
  Preferences::EndFrame();
  Stopwatch::EndFrame();
}

void Loop::WorkHidden() {
  base::MainThread::RunPosted();
  Preferences::EndFrame();  // includes the changes that other threads made
}

void Loop::Quit() {
  World::Quit();
  Preferences::Save();
}

}  // namespace engine
