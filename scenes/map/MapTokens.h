#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

// The round stones on which the levels stand: one mesh, which each object paints and widens.
enum class MapToken { Done, Current, Locked, Bonus, Boss };
struct TokenLook {
  float width;
  const char *foot, *top;  // colours
};
TokenLook LookOf(MapToken token);
engine::Mesh& TokenMesh();
engine::Mesh& ThornMesh();  // round that of a boss

engine::Mesh& PadlockMesh();
engine::Mesh& RaceLineMesh(bool isFinish);  // across the path, along X

}  // namespace scenes
