#include "engine/platform/Window.h"

#include <SDL.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <future>
#include <map>
#include <stdexcept>
#include <utility>

#include "base/MainThread.h"
#include "engine/input/Input.h"
#include "engine/platform/AppEvents.h"
#include "engine/scene/World.h"

namespace engine {
namespace {
SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
int contexts = 0;
std::future<void> driver;  // loads the driver of the graphics card
bool hidden = false;
double pictureTime = 1.0 / 60;
std::optional<base::Vec2> mouse;                    // position while the button is down
constexpr std::int64_t mouseNumber = INT64_MIN;     // the mouse's number as a finger; a phone counts its fingers from 0
std::optional<base::Vec2> pictureSize;              // null: the size of the window
bool fillsRoom = true;                              // false: the game's picture may be narrower than the window
int pretendedWidth = 1080, pretendedHeight = 1920;  // the size for the layout while no window is open

[[noreturn]] void Fail(const char* what) { throw std::runtime_error(std::string(what) + ": " + SDL_GetError()); }

base::Vec2 ToPixel(float x, float y) {
  int width = 0, height = 0;
  SDL_GetWindowSize(window, &width, &height);
  const base::Vec2 room = Window::Room(), side = (room - Window::Size()) * 0.5f;
  return {x * room.x / static_cast<float>(width) - side.x, room.y - y * room.y / static_cast<float>(height) - side.y};
}

bool isWriting = false;

void HandleArrows() {
  const Uint8* const down = SDL_GetKeyboardState(nullptr);
  const auto axis = [down](int less, int more) { return static_cast<float>(down[more] - down[less]); };
  Input::ReportAxes({axis(SDL_SCANCODE_LEFT, SDL_SCANCODE_RIGHT), axis(SDL_SCANCODE_DOWN, SDL_SCANCODE_UP)});
}

SDL_Sensor* gyroscope = nullptr;

// Phones have a gyroscope. It is polled in each frame: its events would end every rest.
void OpenGyroscope() {
  SDL_EventState(SDL_SENSORUPDATE, SDL_IGNORE);
  if (SDL_InitSubSystem(SDL_INIT_SENSOR) != 0) return;
  for (int i = 0; i < SDL_NumSensors() && !gyroscope; ++i) {
    if (SDL_SensorGetDeviceType(i) == SDL_SENSOR_GYRO) gyroscope = SDL_SensorOpen(i);
  }
}

void AskGyroscope() {
  if (!gyroscope) return;
  std::array<float, 3> rate{};
  SDL_SensorUpdate();
  if (SDL_SensorGetData(gyroscope, rate.data(), rate.size()) == 0) Input::ReportRotationRate({rate[0], rate[1]});
}

void HandleKey(SDL_Keycode key, bool isRepeated) {
  const bool isBack = key == SDLK_AC_BACK || key == SDLK_ESCAPE;
  if (isBack && !isRepeated) Input::ReportBackKey();  // holding the key closes only one thing
  if (key >= SDLK_a && key <= SDLK_z && !isWriting) Input::ReportKey(static_cast<char>(key));
  if (key == SDLK_BACKSPACE) Input::ReportText("\b");
  if (key == SDLK_RETURN || key == SDLK_KP_ENTER) Input::ReportText("\n");
}

void HandleMouse(Input::Touch touch, Sint32 x, Sint32 y) {
  if (touch != Input::Touch::Press && !mouse) return;
  mouse = ToPixel(static_cast<float>(x), static_cast<float>(y));
  Input::Report(touch, *mouse, mouseNumber);
  if (touch == Input::Touch::Release) mouse.reset();
}

// Reports each finger as a touch, unless two fingers pinch. A pinch begins with the second finger, if the game awaits
// pinches, and lasts until all fingers are up.
struct TouchScreen {
  std::map<SDL_FingerID, base::Vec2> down;
  bool pinches = false;

