/*
 * Adds the parts of the second mode that live on the home screen: an introduction, the popup of
 * the symbol event and the event's button. The popups get a canvas and an event handler of their
 * own, and commands reach that handler through GSEvents::World(), to which SendToWorld writes. The
 * button goes into a column that the caller owns and decides by the player's level whether to
 * show.
 */
#include "scenes/island/MasterOnMap.h"

#include "engine/platform/Preferences.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/common/config/Config.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/helpers/Orders.h"
#include "game/common/helpers/PlayerPrefsKeys.h"
#include "game/island/SystemEventHandler.h"
#include "game/island/panels/EventNavButton.h"
#include "game/parts/islandcommands/GSUIEventHandler.h"
#include "game/parts/widgets/TapGuard.h"
#include "scenes/island/panels/MasterPanels.h"
#include "scenes/kit/Cover.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

// ---- the introduction of the mode, shown once ----

static void SendToWorld(const char* channel, const char* action, const char* parameter = "") {
  // Uses the same events object that AddMasterOnMap gives to its handlers; commands sent through
  // another one would not reach them.
  GSEvents::World().TriggerEvent(channel, action, parameter);
}

namespace {
class Introduction : public GSUIPanelController {
 public:
  // The dissolve covers the change on the way in, and Leave starts another on the way out. The
  // parameters aren't needed.
  void Init(const std::vector<std::string>&) override { Graphics::Dissolve(dissolveSeconds); }
  void OnBackKey() override { Leave(); }
  // The one way out for the back key, the close button and the start button. Static, as it uses no
  // state of the panel. The mark that the popup was shown is stored here, on leaving and not on
  // opening. The name sent must match the one in AddIntroduction.
  static void Leave() {
    Graphics::Dissolve(dissolveSeconds);
    Preferences::Set(PlayerPrefsKeys::MASTER_POPUP_SHOWED, 1);
    SendToWorld("UI", "CLOSE", "PopupGeneral");
  }

 private:
  static constexpr float dissolveSeconds = 0.15f;
};
}  // namespace

static void AddIntroduction(Rect& panels) {
  auto& popup = AddPanelOf<Introduction>(panels, "PopupGeneral");
  popup.Get<GSUIPanel>()->HasBack = true;
  popup.Get<GSUIPanel>()->containerType = GSUIPanel::PanelType::PopupModal;
  Rect& panel = kit::AddPanel(*popup.Get<Rect>(), "Panel", Layout::Center({920, 1120}), Say("ISLAND_NEW"), Hue::Lagoon);
  panel.Object().Add<GuardedGroup>();  // opens by itself, on tablets with its button where PLAY is
  Rect& sky = kit::AddShowcase(panel, Layout::Top({804, 556}, 104), Hue::Lagoon);
  kit::AddPicture(sky, "Island", Layout::Center({600, 534}), "sprites/islands/island-a");
  kit::AddText(panel, "Text", Layout::Top({780, 140}, 696), kit::Lines(50), Say("ISLAND_NEW_TEXT"), kit::Soft);
  Button& go = kit::AddButton(panel, "Go", Layout::Bottom({560, 156}, 76), Hue::Mango, Say("START"));
  kit::Breathe(go);
  Button& close = kit::AddCloseButton(panel);
  close.Clicked.Add(&popup, &Introduction::Leave);
  go.Clicked.Add(&popup, [] {
    // Closes the popup first and then asks for the mode, so the mark is stored before the change
    // begins.
    Introduction::Leave();
    SendToWorld("SYSTEM", "MASTER");
  });
}

namespace {
// Blurs the map while the cover darkens, as behind all popups.
class BlursBehind : public Component {
 public:
  Ref<Group> blurred;

 private:
  // Scales the cover's alpha to the range 0 to 1: at half of FADE_VALUE the blur has alpha 0.5, at
  // FADE_VALUE it is full. It runs late in the frame, after the cover's alpha was set for that
  // frame. It reads the Picture on its own object, so it must sit on the cover.
  void OnLateFrame() override { blurred->SetAlpha(Get<Picture>()->Color().a / GSUIEventHandler::FADE_VALUE); }
};
}  // namespace

void AddMasterOnMap(Scene& scene) {
  if (!Config<VortelMasterConfig>().IsMasterEnabled) return;
  GameObject& object = scene.AddObject("Second mode");
  Canvas& canvas = object.Add<Canvas>();
  // Above the navigation bar, so that the cover and the popups hide it as well.
  canvas.SetOrder(CanvasOrder::NavBar + 10);
  Rect& panels = canvas.Area().AddPanel("Panels", Layout::Fill());
  AddIntroduction(panels);
  AddEventPopupOnMap(panels);
  Picture& cover = panels.AddChild<Picture>("BackCover", Layout::Fill());
  cover.SetColor(Color::Hex("2E1C7A").WithAlpha(0));
  cover.SetTakesTouches(true);
  Group& blurred = cover.Area().AddChild<Group>("Blurred", Layout::Fill());
  // This is the cover from the kit, which fills the group whose alpha BlursBehind drives.
  AddCover(blurred.Area(), "Ground");
  cover.Object().Add<BlursBehind>().blurred = blurred;
  auto& handler = object.Add<GSUIEventHandler>();
  // Both handlers must listen to the world's events, which is where the commands of the
  // introduction arrive.
  handler.events = &GSEvents::World();
  handler.panelContainer = panels.Place();
  handler.backCover = cover.Object();
  // Inactive until the handler needs it; an active cover would take the touches of the whole map,
  // even while clear.
  cover.Object().SetActive(false);
  object.Add<SystemEventHandler>().events = &GSEvents::World();
}

// ---- the event's button ----

namespace {
// Sits on the place around the button and not on the button itself: a component on a hidden object
// isn't enabled and could never show it again.
class SeenInReach : public Component {
 public:
  Ref<GameObject> thing;

 private:
  // Checks each time the place is enabled, so a level gained in between counts on the next visit.
  // The unlocking level itself is enough: if it were 10, level 9 would hide the button and level
  // 10 show it, provided that the symbol event is on.
  void OnEnabled() override {
    const int level = Preferences::GetInt(PlayerPrefsKeys::VORTEL_CURRENT_MAX_LEVEL);
    const VortelMasterConfig& config = Config<VortelMasterConfig>();
    thing->SetActive(level >= config.masterUnlockLevel && config.IsSymbolEventEnabled);
  }
};
}  // namespace

void AddEventButtonOnMap(Rect& column) {
  if (!Config<VortelMasterConfig>().IsMasterEnabled) return;
  Rect& place = column.AddPanel("Second mode", Layout::Center({132, 160}));
  auto& button = AddEventNavButton<SagaEventNavButton>(place, Layout::Fill());
  AddTooltip(button, Say("EVENT_LOCKED"));
  // Hidden until the check in SeenInReach decides.
  button.Object().SetActive(false);
  place.Object().Add<SeenInReach>().thing = button.Object();
}

}  // namespace scenes
