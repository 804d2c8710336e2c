#pragma once
#include <string>

namespace engine {

// Files of the game and of the player. Thread-safe, but two threads must not write the same file at the same time.
class Files {
 public:
  static std::string PlayerFolder();                     // survives updates; the phone backs it up
  static void SetPlayerFolder(const std::string& path);  // call it before any file is read; for tests and driven runs
  static std::string AssetFolder();                      // initially "assets" below the working folder
  static void SetAssetFolder(const std::string& path);

  // The file with the game's tuning. If the path is empty, the built-in values apply.
  static std::string TuningFile();  // "assets/tuning/live.json"
  static void SetTuningFile(const std::string& path);

  // Read and ReadAsset throw if the file cannot be read. The message has the path and the reason.
  static std::string Read(const std::string& path);
  static std::string ReadAsset(const std::string& name);  // "levels/0001.json"

  // Writes all or nothing: after a crash or an exception the file has either the old or the new content.
  static void Write(const std::string& path, const std::string& content);
  // The same, but keeps the old content as PATH.bak.
  static void Replace(const std::string& path, const std::string& content);
  // For a full disk: writes into the existing file. Throws if the new content is longer than the old. A crash may
  // damage the file.
  static void Overwrite(const std::string& path, const std::string& content);
  static void ToDisk(const std::string& path);  // blocks until the file's content is on the disk

  // Renames an unusable file to PATH.damaged, so that it is not overwritten. Logs a failure.
  static void SetAside(const std::string& path);
  static constexpr const char* damaged = ".damaged";
};

}  // namespace engine
