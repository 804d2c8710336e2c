#pragma once
#include "engine/ui/Moulded.h"

// What only the second mode paints.
namespace scenes {

void PaintEventBar(engine::Brush& brush, base::Vec2 size, float share);    // of the symbol event
void PaintJackpotBar(engine::Brush& brush, base::Vec2 size, float share);  // framed in gold
void PaintEnergyBar(engine::Brush& brush, base::Vec2 size, float share);   // on the grape tab
void PaintAutoPlay(engine::Brush& brush, base::Vec2 size, float on);       // a button that stays green
void PaintDock(engine::Brush& brush, base::Vec2 size);                     // the ground of the bottom bar
void PaintDockTab(engine::Brush& brush, base::Vec2 size);                  // rises out of it
void PaintPill(engine::Brush& brush, base::Vec2 size);                     // a pale card with round ends

}  // namespace scenes
