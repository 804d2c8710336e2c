#include "engine/input/Input.h"

#include <utility>
#include <vector>

#include "engine/input/Pointer.h"

namespace engine {
namespace {
struct Report {
  Input::Touch touch;
  base::Vec2 pixel;
};
std::vector<Report> waiting;
bool backWaiting = false;
std::string typed, typedWaiting;
std::string keys, keysWaiting;
Pointer::Pinch pinch, pinchWaiting;
bool isPinchAsked = false, isPinchAwaited = false;
std::optional<base::Vec2> rotationRate;
base::Vec2 axes;

struct State {
  base::Vec2 position;
  bool held = false, pressed = false, released = false, cancelled = false, back = false;
} now;

// False when the report has to wait for the next frame: each press and release is seen for a frame.
bool Apply(const Report& report) {
  const bool changes = report.touch != Input::Touch::Move;
  if (changes && (now.pressed || now.released)) return false;
  now.position = report.pixel;
  if (report.touch == Input::Touch::Press) now.pressed = now.held = true;
  if (report.touch == Input::Touch::Release || report.touch == Input::Touch::Cancel) {
    now.released = now.held;
    now.cancelled = report.touch == Input::Touch::Cancel;
    now.held = false;
  }
  return true;
}
}  // namespace

void Input::Report(Touch touch, base::Vec2 pixel) { waiting.push_back({touch, pixel}); }
void Input::ReportPinch(base::Vec2 center, base::Vec2 moved, float spread) {
  pinchWaiting = {center, pinchWaiting.moved + moved, pinchWaiting.spread * spread};
}
bool Input::IsPinchAwaited() { return isPinchAwaited; }
void Input::ReportBackKey() { backWaiting = true; }
bool Input::WasBackPressed() { return now.back; }
bool Input::TakeBackPress() { return std::exchange(now.back, false); }

void Input::ReportText(const std::string& letters) { typedWaiting += letters; }
const std::string& Input::Typed() { return typed; }

void Input::ReportKey(char letter) { keysWaiting += letter; }
bool Input::WasKeyPressed(char letter) { return keys.find(letter) != std::string::npos; }

void Input::ReportRotationRate(base::Vec2 rate) { rotationRate = rate; }
std::optional<base::Vec2> Input::RotationRate() { return rotationRate; }
void Input::ReportAxes(base::Vec2 newAxes) { axes = newAxes; }
base::Vec2 Input::Axes() { return axes; }

void Input::BeginFrame() {
  typed.clear();
  std::swap(typed, typedWaiting);
  keys.clear();
  std::swap(keys, keysWaiting);
  pinch = std::exchange(pinchWaiting, {});
  isPinchAwaited = std::exchange(isPinchAsked, false);
  now.pressed = now.released = now.cancelled = false;
  now.back = std::exchange(backWaiting, false);
  std::size_t used = 0;
  while (used < waiting.size() && Apply(waiting[used])) ++used;
  waiting.erase(waiting.begin(), waiting.begin() + static_cast<std::ptrdiff_t>(used));
}

base::Vec2 Pointer::Position() { return now.position; }
bool Pointer::WasPressed() { return now.pressed; }
bool Pointer::IsHeld() { return now.held; }
bool Pointer::WasReleased() { return now.released; }
bool Pointer::WasCancelled() { return now.cancelled; }
Pointer::Pinch Pointer::Pinched() {
  isPinchAsked = true;
  return pinch;
}

}  // namespace engine
