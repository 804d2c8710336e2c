#pragma once
#include "engine/render/Mesh.h"

// Builds the meshes of Mesh::Named. Only this folder calls these functions.
namespace engine::shapes {

// Edges of length 1, rounded with the radius `bevel`; each edge has twice `steps` facets.
void FillCube(Mesh& mesh, float bevel, int steps);
void FillSphere(Mesh& mesh);    // of radius 1
void FillCylinder(Mesh& mesh);  // of radius 1 and height 1
// A cylinder with more facets on its +Z side. The renderer turns this side to the camera.
void FillColumn(Mesh& mesh);
void FillQuad(Mesh& mesh);  // 1 x 1, lies flat and faces up

}  // namespace engine::shapes
