// What the window's events do to the game. No display is needed.
#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/input/Pointer.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Window.h"

using namespace engine;

namespace {
class WindowTest : public testing::Test {
 protected:
  WindowTest() { Window::Open("test", 200, 400, true); }
  ~WindowTest() override { Window::Close(); }

  static void Happens(Uint8 windowEvent) {
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = windowEvent;
    SDL_PushEvent(&event);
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
};

TEST_F(WindowTest, AFingerLetsGoWhenTheWindowVanishes) {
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

TEST_F(WindowTest, ASecondFingerTakesNothingFromTheFirstWhereNobodyPinches) {
  const auto touch = [](Uint32 type, SDL_FingerID id) {
    SDL_Event event{};
    event.type = type;
    event.tfinger.fingerId = id;
    SDL_PushEvent(&event);
  };
  for (const bool pinches : {false, true}) {
    touch(SDL_FINGERDOWN, 1);
    Mouse(SDL_MOUSEBUTTONDOWN, 50, 100);
    if (pinches) Pointer::Pinched();
    Input::BeginFrame();
    touch(SDL_FINGERDOWN, 2);
    Mouse(SDL_MOUSEMOTION, 60, 100);
    EXPECT_EQ(Pointer::IsHeld(), !pinches);
    for (const SDL_FingerID id : {1, 2}) touch(SDL_FINGERUP, id);
    Mouse(SDL_MOUSEBUTTONUP, 60, 100);
  }
}

TEST_F(WindowTest, PausesOnceUntilItIsSeenAgain) {
  std::string pauses;
  const auto heard = AppEvents::Pause.Add([&](bool paused) { pauses += paused ? "hidden " : "seen "; });
  Happens(SDL_WINDOWEVENT_MINIMIZED);
  Happens(SDL_WINDOWEVENT_HIDDEN);
  EXPECT_TRUE(Window::IsHidden());
  Happens(SDL_WINDOWEVENT_SHOWN);
  Happens(SDL_WINDOWEVENT_MAXIMIZED);  // as it was before
  EXPECT_FALSE(Window::IsHidden());
  AppEvents::Pause.Remove(heard);
  EXPECT_EQ(pauses, "hidden seen ");
}
}  // namespace
