#pragma once
#include <string>

#include "engine/render/Mesh.h"

namespace engine {

// Thick letters for the world. They lie on the ground, read along +X, with their top toward +Z. One unit is the size of
// the font; the middle of the text's area is at x = z = 0. The same text returns the same mesh. Letters that the font
// lacks are skipped.
Mesh& LetterMesh(const std::string& text);

}  // namespace engine
