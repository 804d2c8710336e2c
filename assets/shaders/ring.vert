// Pieces of rings. Their kinds of like form share the mesh of the longest, and are bent to their own length here.
#define BENDS
#include "surface.vert"
