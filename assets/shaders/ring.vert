// Pieces of rings. Pieces of similar form share the longest mesh, which is bent to the length of each here.
#define BENDS
#include "surface.vert"
