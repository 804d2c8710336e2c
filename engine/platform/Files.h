#pragma once
#include <string>

namespace engine {

// Files of the game and of the player. All of it may be called from any thread.
class Files {
 public:
  static std::string PlayerFolder();                     // survives updates; backed up by the phone
  static void SetPlayerFolder(const std::string& path);  // before anything is read; for tests and driven runs
  static std::string AssetFolder();                      // "assets" below the working folder at first
  static void SetAssetFolder(const std::string& path);

  // What the game serves itself as its remote configuration; empty when the built-in values hold.
  static std::string TuningFile();  // "assets/tuning/live.json"
  static void SetTuningFile(const std::string& path);

  // Throws with the path and the reason when the file cannot be read.
  static std::string Read(const std::string& path);
  static std::string ReadAsset(const std::string& name);  // "levels/0001.json"

  // All or nothing: after a crash or an exception the file has either the old or the new content.
  static void Write(const std::string& path, const std::string& content);
  // The same, and the old content stays as PATH.bak.
  static void Replace(const std::string& path, const std::string& content);
  // For a full disk: into the place that the old content has, which must not be shorter. A crash may damage the file.
  static void Overwrite(const std::string& path, const std::string& content);
  static void ToDisk(const std::string& path);  // returns when all that was written there is on the disk

  // Renames a file whose content cannot be used to PATH.damaged, where nothing writes over it. Logs a failure.
  static void SetAside(const std::string& path);
  static constexpr const char* damaged = ".damaged";
};

}  // namespace engine
