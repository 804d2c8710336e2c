#pragma once
#include "scenes/Authored.h"

// The tests of this folder share one program, and what authors placed is made known only once.
inline void AddAllOnce() {
  static const bool once = (scenes::AddAll(), true);
  static_cast<void>(once);
}
