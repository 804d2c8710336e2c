#pragma once
#include "scenes/Authored.h"

// The tests of this folder share a program, which can add the scenes only once.
inline void AddAllOnce() {
  static const bool once = (scenes::AddAll(), true);
  static_cast<void>(once);
}
