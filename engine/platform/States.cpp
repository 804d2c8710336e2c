#include "engine/platform/States.h"

#include <map>
#include <stdexcept>

namespace engine {

static std::map<std::string, std::function<std::string()>>& All() {
  static auto& states = *new std::map<std::string, std::function<std::string()>>;
  return states;
}

void States::AddText(std::string name, std::function<std::string()> read) { All()[std::move(name)] = std::move(read); }

std::string States::Value(const std::string& name) {
  const auto state = All().find(name);
  if (state != All().end()) return state->second();
  std::string names;
  for (const auto& [known, read] : All()) names += " " + known;
  throw std::invalid_argument("there is no state '" + name + "' among" + names);
}

}  // namespace engine
