#include "game/world/state/WorldV3SaveFile.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <optional>
#include <string_view>

#include "base/Log.h"
#include "base/Record.h"
#include "base/Text.h"
#include "engine/platform/Files.h"
#include "engine/platform/Preferences.h"
#include "game/common/helpers/OfPlayer.h"
#include "game/save/players/DevicePlayers.h"

namespace game {
using engine::Files;

namespace {
using Values = std::map<std::string, std::string>;
OfPlayer<std::optional<Values>> known;
OfPlayer<bool> isCopied;  // since the last change

std::string Path() { return DevicePlayers::PlaceIn(Files::PlayerFolder()) + "/WorldMap.json"; }

// Stored beside coins and gems, so that a payment and its effect are saved together.
constexpr const char* stored = "Morvik_WorldV3_SaveFile";

// The first member is a checksum of the rest: damaged text may still be valid JSON.
const std::string beginning = "{\n\"checksum\":";
std::string Beginning(std::string_view rest) { return beginning + base::JsonOf(base::Fingerprint(rest)); }

bool IsWhole(std::string_view text) {
  if (!base::IsJsonObject(text)) return false;
  if (!text.starts_with(beginning)) return true;  // older releases wrote no checksum
  const std::string_view rest = text.substr(std::min(text.size(), Beginning("").size()));
  return text == Beginning(rest) + std::string(rest);
}

Values Parse(const std::string& text) {
  const auto members = base::JsonMembers(text);
  Values values(members.begin(), members.end());
  values.erase("checksum");
  return values;
}

std::optional<Values> Read(const std::string& path) {
  std::error_code unsure;
  if (!std::filesystem::exists(path, unsure) && !unsure) return {};
  try {
    const std::string text = Files::Read(path);
    if (IsWhole(text)) return Parse(text);
    base::LogWarning("{} is damaged, and is renamed", path);
  } catch (const std::exception& error) {
    base::LogWarning("{}", error.what());
  }
  Files::SetAside(path);
  return {};
}

void Write(const Values& values) {
  std::string text;
  for (const auto& [key, json] : values) text += ",\n" + base::JsonOf(key) + ":" + json;
  text += "\n}\n";
  engine::Preferences::Set(stored, Beginning(text) + text);
  isCopied = false;
}

Values& All() {
  std::optional<Values>& values = *known;
  if (values) return *values;
  if (const std::string text = engine::Preferences::GetText(stored); IsWhole(text)) return values.emplace(Parse(text));
  values = Read(Path());
  if (!values) values = Read(Path() + ".bak");
  if (values) Write(*values);
  return values ? *values : values.emplace();
}
}  // namespace

std::string WorldV3SaveFile::Get(const std::string& key) {
  const auto found = All().find(key);
  return found != All().end() ? found->second : "";
}
bool WorldV3SaveFile::Set(const std::string& key, const std::string& json) {
  std::string& value = All()[key];
  if (value == json) return false;
  value = json;
  Write(All());
  return true;
}
void WorldV3SaveFile::Delete(const std::string& key) {
  if (All().erase(key) > 0) Write(All());
}
// Each file has all values, so that one damaged file costs nothing.
void WorldV3SaveFile::CopyToFiles() {
  const std::string text = engine::Preferences::GetText(stored);
  if (text.empty() || isCopied) return;
  try {
    std::filesystem::create_directories(std::filesystem::path(Path()).parent_path());
    Files::Write(Path(), text);
    Files::Write(Path() + ".bak", text);
    isCopied = true;
  } catch (const std::exception& error) {
    base::LogError("the world map could not be stored: {}", error.what());
  }
}

}  // namespace game
