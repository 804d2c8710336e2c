#pragma once
#include <exception>
#include <string>

#include "base/Log.h"
#include "base/Record.h"
#include "engine/platform/Files.h"

namespace game {

// A record from a file like "tables/rewards.json", which lives as long as the program. Read each table once and keep
// it. A file that is missing is logged and leaves the values of `usual`, as does all that it does not name.
template <class T>
T& ReadTable(const std::string& file, const T& usual = {}) {
  T& table = *new T(usual);
  try {
    if (!base::FromJson(engine::Files::ReadAsset(file), table)) base::LogError("{} is damaged.", file);
  } catch (const std::exception& error) {
    base::LogError("{}", error.what());
  }
  return table;
}

}  // namespace game
