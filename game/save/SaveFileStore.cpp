#include "game/save/SaveFileStore.h"

#include <exception>
#include <filesystem>
#include <memory>
#include <stdexcept>

#include "base/Letters.h"
#include "base/Log.h"
#include "base/Record.h"
#include "engine/platform/Files.h"
#include "game/save/sections/SaveDataBase.h"

namespace game {
using engine::Files;
namespace fs = std::filesystem;

std::string SaveFileStore::PathFor(const std::string& folder, const std::string& name) {
  return fs::path(folder) / (name + ".json");
}

void SaveFileStore::Write(const std::string& folder, const std::string& name, const std::string& json) {
  fs::create_directories(folder);
  Files::Replace(PathFor(folder, name), json);
}

enum class Found { Section, Part, Damage, Nothing };

static Found ReadFile(const std::string& path, SaveDataBase& section) {
  std::error_code refused;
  if (!fs::exists(path, refused) && !refused) return Found::Nothing;
  Found otherwise = Found::Damage;  // also if the system refuses to read the file
  try {
    const std::string text = Files::Read(path);
    if (base::IsBlank(text)) return Found::Damage;
    if (!base::IsJsonObject(text)) throw std::runtime_error("the text is no JSON object");
    bool isWhole = true;
    if (!section.ReadJson(text, &isWhole)) throw std::runtime_error("the text is not a valid section");
    if (isWhole) return Found::Section;
    otherwise = Found::Part;
    throw std::runtime_error("a value has the wrong type");
  } catch (const std::exception& error) {
    base::LogWarning("[SaveData] Could not read {}: {}", path, error.what());
    return otherwise;
  }
}

std::unique_ptr<SaveDataBase> SaveFileStore::ReadAs(const std::string& folder, const std::string& name,
                                                    const SaveDataBase& type) {
  const std::string path = PathFor(folder, name);
  std::unique_ptr<SaveDataBase> section = type.MakeNew(), backup = type.MakeNew();
  const Found current = ReadFile(path, *section);
  if (current == Found::Section) return section;

  const Found kept = ReadFile(path + ".bak", *backup);
  const bool hasBackup = kept == Found::Section;
  // Sets damaged files aside. Otherwise the next writes would replace them, the backup first.
  if (current == Found::Damage || (current == Found::Part && hasBackup)) Files::SetAside(path);
  if (kept == Found::Damage) Files::SetAside(path + ".bak");
  if (hasBackup) return backup;
  if (current == Found::Part) return section;
  return kept == Found::Part ? std::move(backup) : nullptr;  // better than nothing
}

bool SaveFileStore::Exists(const std::string& folder, const std::string& name) {
  const std::string path = PathFor(folder, name);
  std::error_code refused;
  return fs::exists(path, refused) || fs::exists(path + ".bak", refused);
}

void SaveFileStore::Delete(const std::string& folder, const std::string& name) {
  const std::string path = PathFor(folder, name);
  for (const char* suffix : {"", ".bak", ".tmp", ".damaged", ".old", ".bak.tmp", ".bak.damaged"})
    fs::remove(path + suffix);
}

}  // namespace game
