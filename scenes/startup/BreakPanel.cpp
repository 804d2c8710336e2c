#include "scenes/startup/BreakPanel.h"

#include "engine/scene/GameObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Emitter.h"
#include "game/flow/UIPanelInsterstitialBreakController.h"
#include "game/kits/Orders.h"
#include "game/master/ui/GSUIEventHandler.h"
#include "scenes/kit/Cover.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

void AddBreakPanel(GameObject& object) {
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetOrder(CanvasOrder::Break);

  Drawing& cover = AddCover(canvas.Area(), "PanelInterstitialBreak");
  cover.Object().SetActive(false);
  Rect& panel = kit::AddPanel(cover.Area(), "Panel", Layout::Center({860, 620}), Say("SHORT_BREAK"), Hue::Lagoon);
  auto& controller = cover.Object().Add<UIPanelInsterstitialBreakController>();
  cover.Object().Add<GSUIPanel>().controller = controller;

  kit::AddPicture(panel, "Icon", Layout::Top({170, 170}, 120), "icons/television");
  controller._timerSlider = kit::AddBar(panel, "Time", Layout::Bottom({700, 84}, 110));
  Rect& rewards = panel.AddPanel("Rewards", Layout::Bottom({760, 250}, 50));
  TextStyle lines = kit::Plain(72);
  lines.wraps = true;
  controller._rewardsText = kit::AddText(rewards, "Text", Layout::Fill(), lines, "", kit::Ink);
  controller._rewardsParent = rewards.Object();
  controller._particles = panel.AddChild<Emitter>("Coins", Layout::Fill());

  object.SetActive(false);  // it begins to listen when it knows to whom
  object.Add<GSUIEventHandler>()._events = &GSEvents::World();
  object.SetActive(true);
}

}  // namespace scenes
