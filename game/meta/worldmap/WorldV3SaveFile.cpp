#include "game/meta/worldmap/WorldV3SaveFile.h"

#include <filesystem>
#include <map>
#include <optional>

#include "base/Log.h"
#include "base/Record.h"
#include "engine/platform/Files.h"

namespace game {
using engine::Files;

namespace {
using Values = std::map<std::string, std::string>;
std::optional<Values> known;

std::string Path() { return Files::PlayerFolder() + "/WorldMap.json"; }

std::optional<Values> Read(const std::string& path) {
  if (!std::filesystem::exists(path)) return {};
  try {
    const std::string text = Files::Read(path);
    if (base::IsJsonObject(text)) {
      const auto members = base::JsonMembers(text);
      return Values(members.begin(), members.end());
    }
    base::LogWarning("{} is damaged, and set aside", path);
  } catch (const std::exception& error) {
    base::LogWarning("{}", error.what());
  }
  std::error_code ignored;
  std::filesystem::rename(path, path + ".damaged", ignored);
  return {};
}

Values& All() {
  if (!known) known = Read(Path());
  if (!known) known = Read(Path() + ".bak");
  if (!known) known.emplace();
  return *known;
}

void Write() {
  std::string text = "{";
  for (const auto& [key, json] : All()) {
    text += (text.size() > 1 ? ",\n" : "\n") + base::JsonOf(key) + ":" + json;
  }
  try {
    Files::Replace(Path(), text + "\n}\n");
  } catch (const std::exception& error) {
    base::LogError("the world map could not be stored: {}", error.what());
  }
}
}  // namespace

std::string WorldV3SaveFile::Get(const std::string& key) {
  const auto found = All().find(key);
  return found != All().end() ? found->second : "";
}
void WorldV3SaveFile::Set(const std::string& key, const std::string& json) {
  if (std::string& value = All()[key]; value != json) {
    value = json;
    Write();
  }
}
void WorldV3SaveFile::Delete(const std::string& key) {
  if (All().erase(key) > 0) Write();
}
void WorldV3SaveFile::Forget() { known.reset(); }

}  // namespace game
