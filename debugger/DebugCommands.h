#pragma once

namespace debugger {

// Commands for buttons, keys or a console. May be called at any time; a command that is not possible does nothing.
class DebugCommands {
 public:
  static void AddGold(int amount);
  static void AutoPlay();                    // switches the autoplayer on or off
  static void Skip();                        // wins the level
  static void UnlockLevels(int levelIndex);  // makes this the newest level, and locks later ones; the first is 0
};

}  // namespace debugger
