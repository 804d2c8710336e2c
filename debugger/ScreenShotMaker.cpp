#include "debugger/ScreenShotMaker.h"

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/ui/Interface.h"
#include "game/common/helpers/GamePause.h"
#include "game/common/helpers/PlayerPrefsKeys.h"

namespace debugger {

namespace {
bool isTaking = false;

// Pauses the game and hides the interface during its lifetime.
struct Sitting {
  Sitting() {
    isTaking = true;
    GamePause::Hold(GamePause::Reason::Pictures);  // so that all pictures show the same moment
    Interface::SetShown(false);
  }
  ~Sitting() {
    Window::SetPictureSize({});
    Interface::SetShown(true);
    GamePause::Release(GamePause::Reason::Pictures);
    isTaking = false;
  }
  Sitting(const Sitting&) = delete;
};
}  // namespace

Routine ScreenShotMaker::MakeScreenShots() {
  const Ref<ScreenShotMaker> self = *this;  // may be destroyed during a wait
  // The picture would show a dissolve.
  while (isTaking || Graphics::IsDissolving()) co_await NextFrame();
  if (!self) co_return;
  n = Preferences::GetInt(PlayerPrefsKeys::VORTEL_SCREENSHOT_NUMBER, n) + 1;
  Preferences::Set(PlayerPrefsKeys::VORTEL_SCREENSHOT_NUMBER, n);
  const int number = n;
  const std::vector<Target> wanted = targets;
  std::string path;
  bool areSaved = true;
  std::optional<Sitting> sitting(std::in_place);
  for (const Target& target : wanted) {
    Window::SetPictureSize(target.size);
    co_await EndOfFrame();  // until the camera uses the new shape
    co_await EndOfFrame();
    path = Format("{}/{}_{}.png", Files::PlayerFolder(), target.name, number);
    areSaved &= Graphics::SavePicture(path);
  }
  sitting.reset();
  if (areSaved) LogInfo("Screenshots saved to: {}", path);
}

}  // namespace debugger
