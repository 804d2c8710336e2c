#pragma once

namespace engine {

// Whether this program can use the files in Files::PlayerFolder. The start of the game asks before anything reads them:
// a file that exists, but cannot be read now, must never be taken for a new player and written over. Main thread only.
class PlayerFolder {
 public:
  static constexpr const char* preferences = "preferences";  // the file of Preferences, with a second one beside it

  enum class State {
    Ready,
    InUse,       // another copy of the game has the folder
    Unreadable,  // the system refuses a file, as before the phone is unlocked, or the disk reports an error
  };

  // From now on this program wants the folder for itself: two copies of the game would write over each other's files.
  // Driven runs and tests do not call it.
  static void KeepOthersOut();

  // Reads all files, which takes a few milliseconds. A new reason is logged once.
  static State Check();

  // Renames files on which the disk reports an error to NAME.damaged, so that the game goes on with their second
  // copies. Call it only when repeated checks have not helped. Files that the system refuses stay, and so does
  // everything while neither copy of the preferences can be read: the player would begin anew.
  static void SetDamagedAside();
};

}  // namespace engine
