#include "game/levels/LevelLibrary.h"

#include <algorithm>
#include <map>
#include <sstream>

#include "base/Log.h"
#include "engine/platform/Files.h"
#include "game/common/helpers/Table.h"
#include "game/levels/LevelFile.h"

namespace game {

namespace {
struct GroupFile {
  std::string folder;  // empty: the folder has the same name as the group
  std::vector<std::string> levels;
  std::string lines;  // a text file with further levels: each line has the stretches of a level, see Stretch
  static const base::Record& Fields();
};
RECORD_FIELDS(GroupFile, folder, levels, lines)

// Everything that has been read. Lives as long as the game.
struct Shelf {
  std::map<std::string, LevelGroupScriptableObject> groups;
  std::deque<LevelScriptableObject> levels, joined;  // `joined` have no file of their own
  std::deque<LevelDataAsset> data;
};
Shelf& All() {
  static Shelf& all = *new Shelf;
  return all;
}

void AddLevel(LevelGroupScriptableObject& group, const std::string& name) {
  const std::string fullName = group.folderName + " " + name;
  std::deque<LevelScriptableObject>& known = All().levels;  // a level may be in several groups
  const auto same = std::find_if(known.begin(), known.end(), [&](const auto& level) { return level.name == fullName; });
  if (same != known.end()) return group.AddLevel(*same);
  LevelFile file;
  if (!ReadFile("levels/" + group.folderName + "/" + name + ".json", file)) return;
  const LevelScriptableObject& level = known.emplace_back(file.Level(fullName));
  group.AddLevel(level);
  if (!file.rings.empty()) All().data.push_back(file.Data(level));
}

std::string ReadText(const std::string& file) {
  try {
    return Files::ReadAsset(file);
  } catch (const std::exception& error) {
    LogError("{}", error.what());
    return "";
  }
}

void AddLines(LevelGroupScriptableObject& group, const std::string& file) {
  std::istringstream lines(ReadText("levels/" + file));
  for (std::string line; std::getline(lines, line);) {
    LevelScriptableObject& level = All().joined.emplace_back();
    level.name = group.folderName + " " + std::to_string(group.levels.size() + 1);
    level.stretches = line;
    group.AddLevel(level);
  }
}
}  // namespace

const LevelGroupScriptableObject& LevelLibrary::Group(const std::string& name) {
  const auto [entry, isNew] = All().groups.try_emplace(name);
  LevelGroupScriptableObject& group = entry->second;
  if (!isNew) return group;
  group.name = group.folderName = name;
  GroupFile file;
  if (ReadFile("levels/" + name + ".json", file)) {
    if (!file.folder.empty()) group.folderName = file.folder;
    for (const std::string& level : file.levels) AddLevel(group, level);
    if (!file.lines.empty()) AddLines(group, file.lines);
  }
  return group;
}

std::vector<const LevelDataAsset*> LevelLibrary::Data() {
  std::vector<const LevelDataAsset*> data;
  for (const LevelDataAsset& asset : All().data) data.push_back(&asset);
  return data;
}

}  // namespace game
