#pragma once
#include <algorithm>
#include <exception>
#include <string>
#include <vector>

#include "base/Log.h"
#include "base/RecordNames.h"
#include "engine/platform/Files.h"

namespace game {

// For the author of a file, who looks into the log: where it stops being JSON, and which names mean nothing. Those of
// the outermost object may be for another reader of the file.
void TellSlip(const std::string& file, const std::string& text);
void TellUnknownNames(const std::string& file, const std::vector<std::string>& names);
bool AreAuthorsThere();  // no author sees the log of a phone

// Reads a file such as "levels/journey/037.json" into a record. False, with the reason in the log, when there is none.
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

// A record from a file like "tables/rewards.json", which lives as long as the program. Read each table once and keep
// it. A file that is missing is logged and leaves the values of `usual`, as does all that it does not name.
template <class T>
T& ReadTable(const std::string& file, const T& usual = {}) {
  T& table = *new T(usual);
  ReadFile(file, table);
  return table;
}

// Null when there is none; of two with one name the later counts.
template <class T>
T* FindTable(const std::vector<T*>& tables, const std::string& name) {
  const auto found = std::find_if(tables.rbegin(), tables.rend(), [&](const T* one) { return one->name == name; });
  return found == tables.rend() ? nullptr : *found;
}

}  // namespace game
