#pragma once
#include <initializer_list>
#include <string>

#include "engine/scene/GameObject.h"
#include "engine/ui/Rect.h"
#include "game/parts/islandcommands/GSUIPanel.h"
#include "game/parts/islandcommands/ObjectActivator.h"

namespace engine {
class Templates;
}

namespace game {
class EventCollectionBar;
class EventNavButton;
class PanelStartController;
}  // namespace game

namespace scenes {

void AddMasterPanels(engine::Rect& panels);  // all panels of the scene, the lowest first
void AddMasterPanelTemplates(engine::Templates& templates);

// ---- one function for each panel ----

void AddShopPanel(engine::Rect& panels);
void AddStartPanel(engine::Rect& panels);
void AddMenuPanel(engine::Rect& panels);
void AddOpponentPanel(engine::Rect& panels);
void AddCloudPanel(engine::Rect& panels);
void AddEventPanels(engine::Rect& panels);  // for the event in which the player collects symbols
// Adds the switch for automatic play to the bottom bar. Also adds states to `play`, which move the switch to its place
// in the lobby or in a round, and hide it elsewhere.
void AddAutoPlay(engine::Rect& bar, game::PanelStartController& start, game::ObjectActivator& play);
void AddEventPopupOnMap(engine::Rect& panels);
void FillEventNavButton(game::EventNavButton& button);
game::EventCollectionBar& AddEventBar(engine::Rect& parent, const engine::Layout& layout);
void AddEventTimer(game::EventCollectionBar& bar);  // also lets a tap on the bar open the event's popup

// A round button with the event's symbol and its time. While the event is locked, a tap opens the
// tooltip. Always add this tooltip, with AddTooltip.
template <class Kind>
Kind& AddEventNavButton(engine::Rect& parent, const engine::Layout& layout) {
  Kind& button = parent.AddPanel("Event", layout).Object().template Add<Kind>();
  FillEventNavButton(button);
  return button;
}
engine::Label& AddTooltip(game::EventNavButton& button, const std::string& text);

// Adds a panel with this name, which fills the screen, and its controller.
template <class Controller>
Controller& AddPanelOf(engine::Rect& panels, const std::string& name) {
  engine::GameObject& object = panels.AddPanel(name, engine::Layout::Fill()).Object();
  auto& controller = object.Add<Controller>();
  object.Add<game::GSUIPanel>().controller = controller;
  return controller;
}

// For a window over the game: springs in when its panel opens, and fades when the panel closes. Its controls ignore
// taps that were meant for the screen before (GuardedGroup).
void ComeAndGo(engine::Rect& window);
// For a button that appears where the player may have just tapped something else: for a moment, the button ignores
// further taps there. The first tap from elsewhere works at once.
void IgnoreRepeatedTaps(engine::Component& button);
// Springs `thing` in each time it is shown. Use the delay `afterSlide` for objects that would cover the shop or the
// island while these slide away.
constexpr float afterSlide = 0.25f;
void SpringIn(engine::Component& thing, float delay = 0);

// Adds an area that fills the parent. If the parent is lower than `height`, the content is laid out for this height and
// shrunk.
engine::Rect& AddTallScreen(engine::Rect& parent, float height = 1920);

// Whether an object is visible in one state of its ObjectActivator.
struct Look {
  const char* name;
  bool isVisible;
};
game::ObjectActivator& AddLooks(engine::Component& thing, std::initializer_list<Look> looks);

}  // namespace scenes
