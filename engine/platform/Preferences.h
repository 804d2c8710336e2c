#pragma once
#include <functional>
#include <string>
#include <vector>

namespace engine {

// Small values that stay between starts. What is set in one frame is stored together at its end: after a kill, either
// all of a frame's changes are there or none. Any thread reads and sets them.
class Preferences {
 public:
  // The given value when there is none, or one of another type.
  static int GetInt(const std::string& key, int otherwise = 0);
  static float GetFloat(const std::string& key, float otherwise = 0);
  static std::string GetText(const std::string& key, const std::string& otherwise = "");

  static void Set(const std::string& key, int value);
  static void Set(const std::string& key, float value);
  static void Set(const std::string& key, const std::string& value);

  static bool Has(const std::string& key);
  static void Delete(const std::string& key);                             // harmless when there is none
  static void Rename(const std::string& key, const std::string& newKey);  // the same
  static std::vector<std::string> Keys();                                 // all of them, in no order
  // Runs `changes`, which calls the functions above. All that it changes is stored in one step, also when another
  // thread saves meanwhile.
  static void Together(const std::function<void()>& changes);
  static void DeleteAll();
  static bool Save();      // returns when everything is on the disk; false: it cannot be written now
  static bool SaveAnew();  // the same, and the files keep nothing of what was deleted before
  // Save on any thread, for what earlier frames have stored below this Files::PlayerFolder.
  static void SaveFrames(const std::string& playerFolder);

  // True when there was no store, or one so damaged that values are gone. It stays true, also after a restart, until
  // whoever keeps a second copy of them has put them back and says so.
  static bool LackValues();
  static void SetComplete();

  static void EndFrame();  // for the frame loop
};

}  // namespace engine
