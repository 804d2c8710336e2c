#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/Task.h"
#include "engine/Loop.h"
#include "engine/platform/Device.h"
#include "engine/platform/Window.h"
#include "engine/render/Graphics.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/TextBlock.h"
#include "game/ui/PopupCatalog.h"
#include "scenes/Authored.h"
#include "scenes/popups/Popups.h"
#include "tests/scenes/popups/LayoutCheck.h"

using namespace engine;

namespace {
struct Screen {
  const char* name;
  int width, height;
  float notch;
};
constexpr Screen screens[] = {{"phone", 540, 960, 0}, {"tall", 540, 1200, 60}, {"tablet", 768, 1024, 0}};

void RunFrames(int count) {
  for (int i = 0; i < count; ++i) {
    base::StepTasks(0.05);
    Loop::RunFrame(1.0 / 30);
  }
}
}  // namespace

// Every popup fits every screen in every language. The pictures are for people.
TEST(Popups, FitTheirScreens) {
  scenes::AddAll();
  const game::PopupCatalog catalog = scenes::Popups();
  for (const Screen& screen : screens) {
    Window::Open("Popups", screen.width, screen.height, true);
    Graphics::Open();
    Device::PretendInsets({.top = screen.notch});
    for (const char* language : {"en", "de", "it", "es", "pt", "ja", "zh", "fr", "ru"}) {
      Device::Pretend(language, true);
      for (const game::PopupDefinition& popup : catalog.popups) {
        SCOPED_TRACE(std::string(screen.name) + " " + language + " " + popup.id);
        GameObject& object = Scenes::Active().AddObject("Test");
        Canvas& canvas = object.Add<Canvas>();
        GameObject& copy = Template::Named(popup.resourcesPath).Copy(canvas.SafeArea().Place());
        const bool isShown = language == std::string("en") || language == std::string("de");
        RunFrames(isShown ? 25 : 2);
        if (isShown) Graphics::SavePicture("/tmp/popup-" + popup.id + "-" + screen.name + "-" + language + ".png");
        EXPECT_THAT(scenes::FindLayoutFaults(copy), testing::IsEmpty());
        object.Destroy();
      }
    }
    Graphics::Close();
    Window::Close();
  }
  EXPECT_EQ(TextBlock::MissingGlyphs(), "");
  Loop::Quit();
}
