#include "scenes/island/panels/MasterPanels.h"

#include <algorithm>

#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "game/island/panels/PanelCloudController.h"
#include "game/parts/widgets/TapGuard.h"
#include "scenes/island/buildings/IslandPanels.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

ObjectActivator& AddLooks(Component& thing, std::initializer_list<Look> looks) {
  auto& activator = thing.Object().Add<ObjectActivator>();
  for (const Look& look : looks) {
    activator.states.push_back({.name = look.name, .target = thing.Object(), .isVisible = look.isVisible});
  }
  return activator;
}

namespace {
class ComesAndGoes : public Component {
 private:
  void OnEnabled() override {
    isSeen_ = false;
    kit::PopIn(*Get<Rect>());
  }
  void OnFrame() override { isSeen_ = true; }
  void OnDisabled() override {
    if (isSeen_) Graphics::Dissolve(0.15f);
  }
  bool isSeen_ = false;
};

class SpringsIn : public Component {
 public:
  float delay = 0;

 private:
  void OnEnabled() override { kit::PopIn(*Get<Rect>(), delay); }
};
}  // namespace

void ComeAndGo(Rect& window) {
  window.Object().Add<GuardedGroup>();
  window.Object().Add<ComesAndGoes>();
}
void IgnoreRepeatedTaps(Component& button) {
  GuardedGroup& guard = button.Object().Add<GuardedGroup>();
  guard.seconds = TapGuard::unexpected;
  guard.rules.reaction = 0;
}
void SpringIn(Component& thing, float delay) { thing.Object().Add<SpringsIn>().delay = delay; }

namespace {
class TallScreen : public Element {
 public:
  Ref<Rect> screen;
  float height = 0;

  void Arranges(Vec2 size) override {
    const float scale = std::min(size.y / height, 1.0f);
    screen->SetSize(size * (1 / std::max(scale, 0.1f)));
    screen->Place().SetScale(scale);
  }

 private:
  void OnEnabled() override { Arranges(Area().Size()); }  // panels need its layout before the first frame
};
}  // namespace

Rect& AddTallScreen(Rect& parent, float height) {
  Rect& place = parent.AddPanel("Screen", Layout::Fill());
  Rect& screen = place.AddPanel("Tall", Layout::Center({1080, height}));
  TallScreen& tall = place.Object().Add<TallScreen>();
  tall.screen = screen;
  tall.height = height;
  return screen;
}

void AddMasterPanels(Rect& panels) {
  AddShopPanel(panels);
  AddStartPanel(panels);
  AddIslandPanels(panels);
  AddMenuPanel(panels);
  AddOpponentPanel(panels);
  AddPanelOf<GSUIPanelController>(panels, "PanelInGame");
  AddEventPanels(panels);
  AddCloudPanel(panels);
}

}  // namespace scenes
