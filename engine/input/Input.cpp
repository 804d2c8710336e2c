#include "engine/input/Input.h"

#include <array>
#include <utility>
#include <vector>

#include "engine/input/Pointer.h"
#include "engine/platform/Device.h"
#include "engine/ui/Interface.h"

namespace engine {
namespace {
struct Report {
  Input::Touch touch;
  base::Vec2 pixel;
  std::int64_t finger;
};
std::vector<Report> waiting;
bool isBack = false, backWaiting = false;
std::string typed, typedWaiting;
std::string keys, keysWaiting;
Pointer::Pinch pinch, pinchWaiting;
bool isPinchAsked = false, isPinchAwaited = false;
std::optional<base::Vec2> rotationRate;
base::Vec2 axes;

struct Finger : Input::Finger {
  base::Vec2 rested;  // where it was when the one that played had left
};
std::array<Finger, 5> fingers;  // more of them do nothing
Finger* playing = &fingers[0];  // see Pointer
Finger* tapping = &fingers[0];  // the last one that came down on the interface
bool tookOver = false;          // see Pointer
Finger* changed = nullptr;      // came down, took over or went up in this frame
base::Vec2 movedTo;             // where that one has gone since it came down; shows in the next frame

bool hasLeft = false;         // the finger that played, and nobody has taken its place
Finger* trembling = nullptr;  // took over, but may still only rest: it makes room for a new one

// How far it has gone since, in widths of the screen.
float WayOf(const Finger& finger) { return (finger.position - finger.rested).Length() / Device::ScreenSize().x; }

void ComeDown(Finger& finger) {
  finger.isOnUi = Interface::TakesTouchAt(finger.position);
  if (finger.isOnUi) tapping = &finger;
  const bool makesRoom = playing == trembling && !finger.isOnUi;
  if (playing->isHeld && !playing->isOnUi && !makesRoom) return;
  playing = &finger;
  trembling = nullptr;
}

// Of those that were already down beside the interface, the first one that moves. It comes down where it rested.
void TakeOver() {
  const auto moves = [](const Finger& finger) { return finger.isHeld && !finger.isOnUi && WayOf(finger) > 0.005f; };
  const auto next = std::ranges::find_if(fingers, moves);
  if (next == fingers.end()) return;
  changed = playing = trembling = &*next;
  movedTo = std::exchange(next->position, next->rested);
  next->wasPressed = tookOver = true;
}

// False when the report has to wait for the next frame.
bool Apply(const Report& report) {
  const bool isPress = report.touch == Input::Touch::Press;
  const auto isIt = [&](const Finger& finger) { return finger.isHeld && finger.number == report.finger; };
  auto finger = std::ranges::find_if(fingers, isIt);
  if (finger == fingers.end() && isPress) finger = std::ranges::find(fingers, false, &Finger::isHeld);
  if (finger == fingers.end()) return true;  // one too many, or it is up already
  if (report.touch == Input::Touch::Move) {
    (&*finger == changed ? movedTo : finger->position) = report.pixel;
    return true;
  }
  if (changed) return false;
  changed = &*finger;
  finger->position = movedTo = report.pixel;
  if (isPress) ComeDown(*finger);
  finger->number = report.finger;
  finger->isHeld = finger->wasPressed = isPress;
  finger->wasReleased = !isPress;
  finger->wasCancelled = report.touch == Input::Touch::Cancel;
  return true;
}
}  // namespace

void Input::Report(Touch touch, base::Vec2 pixel, std::int64_t finger) { waiting.push_back({touch, pixel, finger}); }
const Input::Finger* Input::OnUi() {
  return tapping->isOnUi && (tapping->isHeld || tapping->wasReleased) ? tapping : nullptr;
}
void Input::ReportPinch(base::Vec2 center, base::Vec2 moved, float spread) {
  pinchWaiting = {center, pinchWaiting.moved + moved, pinchWaiting.spread * spread};
}
bool Input::IsPinchAwaited() { return isPinchAwaited; }
void Input::ReportBackKey() { backWaiting = true; }
bool Input::WasBackPressed() { return isBack; }
bool Input::TakeBackPress() { return std::exchange(isBack, false); }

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
  isBack = std::exchange(backWaiting, false);
  if (changed == playing && playing->wasReleased && !playing->wasCancelled) {
    hasLeft = true;
    for (auto& finger : fingers) finger.rested = finger.position;
  }
  if (changed) changed->position = movedTo;
  changed = nullptr;
  tookOver = false;
  for (Finger& finger : fingers) finger.wasPressed = finger.wasReleased = finger.wasCancelled = false;
  std::size_t used = 0;
  while (used < waiting.size() && Apply(waiting[used])) ++used;
  waiting.erase(waiting.begin(), waiting.begin() + static_cast<std::ptrdiff_t>(used));
  hasLeft = hasLeft && (!playing->isHeld || playing->isOnUi);
  if (hasLeft && !changed) TakeOver();
  if (trembling && WayOf(*trembling) > 0.04f) trembling = nullptr;
}

base::Vec2 Pointer::Position() { return playing->position; }
bool Pointer::WasPressed() { return playing->wasPressed; }
bool Pointer::TookOver() { return tookOver; }
bool Pointer::IsHeld() { return playing->isHeld; }
bool Pointer::WasReleased() { return playing->wasReleased; }
bool Pointer::WasCancelled() { return playing->wasCancelled; }
bool Pointer::IsOverUi() { return Interface::TakesTouchAt(Position()); }
Pointer::Pinch Pointer::Pinched() {
  isPinchAsked = true;
  return pinch;
}

}  // namespace engine
