#pragma once
#include <memory>
#include <string>

namespace game {
class SaveDataBase;

// Sections of the save as files, each with a backup of what it replaced. Any thread; not two writes of one section at
// the same time.
class SaveFileStore {
 public:
  static std::string PathFor(const std::string& folder, const std::string& name);
  static void Write(const std::string& folder, const std::string& name, const std::string& json);  // throws
  // A new section of this type. The backup helps out when the file is missing or damaged; none when there is nothing to
  // read.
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
