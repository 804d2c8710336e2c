#include "debugger/Debugger.h"

#include "debugger/CheatsManager.h"
#include "debugger/DebugAccessButton.h"
#include "debugger/DebugCanvas.h"
#include "debugger/DebuggerCanvas.h"
#include "debugger/FrameRateCounter.h"
#include "debugger/PanelDebugController.h"
#include "debugger/ScreenShotMaker.h"
#include "debugger/TuningOverrides.h"
#include "debugger/pages/DynamicDifficultyDebug.h"
#include "engine/input/Pointer.h"
#include "engine/platform/Clock.h"
#include "engine/platform/Device.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/common/helpers/Orders.h"

namespace debugger {

namespace {
// Opens the debug screen after five quick taps into the corner.
class HiddenDoor : public Component {
  void OnFrame() override {
    if (!Pointer::WasPressed()) return;
    const Vec2 place = Pointer::Position(), screen = Device::ScreenSize();
    const bool isInCorner = place.x < screen.x * 0.08f && place.y > screen.y - screen.x * 0.08f;
    const bool isSoon = Clock::RealTime() - last_ < 0.6;
    taps_ = !isInCorner ? 0 : isSoon ? taps_ + 1 : 1;
    last_ = Clock::RealTime();
    if (taps_ < 5 || DebuggerCanvas::Instance()->IsOpen()) return;
    taps_ = 0;
    DebuggerCanvas::Instance()->Open();
  }
  int taps_ = 0;
  double last_ = 0;
};

void AddTo(Scene& scene) {
  GameObject& object = scene.AddObject("Debugger");
  object.KeepBetweenScenes();
  object.Add<DebuggerCanvas>();
  object.Add<CheatsManager>();
  std::vector<ScreenShotMaker::Target>& pictures = object.Add<ScreenShotMaker>().targets;
  pictures.insert(pictures.begin(), {"Page", {300, 600}});  // the size of the pictures in the README
  object.Add<HiddenDoor>();
  Canvas& tools = object.AddChild("Level tools").Add<Canvas>();
  tools.SetOrder(CanvasOrder::Popups - 1);
  DebugCanvas::AddTo(tools.SafeArea());
  Canvas& entries = object.AddChild("Debug entries").Add<Canvas>();
  entries.SetOrder(CanvasOrder::Tester - 1);
  FrameRateCounter::AddTo(entries.SafeArea());
  DebugAccessButton::AddTo(entries.SafeArea());
}
}  // namespace

void AddToGame() {
  TuningOverrides::Hook();
  DynamicDifficultyDebug::Hook();
  PanelDebugController::AddTemplate();
  Scenes::SceneLoaded.Add([](Scene& scene) {
    if (scene.Name() == "Startup") AddTo(scene);
  });
}

}  // namespace debugger
