#pragma once

namespace debugger {

// What a button, a key or a console can call at any time. Each does nothing where it makes no sense.
class DebugCommands {
 public:
  static void AddGold(int amount);
  static void AutoPlay();  // the level plays itself, or no longer
  static void Skip();      // wins the level
  static void UnlockLevels(int levelIndex);
};

}  // namespace debugger
