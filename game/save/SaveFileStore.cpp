#include "game/save/SaveFileStore.h"

#include <exception>
#include <filesystem>
#include <stdexcept>

#include "base/Letters.h"
#include "base/Log.h"
#include "base/Record.h"
#include "engine/platform/Files.h"
#include "game/save/SaveDataBase.h"

namespace game {
using engine::Files;
namespace fs = std::filesystem;

std::string SaveFileStore::PathFor(const std::string& folder, const std::string& name) {
  return folder + "/" + name + ".json";
}

void SaveFileStore::Write(const std::string& folder, const std::string& name, const std::string& json) {
  fs::create_directories(folder);
  Files::Replace(PathFor(folder, name), json);
}

static bool ReadFile(const std::string& path, SaveDataBase& section) {
  try {
    const std::string text = Files::Read(path);
    if (base::IsBlank(text)) return false;
    if (base::JsonMembers(text).empty()) throw std::runtime_error("the text is no JSON object");
    return section.ReadJson(text);
  } catch (const std::exception& error) {
    base::LogWarning("[SaveData] Could not read {}: {}", path, error.what());
    return false;
  }
}

bool SaveFileStore::Read(const std::string& folder, SaveDataBase& section) {
  const std::string path = PathFor(folder, section.Name());
  if (fs::exists(path)) {
    if (ReadFile(path, section)) return true;
    std::error_code ignored;
    fs::rename(path, path + ".damaged", ignored);  // or the next write would make it the backup
  }
  return fs::exists(path + ".bak") && ReadFile(path + ".bak", section);
}

bool SaveFileStore::Exists(const std::string& folder, const std::string& name) {
  const std::string path = PathFor(folder, name);
  return fs::exists(path) || fs::exists(path + ".bak");
}

void SaveFileStore::Delete(const std::string& folder, const std::string& name) {
  const std::string path = PathFor(folder, name);
  for (const char* suffix : {"", ".bak", ".tmp", ".damaged"}) fs::remove(path + suffix);
}

}  // namespace game
