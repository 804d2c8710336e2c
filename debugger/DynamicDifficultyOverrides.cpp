#include "debugger/DynamicDifficultyOverrides.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "base/Record.h"
#include "base/Text.h"
#include "game/config/RemoteConfigsLoader.h"

namespace debugger {

void DynamicDifficultyOverrides::Hook() {
  delivered.reset();
  game::RemoteConfigsLoader::OnInitialized.Add([] { Snapshot(true); });
}

void DynamicDifficultyOverrides::Snapshot(bool force) {
  if (delivered && !force) return;
  delivered = {game::Config<VTL_DynamicDifficultyConfig>(), game::Config<VTL_DataDrivenLevelsConfig>()};
}

void DynamicDifficultyOverrides::ResetToRemote() {
  if (!delivered) return;
  game::SetConfig(delivered->difficulty);
  game::SetConfig(delivered->data);
}

template <class Config>
static int Differences(const Config& delivered) {
  return static_cast<int>(std::ranges::count_if(Config::Fields().fields, [&](const base::FieldInfo& field) {
    return base::ReadMember(delivered, field.name) != base::ReadMember(game::Config<Config>(), field.name);
  }));
}
int DynamicDifficultyOverrides::Count() {
  return delivered ? Differences(delivered->difficulty) + Differences(delivered->data) : 0;
}

std::string DynamicDifficultyOverrides::Plain(const std::string& json) {
  std::string text;
  return json.starts_with('"') && base::FromJsonValue(json, text) ? text : json;
}

std::string DynamicDifficultyOverrides::JsonFor(const std::string& value, const std::string& present) {
  constexpr auto white = " \t\r\n";
  const std::size_t from = value.find_first_not_of(white), last = value.find_last_not_of(white);
  std::string text = from == std::string::npos ? "" : value.substr(from, last - from + 1);
  if (present.starts_with('"')) return base::JsonOf(text);
  if (present == "true" || present == "false") {
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return text == "true" || text == "false" ? text : "";
  }
  std::ranges::replace(text, ',', '.');
  char* end = nullptr;
  const double number = std::strtod(text.c_str(), &end);
  if (text.empty() || *end || !std::isfinite(static_cast<float>(number))) return "";
  return base::Format("{}", number);
}

}  // namespace debugger
