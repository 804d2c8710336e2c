// The effects of window events on the game. Needs no display.
#include <SDL.h>
#include <gtest/gtest.h>

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>

#include "base/MainThread.h"
#include "engine/input/Input.h"
#include "engine/input/Pointer.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/Window.h"

using namespace engine;

namespace {
TEST(WindowDeathTest, OpenNamesTheMissingLibraryWithoutOpenGl) {
  const auto open = [] {
    setenv("__EGL_VENDOR_LIBRARY_DIRS", "/missing", 1);
    try {
      Window::Open("test", 200, 400, true);
    } catch (const std::exception& error) {
      std::fputs(error.what(), stderr);
      std::_Exit(1);
    }
    std::_Exit(0);
  };
  EXPECT_EXIT(open(), testing::ExitedWithCode(1), "^cannot .*EGL");
}

class WindowTest : public testing::Test {
 protected:
  WindowTest() { Window::Open("test", 200, 400, true); }
  ~WindowTest() override { Window::Close(); }

  static void Push(Uint32 type, Uint8 windowEvent = 0) {
    SDL_Event event{};
    event.type = type;
    event.window.event = windowEvent;
    SDL_PushEvent(&event);
  }
  static void Happens(Uint8 windowEvent) {
    Push(SDL_WINDOWEVENT, windowEvent);
    Window::HandleEvents();
    Input::BeginFrame();
  }
  static void Mouse(Uint32 type, int x, int y) {
    SDL_Event event{};
    event.type = type;
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = x;
    event.button.y = y;
    SDL_PushEvent(&event);
    Window::HandleEvents();
    Input::BeginFrame();
  }
  static void Finger(Uint32 type, SDL_FingerID id, float x, float y) {
    SDL_Event event{};
    event.type = type;
    event.tfinger.fingerId = id;
    event.tfinger.x = x / 200;
    event.tfinger.y = y / 400;
    SDL_PushEvent(&event);
    Window::HandleEvents();
    Input::BeginFrame();
  }
};

TEST_F(WindowTest, ATouchIsCancelledWhenTheWindowLosesFocusOrIsHidden) {
  for (const Uint8 event : {SDL_WINDOWEVENT_MINIMIZED, SDL_WINDOWEVENT_FOCUS_LOST}) {
    Mouse(SDL_MOUSEBUTTONDOWN, 50, 100);
    EXPECT_TRUE(Pointer::IsHeld());
    EXPECT_EQ(Pointer::Position(), (base::Vec2{50, 300}));
    Happens(event);
    EXPECT_TRUE(Pointer::WasCancelled());
    EXPECT_FALSE(Pointer::IsHeld());
    EXPECT_EQ(Pointer::Position(), (base::Vec2{50, 300}));
    Happens(SDL_WINDOWEVENT_RESTORED);
  }
}

TEST_F(WindowTest, EachFingerIsATouchUnlessTwoFingersPinch) {
  for (const bool pinches : {false, true}) {
    if (pinches) Pointer::Pinched();
    Finger(SDL_FINGERDOWN, 7, 50, 100);
    if (pinches) Pointer::Pinched();
    Input::BeginFrame();
    Finger(SDL_FINGERDOWN, 3, 150, 100);
    EXPECT_EQ(Pointer::IsHeld(), !pinches);
    Finger(SDL_FINGERMOTION, 7, 75, 100);
    EXPECT_EQ(Pointer::Position(), (base::Vec2{pinches ? 50.0f : 75.0f, 300}));
    EXPECT_EQ(Pointer::Pinched().spread < 1, pinches);
    Finger(SDL_FINGERUP, 3, 150, 100);
    EXPECT_EQ(Pointer::IsHeld(), !pinches);
    Finger(SDL_FINGERUP, 7, 75, 100);
    EXPECT_FALSE(Pointer::IsHeld());
    Input::BeginFrame();
  }
}

TEST_F(WindowTest, ATouchFromBeforeAPinchIsReleased) {
  for (const SDL_FingerID id : {1, 2, 3}) Finger(SDL_FINGERDOWN, id, 50, 100);
  Pointer::Pinched();
  Input::BeginFrame();
  Finger(SDL_FINGERUP, 1, 50, 100);
  EXPECT_TRUE(Pointer::WasReleased());
  for (const SDL_FingerID id : {2, 3}) Finger(SDL_FINGERUP, id, 50, 100);
  EXPECT_FALSE(Pointer::IsHeld());
}

TEST_F(WindowTest, ASecondFingerTakesOverWhenTheFirstIsLifted) {
  Finger(SDL_FINGERDOWN, 1, 50, 100);
  EXPECT_FALSE(Pointer::TookOver());
  Finger(SDL_FINGERDOWN, 2, 150, 100);
  Finger(SDL_FINGERUP, 1, 50, 100);
  EXPECT_TRUE(Pointer::WasReleased());
  Finger(SDL_FINGERMOTION, 2, 150.5f, 100);
  EXPECT_FALSE(Pointer::IsHeld()) << "the second finger has hardly moved, so it must not press yet";
  Finger(SDL_FINGERMOTION, 2, 160, 100);
  EXPECT_TRUE(Pointer::WasPressed() && Pointer::TookOver());
  EXPECT_EQ(Pointer::Position(), (base::Vec2{150, 300}))
      << "the press must begin where the second finger was before it moved";
  Finger(SDL_FINGERUP, 2, 160, 100);
  EXPECT_TRUE(Pointer::WasReleased());
  EXPECT_EQ(Pointer::Position(), (base::Vec2{160, 300}));
}

TEST_F(WindowTest, AFingerAtTheEdgeGivesWayToANewTouch) {
  Finger(SDL_FINGERDOWN, 1, 2, 200);
  Finger(SDL_FINGERDOWN, 2, 100, 200);
  EXPECT_EQ(Pointer::Position(), (base::Vec2{100, 200}));
  for (const SDL_FingerID id : {1, 2}) Finger(SDL_FINGERUP, id, 100, 200);
}

TEST_F(WindowTest, AFingerDoesNotDisturbTheMouse) {
  Mouse(SDL_MOUSEBUTTONDOWN, 50, 100);
  Finger(SDL_FINGERDOWN, 0, 150, 100);
  Finger(SDL_FINGERUP, 0, 150, 100);
  EXPECT_TRUE(Pointer::IsHeld());
  EXPECT_EQ(Pointer::Position(), (base::Vec2{50, 300}));
  Mouse(SDL_MOUSEBUTTONUP, 50, 100);
  EXPECT_TRUE(Pointer::WasReleased());
}

TEST_F(WindowTest, AFingerHeldWhileTheWindowWasHiddenMustTouchAgain) {
  Finger(SDL_FINGERDOWN, 1, 50, 100);
  Happens(SDL_WINDOWEVENT_FOCUS_LOST);
  EXPECT_TRUE(Pointer::WasCancelled());
  Finger(SDL_FINGERMOTION, 1, 60, 100);
  EXPECT_FALSE(Pointer::IsHeld());
  Finger(SDL_FINGERDOWN, 2, 70, 100);  // its own release was never reported
  EXPECT_TRUE(Pointer::WasPressed());
  Finger(SDL_FINGERUP, 2, 70, 100);
  EXPECT_TRUE(Pointer::WasReleased());
}

TEST_F(WindowTest, KeepScreenOnStopsTheScreenSaver) {
  EXPECT_TRUE(SDL_IsScreenSaverEnabled());
  Window::KeepScreenOn();
  EXPECT_FALSE(SDL_IsScreenSaverEnabled());
}

TEST_F(WindowTest, HidingPausesOnceUntilTheWindowIsShown) {
  std::string pauses;
  const auto heard = AppEvents::Pause.Add([&](bool paused) { pauses += paused ? "hidden " : "seen "; });
  Happens(SDL_WINDOWEVENT_MINIMIZED);
  Happens(SDL_WINDOWEVENT_HIDDEN);
  EXPECT_TRUE(Window::IsHidden());
  Happens(SDL_WINDOWEVENT_SHOWN);
  Happens(SDL_WINDOWEVENT_MAXIMIZED);  // no change
  EXPECT_FALSE(Window::IsHidden());
  AppEvents::Pause.Remove(heard);
  EXPECT_EQ(pauses, "hidden seen ");
}

// An iPhone may stop the program after these events, before the program reads them.
TEST_F(WindowTest, PreferencesAreStoredBeforeAPhoneCanStopTheGame) {
  base::MainThread::Adopt();
  std::string pauses;
  const auto heard = AppEvents::Pause.Add([&](bool paused) {
    pauses += paused ? "hidden " : "seen ";
    Preferences::Set("wins", 1);
  });
  Finger(SDL_FINGERDOWN, 1, 50, 100);
  const std::string file = Files::PlayerFolder() + "/preferences";
  const auto size = [&] { return std::filesystem::file_size(file); };
  Preferences::Delete("wins");
  Preferences::EndFrame();
  const std::uintmax_t before = size();
  Push(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_LOST);
  Push(SDL_WINDOWEVENT, SDL_WINDOWEVENT_MINIMIZED);
  for (const Uint32 type : {SDL_APP_WILLENTERBACKGROUND, SDL_APP_DIDENTERBACKGROUND}) Push(type);
  EXPECT_EQ(pauses, "hidden ");
  EXPECT_GT(size(), before);

  for (const Uint32 type : {SDL_APP_WILLENTERFOREGROUND, SDL_APP_DIDENTERFOREGROUND}) Push(type);
  Happens(SDL_WINDOWEVENT_RESTORED);
  EXPECT_FALSE(Pointer::IsHeld());
  EXPECT_EQ(pauses, "hidden seen ");
  AppEvents::Pause.Remove(heard);
  base::MainThread::Abandon();
}
}  // namespace
