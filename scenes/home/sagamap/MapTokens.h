#pragma once
#include "engine/render/Mesh.h"

namespace scenes {

// The round stones below levels: one mesh, which each object colours and scales.
enum class MapToken { Done, Current, Locked, Bonus, Boss };
struct TokenLook {
  float width;
  const char *foot, *top;  // colours
};
TokenLook LookOf(MapToken token);
engine::Mesh& TokenMesh();
engine::Mesh& ThornMesh();  // surrounds the token of a boss

engine::Mesh& PadlockMesh();
engine::Mesh& RaceLineMesh(bool isFinish);  // across the path, along X

}  // namespace scenes
