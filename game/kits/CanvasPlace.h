#pragma once
#include "engine/ui/Rect.h"

namespace engine {
class Camera;
class Label;
}  // namespace engine

namespace game {

// Where the camera sees a point of the world, in units of the canvas, which are the same for all canvases.
base::Vec2 PointOnCanvas(const engine::Camera& camera, base::Vec3 worldPoint);

// The position that an area needs for its pivot to lie at this point of the canvas.
base::Vec2 PositionAt(const engine::Rect& area, base::Vec2 canvasPoint);

// Of a text as it is written, also when it was shrunk to fit its area: from (0, 0), its lower left, to (1, 1).
base::Vec2 PointOfText(const engine::Label& label, base::Vec2 part);

float UnitOf(const engine::Rect& area);  // on the canvas: what lies in it may be drawn smaller, on a low screen

// An area becomes part of another one, and is seen where it was before. Gives the factor by which its scale has
// changed.
float MoveInto(engine::Rect& area, engine::Rect& parent);

}  // namespace game
