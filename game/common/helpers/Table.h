#pragma once
#include <algorithm>
#include <exception>
#include <string>
#include <vector>

#include "base/Log.h"
#include "base/RecordNames.h"
#include "engine/platform/Files.h"

namespace game {

// Log mistakes for the author of a file. TellSlip logs the place where `text` is not valid JSON. `names` are the paths
// of members that the game does not know, such as "rings[0].colour". TellUnknownNames logs them, except members of the
// outermost object: another reader of the file may know those.
void TellSlip(const std::string& file, const std::string& text);
void TellUnknownNames(const std::string& file, const std::vector<std::string>& names);
bool AreAuthorsThere();  // false in a build for the stores: no author reads its log

// Reads a file such as "levels/journey/037.json" into a record. Returns false and logs the reason on failure.
template <class T>
bool ReadFile(const std::string& file, T& record) {
  try {
    const std::string text = engine::Files::ReadAsset(file);
    const bool isRead = base::FromJson(text, record);
    if (!isRead) TellSlip(file, text);
    if (isRead && AreAuthorsThere()) TellUnknownNames(file, base::UnknownNames<T>(text));
    return isRead;
  } catch (const std::exception& error) {
    base::LogError("{}", error.what());
    return false;
  }
}

// Reads a record from a file such as "tables/rewards.json". The record lives as long as the program, so read each table
// once and keep it. Values that the file does not contain are taken from `usual`. If the file is missing, logs an error
// and returns a copy of `usual`.
template <class T>
T& ReadTable(const std::string& file, const T& usual = {}) {
  T& table = *new T(usual);
  ReadFile(file, table);
  return table;
}

// Returns null if there is none. If two tables have the same name, returns the later one.
template <class T>
T* FindTable(const std::vector<T*>& tables, const std::string& name) {
  const auto found = std::find_if(tables.rbegin(), tables.rend(), [&](const T* one) { return one->name == name; });
  return found == tables.rend() ? nullptr : *found;
}

}  // namespace game
