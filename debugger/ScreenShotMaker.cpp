#include "debugger/ScreenShotMaker.h"

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/ui/Interface.h"
#include "game/kits/GamePause.h"
#include "game/kits/PlayerPrefsKeys.h"

namespace debugger {

Routine ScreenShotMaker::MakeScreenShots() {
  while (isTaking_) co_await NextFrame();
  isTaking_ = true;
  n = Preferences::GetInt(PlayerPrefsKeys::VORTEL_SCREENSHOT_NUMBER, n) + 1;
  Preferences::Set(PlayerPrefsKeys::VORTEL_SCREENSHOT_NUMBER, n);
  GamePause::Hold(GamePause::Reason::Tester);  // all of them show the same moment
  Interface::SetShown(false);
  std::string path;
  bool areSaved = true;
  for (const Target& target : targets) {
    Window::SetPictureSize(target.size);
    co_await EndOfFrame();  // the camera has seen the new shape by then
    co_await EndOfFrame();
    path = Format("{}/{}_{}.png", Files::PlayerFolder(), target.name, n);
    areSaved &= Graphics::SavePicture(path);
  }
  Finish();
  if (areSaved) LogInfo("Screenshots saved to: {}", path);
}

void ScreenShotMaker::Finish() {
  if (!std::exchange(isTaking_, false)) return;
  Window::SetPictureSize({});
  Interface::SetShown(true);
  GamePause::Release(GamePause::Reason::Tester);
}

}  // namespace debugger
