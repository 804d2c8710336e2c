#pragma once
#include "engine/ui/Rect.h"

namespace engine {
class Camera;
class Label;
}  // namespace engine

namespace game {

// Returns where the camera sees a point of the world, in canvas units from the lower left of the screen. The screen is
// always 1080 of these units wide, even for a canvas that is scaled down.
base::Vec2 PointOnCanvas(const engine::Camera& camera, base::Vec3 worldPoint);

// Returns the position that places the pivot of `area` at this point of the canvas.
base::Vec2 PositionAt(const engine::Rect& area, base::Vec2 canvasPoint);

// Returns where a part of the label's visible text is on the canvas. `part` is (0, 0) for the lower left corner of the
// text, and (1, 1) for the upper right one. Also works for text that was shrunk to fit.
base::Vec2 PointOfText(const engine::Label& label, base::Vec2 part);

// Returns the length of one unit of `area` in canvas units. It is not 1 if the area or a parent is scaled.
float UnitOf(const engine::Rect& area);

// Makes `area` a child of `parent` without a visible change. Returns the factor by which its scale has changed.
float MoveInto(engine::Rect& area, engine::Rect& parent);

}  // namespace game
