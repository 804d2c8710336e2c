#pragma once

namespace engine {

// Tells whether this program can use the files in Files::PlayerFolder. Check it at the start of the game, before any
// file is read: an unreadable file must not be mistaken for a new player and overwritten. Main thread only.
class PlayerFolder {
 public:
  static constexpr const char* preferences = "preferences";  // the file of Preferences; its copy is beside it

  enum class State {
    Ready,
    InUse,       // another copy of the game uses the folder
    Unreadable,  // the system refuses a file, as before the phone is unlocked, or the disk reports an error
  };

  // Lets Check claim the folder for this program until the program ends, since two copies of the game would overwrite
  // each other's files. Driven runs do not call it.
  static void KeepOthersOut();

  // Reads all files, which takes a few milliseconds. Logs each new reason once.
  static State Check();

  // Renames files with disk errors to NAME.damaged, so that the game continues with their copies. Call it only if
  // repeated checks have not helped. Files that the system refuses to read stay. Does nothing while neither copy of the
  // preferences can be read: the player would start anew.
  static void SetDamagedAside();
};

}  // namespace engine
