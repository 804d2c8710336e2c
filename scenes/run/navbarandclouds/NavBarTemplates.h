#pragma once
#include "game/common/Game.h"
#include "game/run/navbarandclouds/NavBarCanvasSwitcher.h"

namespace engine {
class Brush;
class Drawing;
class Scenes;
}  // namespace engine

namespace scenes {

// "NavBar": the bar at the bottom of the home screens, and the cloud that covers changes of scenes.
void AddNavBarScene(engine::Scenes& list);
void AddNavBar(engine::GameObject& object, bool everyTab = false);  // only the bar; for `everyTab` see AddTabs

// The tabs of a bar, side by side over the whole of `area`. Tabs.cpp lists the existing screens at its top. `everyTab`
// also adds the tabs without a screen, to look at them.
void AddTabs(engine::Rect& area, game::NavBarCanvasSwitcher::Bar& bar, bool isNewBar, bool everyTab = false);

// A bank of clouds that fills the area and extends beyond its sides.
void PaintCloud(engine::Brush& brush, base::Vec2 size);
// Gives `object` a canvas over all others, with such a bank beside the screen: move it to {0, 0} to cover the screen.
// Touches do not get through it.
engine::Drawing& AddCloudBank(engine::GameObject& object);

}  // namespace scenes
