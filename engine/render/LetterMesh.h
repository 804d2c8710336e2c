#pragma once
#include <string>

#include "engine/render/Mesh.h"

namespace engine {

// Thick letters for things in the world: they lie on the ground, read along +X, with their top toward +Z. One unit is
// the size of the font; the middle of the text is at 0. The same text gives the same mesh.
// What the font does not have is left out.
Mesh& LetterMesh(const std::string& text);

}  // namespace engine
