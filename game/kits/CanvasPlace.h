#pragma once
#include "engine/ui/Rect.h"

namespace engine {
class Camera;
class Label;
}  // namespace engine

namespace game {

// Where the camera sees a point of the world, in canvas units, which are the same for all canvases.
base::Vec2 PointOnCanvas(const engine::Camera& camera, base::Vec3 worldPoint);

// The position at which the area's pivot lies at this point of the canvas.
base::Vec2 PositionAt(const engine::Rect& area, base::Vec2 canvasPoint);

// A point of a label's visible text, also if it was shrunk to fit: from (0, 0), its lower left, to (1, 1).
base::Vec2 PointOfText(const engine::Label& label, base::Vec2 part);

float UnitOf(const engine::Rect& area);  // scale of the area on the canvas; it may be smaller on a low screen

// Moves an area into another one, without changing what is seen. Returns the factor by which its scale has changed.
float MoveInto(engine::Rect& area, engine::Rect& parent);

}  // namespace game
