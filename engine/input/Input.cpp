#include "engine/input/Input.h"

#include <utility>

#include "engine/input/Pointer.h"
#include "engine/platform/Clock.h"
#include "engine/ui/Interface.h"

namespace engine {
namespace {
Fingers fingers;
Input::Contact contact;
bool isBack = false, backWaiting = false;
constexpr double doublePress = 0.25;
double backTaken = -doublePress;
std::string typed, typedWaiting;
std::string keys, keysWaiting;
Pointer::Pinch pinch, pinchWaiting;
bool isPinchAsked = false, isPinchAwaited = false;
bool isDragAsked = false, isDragAwaited = false;
std::optional<base::Vec2> rotationRate;
base::Vec2 axes;
}  // namespace

void Input::Report(Touch touch, base::Vec2 pixel, std::int64_t finger) { fingers.Report(touch, pixel, finger); }
const Fingers::Finger* Input::OnUi() { return fingers.OnUi(); }
const Input::Contact& Input::LastContact() { return contact; }
bool Input::DoesOnUiMoveWorld() { return isDragAwaited && OnUi() == &fingers.Playing(); }
void Input::ReportPinch(base::Vec2 center, base::Vec2 moved, float spread) {
  pinchWaiting = {center, pinchWaiting.moved + moved, pinchWaiting.spread * spread};
}
bool Input::IsPinchAwaited() { return isPinchAwaited; }
void Input::ReportBackKey() { backWaiting = true; }
bool Input::WasBackPressed() { return isBack; }
bool Input::TakeBackPress() {
  if (isBack) backTaken = Clock::ForegroundTime();
  return std::exchange(isBack, false);
}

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
  isDragAwaited = std::exchange(isDragAsked, false);
  isBack = std::exchange(backWaiting, false) && Clock::ForegroundTime() >= backTaken + doublePress;
  fingers.BeginFrame();
  for (const Fingers::Finger* const finger : {&fingers.Playing(), fingers.OnUi()}) {
    if (finger && finger->isHeld) contact = {finger->position, Clock::ForegroundTime()};
  }
}

base::Vec2 Pointer::Position() { return fingers.Playing().position; }
bool Pointer::WasPressed() { return fingers.Playing().wasPressed; }
bool Pointer::TookOver() { return fingers.TookOver(); }
bool Pointer::IsHeld() { return fingers.Playing().isHeld; }
bool Pointer::WasReleased() { return fingers.Playing().wasReleased; }
bool Pointer::WasCancelled() { return fingers.Playing().wasCancelled; }
bool Pointer::IsOverUi() { return Interface::TakesTouchAt(Position()); }
void Pointer::AwaitDrag() { isDragAsked = true; }
Pointer::Pinch Pointer::Pinched() {
  isPinchAsked = true;
  return pinch;
}

}  // namespace engine
