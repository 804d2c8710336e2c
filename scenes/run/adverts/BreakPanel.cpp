#include "engine/scene/GameObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Emitter.h"
#include "game/common/helpers/Orders.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/run/adverts/UIPanelInsterstitialBreakController.h"
#include "scenes/kit/Cover.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/adverts/AdvertTemplates.h"

namespace scenes {
using namespace game;

void AddBreakPanel(GameObject& object) {
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetOrder(CanvasOrder::Break);

  Drawing& cover = AddCover(canvas.Area(), "PanelInterstitialBreak");
  cover.Object().SetActive(false);
  Rect& panel = kit::AddPanel(cover.Area(), "Panel", Layout::Center({900, 850}), Say("SHORT_BREAK"), Hue::Lagoon);
  auto& controller = cover.Object().Add<UIPanelInsterstitialBreakController>();
  cover.Object().Add<GSUIPanel>().controller = controller;

  Rect& stage = kit::AddShowcase(panel, Layout::Top({784, 390}, 104), Hue::Lagoon);
  kit::AddPicture(stage, "Icon", Layout::Center({300, 300}), "icons/television!");
  controller.timerSlider = kit::AddBar(panel, "Time", Layout::Bottom({700, 84}, 142));
  TextStyle gold = kit::Gold(88);
  gold.wraps = true;
  Rect& rewards = kit::AddRow(panel, "Rewards", Layout::Bottom({784, 240}, 64), Hue::Mango);
  controller.rewardsText = kit::AddText(rewards, "Text", Layout::Fill(20), gold, "", kit::GoldTop);
  controller.rewardsParent = rewards.Object();
  controller.particles = panel.AddChild<Emitter>("Coins", Layout::Fill());

  object.SetActive(false);  // activated once its events are set
  object.Add<GSUIEventHandler>().events = &GSEvents::World();
  object.SetActive(true);
}

}  // namespace scenes
