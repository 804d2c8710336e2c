#pragma once
#include "base/Maths.h"
#include "engine/render/Mesh.h"
#include "engine/scene/GameObject.h"

// A small tower for tests: bevelled ring pieces, a trunk, a ball, and the camera of a run.
namespace tower {

// A piece of a ring from +X toward -Z, 3 thick, with its top at 0.
engine::Mesh& MakeArc(float degrees, bool studs);

struct Piece {
  float from, degrees;
  bool isDanger = false;
};
void AddRing(float height, const std::vector<Piece>& pieces);
void AddRings(bool isTopBroken = false);  // five; the top one may fly apart
void AddTrunk();
engine::GameObject& AddBall(float height);
void AddSplat(base::Vec3 at, float size, int shape);
engine::GameObject& AddCamera(float lowestBall);

}  // namespace tower
