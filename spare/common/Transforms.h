#pragma once
#include "game/common/Game.h"

// Functions that change a single coordinate, and functions that destroy all children.
namespace game {

void SetX(Transform& place, float x);  // SetX, SetY and SetZ use world coordinates
void SetY(Transform& place, float y);
void SetZ(Transform& place, float z);
void SetLocalX(Transform& place, float x);
void SetLocalY(Transform& place, float y);
void SetLocalZ(Transform& place, float z);
void SetAnchoredX(Rect& area, float x);
void SetAnchoredY(Rect& area, float y);
void SetLocalRotationZ(Transform& place, float degrees);

void DestroyChildren(Transform& place);           // the children exist until the end of the frame
void DestroyChildrenImmediate(Transform& place);  // destroys them during the call, the last child first

}  // namespace game
