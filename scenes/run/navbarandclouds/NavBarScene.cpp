#include "engine/platform/States.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/helpers/Orders.h"
#include "game/home/tabs/NavBarButtonsManager.h"
#include "game/home/tabs/NavBarLegacyGenericButton.h"
#include "game/home/tabs/WayOut.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "game/run/flow/SceneLoader.h"
#include "game/run/missions/MissionNavBarButton.h"
#include "game/run/navbarandclouds/NavBarCanvasSwitcher.h"
#include "game/run/navbarandclouds/NavBarManager.h"
#include "scenes/kit/Kit.h"
#include "scenes/run/navbarandclouds/NavBarTemplates.h"

namespace scenes {
using namespace game;

namespace {
constexpr float height = 190;

constexpr float below = 300;  // extends below system controls at the lower edge

void PaintShadow(Brush& brush, Vec2 size) {  // only its upper edge is visible
  Moulded(brush).Shadow({0, size.y - 60}, {size.x, 66}, 0, 26, kit::Ink.WithAlpha(0.4f));
}
void PaintGround(Brush& brush, Vec2 size) {
  PaintShadow(brush, size);
  brush.Box({-60, -below}, size + Vec2{60, 0}, {.bottom = Color::Hex("F2EDFF"), .rounding = 56, .edge = 6});
}
void PaintOldGround(Brush& brush, Vec2 size) {
  PaintShadow(brush, size);
  brush.Box({-600, -below}, size + Vec2{600, 0}, {.top = Hue::Grape.top, .bottom = Hue::Grape.bottom});
}

// Moves the bar up while it fades in.
class Rises : public Component {
  void OnLateFrame() override {
    const Ref<Group> group = Get<Group>();
    group->Area().SetPosition({0, std::round(height * (group->Alpha() - 1))});
  }
};

void AddBar(Rect& screen, const char* name, NavBarCanvasSwitcher::Bar& bar, bool isNew, bool everyTab, float room) {
  Group& group = screen.AddChild<Group>(name, Layout::Fill());
  Rect& area = group.Area().AddPanel("Bar", Layout::Bottom({1080, height}, room));
  group.Object().Add<Rises>();
  Drawing& ground = kit::AddGround(area, isNew ? PaintGround : PaintOldGround);
  // The bar blocks touches on the map. In a level it does not, since a drag may start on the bar.
  const Ref<SceneLoader> flow = SceneLoader::Instance();
  if (flow) flow->OnSagaMapActiveChanged.Add(&ground, &Drawing::SetTakesTouches);
  bar.navBarCanvas = group;
  bar.rectTransform = area;
  AddTabs(area, bar, isNew, everyTab);
  if (!bar.challengeButtonTransform) return;
  GameObject& missions = bar.challengeButtonTransform->Object();
  missions.SetActive(everyTab);
  group.Object().Add<MissionNavBarButton>().challengesButton = missions;
}

void AddCloud(Scene& scene, NavBarManager& manager) {
  GameObject& object = scene.AddObject("Cloud");
  manager.cloudTransition = AddCloudBank(object).Area();
  manager.lateralFade = object.Get<Canvas>();
}

}  // namespace

// Room for a banner below the bar. Banners are shown on the map and before a level.
static float RoomBelowBar() {
  const VTL_BannerTriggerConfig& banner = Config<VTL_BannerTriggerConfig>();
  return banner.sagaMap || banner.gameplayPreStart ? VortelAdsManager::bannerHeight : 0;
}

void AddNavBar(GameObject& object, bool everyTab) {
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetOrder(CanvasOrder::NavBar);
  const float room = RoomBelowBar();
  NavBarCanvasSwitcher& switcher = object.Add<NavBarCanvasSwitcher>();
  switcher.bottomModifierNoBanner = -room;
  switcher.bottomModifierTransparentNavBar = 0;  // the safe area already handles this
  switcher.playButtonBannerOffset = room;
  AddBar(canvas.SafeArea(), "Old bar", switcher.transparentCanvas, false, everyTab, room);
  AddBar(canvas.SafeArea(), "New bar", switcher.transparentCanvas_B, true, everyTab, room);
  object.Add<NavBarButtonsManager>();
  NavBarManager& manager = object.Add<NavBarManager>();
  object.Add<WayOut>();
  manager.canvasSwitcher = switcher;
  manager.missionNavBarButton = switcher.Active().navBarCanvas->Get<MissionNavBarButton>();
  // Hides the bar until the player has reached the map.
  manager.onNavBarShowed.Add(&manager, [bar = manager.canvasSwitcher] {
    bar->Active().rectTransform->Object().SetActive(!SceneLoader::IsWithinSkipSagaMapLevels());
  });
}

static Routine BuildNavBar(Scene& scene) {
  GameObject& object = scene.AddObject("Navigation bar");
  AddNavBar(object);
  AddCloud(scene, *object.Get<NavBarManager>());
  co_return;
}

void AddNavBarScene(Scenes& list) {
  list.Add("NavBar", BuildNavBar);
  States::Add("bar", [] {  // how visible the bar is
    const Ref<NavBarManager> manager = NavBarManager::Instance();
    if (!manager || manager->canvasSwitcher->Top() == 0) return 0.0f;
    const Ref<Group> bar = manager->canvasSwitcher->Active().navBarCanvas;
    return bar->Object().IsActive() ? bar->Alpha() : 0;
  });
  States::Add("tab", [] {  // the tab with the focus
    const Ref<NavBarManager> manager = NavBarManager::Instance();
    if (!manager) return std::string();
    const GameObject& bar = manager->canvasSwitcher->Active().navBarCanvas->Object();
    for (const Ref<NavBarLegacyGenericButton>& tab : bar.FindAllBelow<NavBarLegacyGenericButton>()) {
      const Ref<GameObject> marker = tab->buttonSelectedMarker;
      if (marker && marker->IsActiveInScene()) return tab->Object().FindBelow<Button>()->Object().Name();
    }
    return std::string();
  });
}

}  // namespace scenes
