#pragma once
#include <memory>
#include <string>
#include <utility>

namespace game {
class SaveDataBase;

// Sections of the save as files, each with a backup of what it replaced. Any thread; not two writes of one section at
// the same time.
class SaveFileStore {
 public:
  static std::string PathFor(const std::string& folder, const std::string& name);
  static void Write(const std::string& folder, const std::string& name, const std::string& json);  // throws
  // Into a new section. The backup helps out when the file is missing or damaged; false when there is nothing to read.
  static bool ReadAs(const std::string& folder, SaveDataBase& section);
  template <class Section>
  static std::unique_ptr<Section> Read(const std::string& folder) {
    auto section = std::make_unique<Section>();
    return ReadAs(folder, *section) ? std::move(section) : nullptr;
  }
  static bool Exists(const std::string& folder, const std::string& name);
  static void Delete(const std::string& folder, const std::string& name);
};

}  // namespace game
