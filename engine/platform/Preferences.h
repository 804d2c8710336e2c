#pragma once
#include <functional>
#include <string>
#include <vector>

namespace engine {

// Small values that are kept between starts. At the end of each frame, and at each Save, all new changes are stored in
// one step: after a kill, either all of them are there or none. Thread-safe.
class Preferences {
 public:
  // Return `otherwise` if there is no value, or one of another type.
  static int GetInt(const std::string& key, int otherwise = 0);
  static float GetFloat(const std::string& key, float otherwise = 0);
  static std::string GetText(const std::string& key, const std::string& otherwise = "");

  static void Set(const std::string& key, int value);
  static void Set(const std::string& key, float value);
  static void Set(const std::string& key, const std::string& value);

  static bool Has(const std::string& key);
  static void Delete(const std::string& key);                             // does nothing if `key` has no value
  static void Copy(const std::string& key, const std::string& newKey);    // does nothing if `key` has no value
  static void Rename(const std::string& key, const std::string& newKey);  // the same
  static std::vector<std::string> Keys();                                 // all keys, in no order
  // Runs `changes`, which calls the functions above. All its changes are stored in one step, even if another thread
  // calls Save meanwhile.
  static void Together(const std::function<void()>& changes);
  static void DeleteAll();
  static bool Save();      // blocks until everything is on the disk; returns false if it cannot be written now
  static bool SaveAnew();  // the same, and removes all deleted values from the files
  // Blocks until the changes of earlier frames are on the disk. `playerFolder` is the folder that Files::PlayerFolder()
  // returned when they were made.
  static void SaveFrames(const std::string& playerFolder);

  // True if there was no store, or values were lost by damage. Stays true, also after a restart, until SetComplete.
  // Call SetComplete after restoring the values from a second copy.
  static bool LackValues();
  static void SetComplete();

  static void EndFrame();  // called by the frame loop at the end of each frame
};

}  // namespace engine
