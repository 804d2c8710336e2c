#pragma once
#include "engine/ui/Moulded.h"

// Painters that only the second mode needs.
namespace scenes {

void PaintEventBar(engine::Brush& brush, base::Vec2 size, float share);    // for the symbol event
void PaintJackpotBar(engine::Brush& brush, base::Vec2 size, float share);  // with a golden frame
void PaintEnergyBar(engine::Brush& brush, base::Vec2 size, float share);   // translucent, to lie on a PaintDockTab
void PaintAutoPlay(engine::Brush& brush, base::Vec2 size, float on);       // a button, white at `on` = 0, green at 1
void PaintDock(engine::Brush& brush, base::Vec2 size);                     // background of the bottom bar
void PaintDockTab(engine::Brush& brush, base::Vec2 size);                  // rises above the bottom bar
void PaintPill(engine::Brush& brush, base::Vec2 size);                     // a pale card with round ends

}  // namespace scenes
