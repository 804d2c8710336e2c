#pragma once
#include <memory>
#include <string>

namespace game {
class SaveDataBase;

// Stores sections of the save as files, each with a backup of its previous version. Thread-safe, but no two calls may
// use the same section at the same time.
class SaveFileStore {
 public:
  static std::string PathFor(const std::string& folder, const std::string& name);
  static void Write(const std::string& folder, const std::string& name, const std::string& json);  // throws if it fails
  // Returns a new section of the same type as `type`. Reads the backup if the file is missing or damaged. Returns null
  // if neither can be read.
  static std::unique_ptr<SaveDataBase> ReadAs(const std::string& folder, const std::string& name,
                                              const SaveDataBase& type);
  template <class T>
  static std::unique_ptr<T> Read(const std::string& folder, const std::string& name) {
    return std::unique_ptr<T>(static_cast<T*>(ReadAs(folder, name, T()).release()));
  }
  static bool Exists(const std::string& folder, const std::string& name);
  static void Delete(const std::string& folder, const std::string& name);
};

}  // namespace game