  struct Reach {
    base::Vec2 center;
    float length = 0;
  };
  Reach Now() const {
    if (down.empty()) return {};
    const base::Vec2 first = down.begin()->second, last = down.rbegin()->second;
    return {(first + last) * 0.5f, (last - first).Length()};
  }
  void Cancel() const {
    for (const auto& [id, place] : down) Input::Report(Input::Touch::Cancel, place, id);
  }
  void Handle(Input::Touch touch, const SDL_TouchFingerEvent& event) {
    if (touch != Input::Touch::Press && !down.contains(event.fingerId)) return;  // the touch was cancelled
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    const base::Vec2 place = ToPixel(event.x * static_cast<float>(width), event.y * static_cast<float>(height));
    const Reach before = Now();
    const bool isUp = touch == Input::Touch::Release;
    down[event.fingerId] = place;
    if (isUp) down.erase(event.fingerId);
    const bool begins = !isUp && down.size() >= 2 && !pinches && Input::IsPinchAwaited();
    if (begins) Cancel();
    if (begins || pinches) {
      if (touch == Input::Touch::Move) Pinch(before);
      pinches = !down.empty();
    } else {
      Input::Report(touch, place, event.fingerId);
    }
  }
  void Pinch(const Reach& before) const {
    const Reach now = Now();
    constexpr float shortest = 20;  // pixels; closer fingers are too inexact
    const bool isSpread = std::min(now.length, before.length) > shortest;
    Input::ReportPinch(now.center, now.center - before.center, isSpread ? now.length / before.length : 1);
  }
} touchScreen;

// Cancels all touches. Fingers that are down are ignored until they press again.
void LetGo() {
  if (mouse) Input::Report(Input::Touch::Cancel, *mouse, mouseNumber);
  mouse.reset();
  touchScreen.Cancel();
  touchScreen = {};
}

void HandleWheel(const SDL_MouseWheelEvent& event) {
  constexpr float step = 1.15f;
  int x = 0, y = 0;
  SDL_GetMouseState(&x, &y);
  Input::ReportPinch(ToPixel(static_cast<float>(x), static_cast<float>(y)), {}, std::pow(step, event.preciseY));
}

void SetHidden(bool isHidden) {
  if (std::exchange(hidden, isHidden) != isHidden) World::Pause(isHidden);
}

// SDL calls this while it collects events. An iPhone may stop or end the program as soon as this function returns,
// before HandleEvents reads the event. So the game stores everything here.
int HandleLeaving(void*, SDL_Event* event) {
  const bool isLeaving = event->type == SDL_APP_WILLENTERBACKGROUND || event->type == SDL_APP_TERMINATING;
  if (!isLeaving || !base::MainThread::IsCurrent()) return 0;  // Android reports its end on another thread
  LetGo();
  SetHidden(true);
  return 0;
}

// Not every system blocks for several refreshes, so the frame loop waits, too.
void FollowScreen() {
  SDL_DisplayMode mode;
  const bool isKnown = SDL_GetCurrentDisplayMode(std::max(SDL_GetWindowDisplayIndex(window), 0), &mode) == 0;
  const int rate = isKnown && mode.refresh_rate > 0 ? mode.refresh_rate : 60;
  pictureTime = Window::PictureTimeAt(rate);
  SDL_GL_SetSwapInterval(static_cast<int>(std::lround(pictureTime * rate)));
}

void HandleWindow(const SDL_WindowEvent& event) {
  switch (event.event) {
    case SDL_WINDOWEVENT_DISPLAY_CHANGED:
      return FollowScreen();
    case SDL_WINDOWEVENT_FOCUS_LOST:
      LetGo();
      return World::Focus(false);
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      if (!fillsRoom) FollowScreen();  // a phone's battery saver may have changed the refresh rate
      return World::Focus(true);
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
      LetGo();
      return SetHidden(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_SHOWN:
      return SetHidden(false);
  }
}

// Reduces the size until the window fits on the screen with its title bar.
void FitInto(const SDL_Rect& screen, int& width, int& height) {
  constexpr int titleBar = 48;
  const int highest = screen.h - titleBar;
  if (height <= highest) return;
  width = width * highest / height;
  height = highest;
}
}  // namespace

static bool IsOnAndroid() { return std::string(SDL_GetPlatform()) == "Android"; }

static void SetHints() {
  // Touches do not count as mouse events, nor the mouse as touches.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  // The game stays upright, however the phone is held. Android would turn it upside down even if the player has locked
  // the rotation; iPads do so only if it is not locked.
  SDL_SetHint(SDL_HINT_ORIENTATIONS, IsOnAndroid() ? "Portrait" : "Portrait PortraitUpsideDown");
  // On iPhones, silent mode mutes the game, and the player's own music continues at full volume.
  SDL_SetHint(SDL_HINT_AUDIO_CATEGORY, "AVAudioSessionCategoryAmbient");
  // On Android, the back key reaches the game, and the program runs on for a while in the background.
  SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
  SDL_SetHint(SDL_HINT_ANDROID_BLOCK_ON_PAUSE, "0");
  SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");  // the screen may turn off until KeepScreenOn is called
  SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");      // with GLX, the program would end if there is no OpenGL
}

void Window::Prepare(bool offScreen) {
  if (offScreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  SetHints();
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail("cannot start the video system");
  const std::string system = SDL_GetCurrentVideoDriver();
  if (!offScreen && (system == "offscreen" || system == "dummy")) throw std::runtime_error("there is no display");
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  for (const SDL_GLattr part : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE}) SDL_GL_SetAttribute(part, 8);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 16);
  // A failure is reported when the window opens.
  driver = std::async(std::launch::async, [] { SDL_GL_LoadLibrary(nullptr); });
}

bool Window::IsPrepared() { return driver.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }

void Window::Open(const std::string& title, int width, int height, bool offScreen) {
  if (!driver.valid()) Prepare(offScreen);
  driver.get();
  fillsRoom = offScreen;
  if (!offScreen) {
    SDL_Rect screen;
    if (SDL_GetDisplayUsableBounds(0, &screen) == 0) FitInto(screen, width, height);
  }
  const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | (offScreen ? 0u : SDL_WINDOW_RESIZABLE);
  window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
  if (!window) Fail("cannot open a window with OpenGL ES 3");
  context = SDL_GL_CreateContext(window);
  if (!context) Fail("OpenGL ES 3 is not available");
  ++contexts;
  offScreen ? static_cast<void>(SDL_GL_SetSwapInterval(0)) : FollowScreen();
  if (!offScreen) OpenGyroscope();
  SDL_AddEventWatch(HandleLeaving, nullptr);
}

double Window::PictureTimeAt(double refreshRate) {
  constexpr double rounded = 1;  // some screens with 59.9 Hz report 59
  return std::max(std::floor((refreshRate + rounded) / 60), 1.0) / refreshRate;
}
double Window::PictureTime() { return pictureTime; }

bool Window::IsOpen() { return context != nullptr; }
int Window::Context() { return contexts; }

void Window::LoseContext() {
  SDL_GL_DeleteContext(context);
  SDL_GL_CreateContext(window);
  SDL_Event event{.type = SDL_RENDER_DEVICE_RESET};
  SDL_PushEvent(&event);
  HandleEvents();
}

void Window::Close() {
  SDL_DelEventWatch(HandleLeaving, nullptr);
  if (context) SDL_GL_DeleteContext(context);
  if (window) SDL_DestroyWindow(window);
  context = nullptr;
  window = nullptr;
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

base::Vec2 Window::Room() {
  int width = pretendedWidth, height = pretendedHeight;
  if (window) SDL_GL_GetDrawableSize(window, &width, &height);
  return {static_cast<float>(width), static_cast<float>(height)};
}

base::Vec2 Window::Size() {
  if (pictureSize) return *pictureSize;
  const base::Vec2 room = Room();
  return {fillsRoom ? room.x : std::min(room.x, std::round(room.y * widest)), room.y};
}

void Window::SetPictureSize(std::optional<base::Vec2> size) { pictureSize = size; }

void Window::Pretend(int width, int height) {
  pretendedWidth = width;
  pretendedHeight = height;
}

void Window::KeepScreenOn() { SDL_DisableScreenSaver(); }

void Window::PutAway() {
  if (window && IsOnAndroid()) SDL_MinimizeWindow(window);
}

bool Window::IsHidden() { return hidden; }

// Polls for events. On phones, SDL_WaitEventTimeout polls a thousand times a second, which keeps the processor awake.
bool Window::WaitForEvents(double seconds) {
  const Uint64 pause = hidden ? 100 : 16;  // milliseconds between two polls
  const Uint64 end = SDL_GetTicks64() + static_cast<Uint64>(seconds * 1000);
  for (;;) {
    SDL_PumpEvents();
    if (SDL_HasEvents(SDL_FIRSTEVENT, SDL_LASTEVENT)) return true;
    const Uint64 now = SDL_GetTicks64();
    if (now >= end) return false;
    SDL_Delay(static_cast<Uint32>(std::min(end - now, pause)));
  }
}

bool Window::HandleEvents() {
  AskGyroscope();
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    if (event.type == SDL_QUIT) return false;
    if (event.type == SDL_APP_LOWMEMORY) AppEvents::LowMemory.Raise();
    if (event.type == SDL_RENDER_DEVICE_RESET) {  // Android has deleted all data on the graphics card
      context = SDL_GL_GetCurrentContext();
      ++contexts;
    }
    if (event.type == SDL_WINDOWEVENT) HandleWindow(event.window);
    if (event.type == SDL_KEYDOWN) HandleKey(event.key.keysym.sym, event.key.repeat != 0);
    if (event.type == SDL_KEYDOWN || event.type == SDL_KEYUP) HandleArrows();
    if (event.type == SDL_TEXTINPUT) Input::ReportText(event.text.text);
    if (event.type == SDL_FINGERDOWN) touchScreen.Handle(Input::Touch::Press, event.tfinger);
    if (event.type == SDL_FINGERMOTION) touchScreen.Handle(Input::Touch::Move, event.tfinger);
    if (event.type == SDL_FINGERUP) touchScreen.Handle(Input::Touch::Release, event.tfinger);
    if (event.type == SDL_MOUSEWHEEL) HandleWheel(event.wheel);
    if (event.type == SDL_MOUSEBUTTONDOWN && event.button.button == SDL_BUTTON_LEFT) {
      HandleMouse(Input::Touch::Press, event.button.x, event.button.y);
    }
    if (event.type == SDL_MOUSEMOTION) HandleMouse(Input::Touch::Move, event.motion.x, event.motion.y);
    if (event.type == SDL_MOUSEBUTTONUP && event.button.button == SDL_BUTTON_LEFT) {
      HandleMouse(Input::Touch::Release, event.button.x, event.button.y);
    }
  }
  return true;
}

void Window::ShowKeyboard(bool show) {
  isWriting = show;
  if (!window) return;
  if (show) {
    SDL_StartTextInput();
  } else {
    SDL_StopTextInput();
  }
}

// False after the player has closed the keyboard: that ends the text input.
bool Window::HasKeyboard() { return isWriting && (!window || SDL_IsTextInputActive()); }

bool Window::HasScreenKeyboard() { return !window || SDL_HasScreenKeyboardSupport(); }

void Window::ShowPicture() {
  if (window) SDL_GL_SwapWindow(window);
}

}  // namespace engine
