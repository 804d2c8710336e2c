#pragma once
#include "game/Game.h"

// Changes of one coordinate, and of what lies below a place.
namespace game {

void SetX(Transform& place, float x);  // in the world
void SetY(Transform& place, float y);
void SetZ(Transform& place, float z);
void SetLocalX(Transform& place, float x);
void SetLocalY(Transform& place, float y);
void SetLocalZ(Transform& place, float z);
void SetAnchoredX(Rect& area, float x);
void SetAnchoredY(Rect& area, float y);
void SetLocalRotationZ(Transform& place, float degrees);

void DestroyChildren(Transform& place);           // at the end of the frame
void DestroyChildrenImmediate(Transform& place);  // the last one first

}  // namespace game
