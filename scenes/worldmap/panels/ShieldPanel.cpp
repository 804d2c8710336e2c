/*
 * Builds the strip with the player's three shields and the countdown below them, and sends its
 * ShieldClick to the map controller. The strip then follows the simulation: each event makes it
 * read the local player's shields again, so no count is kept here. Without a simulation the strip
 * is built but disabled, and subscribes to nothing.
 */
#include "scenes/worldmap/panels/ShieldPanel.h"

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Button.h"
#include "engine/ui/Group.h"
#include "engine/ui/Picture.h"
#include "game/config/Config.h"
#include "game/config/WorldConfigs.h"
#include "game/meta/worldmap/WorldV3MapController.h"
#include "game/meta/worldmap/WorldV3ShieldCollectionPanelView.h"
#include "game/meta/worldmap/WorldV3SimulationController.h"
#include "scenes/worldmap/panels/PanelPieces.h"

namespace scenes {
using namespace game;

static void AddShield(WorldV3ShieldCollectionPanelView& panel, Rect& row, float x) {
  Rect& area = row.AddPanel("Shield", Layout::Center({64, 64}, {x, 4}));
  WorldV3ShieldHudView& shield = area.Object().Add<WorldV3ShieldHudView>();
  shield.shieldBackground = kit::AddPicture(area, "Missing", Layout::Fill(6), "glyphs/shield");
  shield.shieldBackground->SetTint(Color::Hex("BDB2E6"));
  shield.shieldFill = kit::AddPicture(area, "There", Layout::Fill(), "icons/shield");
  panel.shieldViews.emplace_back(shield);
}

WorldV3ShieldCollectionPanelView& AddShieldPanel(Rect& area, WorldV3MapController& map) {
  constexpr Vec2 size{256, 100};
  Rect& place = area.AddPanel("Shields", Layout::TopLeft({size.x, 180}, {36, 336}));
  WorldV3ShieldCollectionPanelView& panel = place.Object().Add<WorldV3ShieldCollectionPanelView>();
  panel.posXOut = place.Position().x;
  // The hidden position. 400 is more than the margin of 36 and the width of 256 together, so the
  // whole strip leaves the area on the left.
  panel.posXIn = panel.posXOut - 400;

  Group& next = place.AddChild<Group>("Next", Layout::Fill());
  next.SetBlocksTouches(false);
  panel.newShieldContainer = next;
  panel.countdownText =
      AddPill(next.Area(), "Time", Layout::TopLeft({236, 66}, {10, 108}), Hue::Grape, "icons/shield!");

  panel.shieldButton = kit::AddButton(place, "Activity log", Layout::TopLeft(size, {0, 0}), Hue::Milk, "");
  panel.shieldContainer = panel.shieldButton->Area();
  panel.shieldContainerHigh = panel.shieldContainerMid = panel.shieldContainer->Position().y;
  // Shields 64 wide at steps of 72 leave gaps of 8 and take 208 of the button's 256.
  for (const float x : {-72.0f, 0.0f, 72.0f}) AddShield(panel, *panel.shieldContainer, x);

  panel.ShieldClick.Add(&map, &WorldV3MapController::OnShieldClicked);
  const auto world = WorldV3SimulationController::Instance();
  panel.SetEnabled(world && Config<WorldV3Config>().isOpponentEnabled);
  if (!world) return panel;
  const auto showAll = [&panel, world] { panel.SetShields(world->LocalPlayer().shields, true); };
  // The events tell only of later changes, so the first state is set by hand.
  showAll();
  world->Change.Add(&panel, showAll);
  // Passes false where showAll passes true, so the view can tell a shield that came back from a
  // plain refresh.
  world->ShieldReplenish.Add(&panel, [&panel, world] { panel.SetShields(world->LocalPlayer().shields, false); });
  return panel;
}

}  // namespace scenes
