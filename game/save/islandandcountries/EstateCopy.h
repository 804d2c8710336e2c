#pragma once
#include <cstdint>
#include <map>
#include <string>

#include "base/Record.h"

namespace game {

// A copy of preferences that reaches another device as one text in the save. `Estate` decides which preferences.
struct EstateCopy {
  std::int64_t time = 0;                     // when the copy was made, in Unix seconds
  std::string phone = {};                    // the installation id of the device that made it
  std::map<std::string, std::string> texts;  // the preferences, by their types
  std::map<std::string, int> numbers;
  std::map<std::string, float> shares;

  void Add(const std::string& key);  // copies this preference of the device
  std::string Pack() const;
  static EstateCopy Unpack(const std::string& text);  // returns an empty copy for a damaged text

  static const base::Record& Fields();
};

}  // namespace game
