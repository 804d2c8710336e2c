#include "engine/platform/Clock.h"

#include <algorithm>
#include <utility>

namespace engine {
namespace {
constexpr double longestFrame = 1.0 / 3;
constexpr float smoothing = 0.2f;

struct State {
  double gameTime = 0, realTime = 0, stoodStill = 0;
  long long steps = 0;
  float frame = 0, realFrame = 0, smoothed = 1.0f / 60;
  float scale = 1;
  bool inStep = false;
  bool paused = false;
  bool rests = false, hasRested = false;
} state;
}  // namespace

float Clock::FrameTime() { return state.frame; }
float Clock::SmoothedFrameTime() { return state.smoothed; }
float Clock::RealFrameTime() { return state.realFrame; }
bool Clock::HasRested() { return state.hasRested; }
void Clock::Rest() { state.rests = true; }
double Clock::GameTime() { return state.gameTime; }
double Clock::RealTime() { return state.realTime; }
double Clock::ForegroundTime() { return state.realTime + state.stoodStill; }
void Clock::StandStill(double seconds) { state.stoodStill += seconds; }
double Clock::StepStart() { return static_cast<double>(state.steps) * 0.02; }
bool Clock::IsInStep() { return state.inStep; }
float Clock::TimeScale() { return state.scale; }
void Clock::SetTimeScale(float scale) { state.scale = std::max(scale, 0.0f); }
bool Clock::IsPaused() { return state.paused; }
void Clock::SetPaused(bool paused) { state.paused = paused; }

void Clock::BeginFrame(double realSeconds) {
  state.hasRested = std::exchange(state.rests, false);
  state.realTime += realSeconds;
  state.realFrame = static_cast<float>(realSeconds);
  const double game = state.paused ? 0 : std::min(realSeconds, longestFrame) * state.scale;
  state.gameTime += game;
  state.frame = static_cast<float>(game);
  state.smoothed += (state.frame - state.smoothed) * smoothing;
}

bool Clock::BeginStep() {
  if (static_cast<double>(state.steps + 1) * 0.02 > state.gameTime) return false;
  ++state.steps;
  state.inStep = true;
  return true;
}
void Clock::EndStep() { state.inStep = false; }

}  // namespace engine
