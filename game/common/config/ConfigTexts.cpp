/*
 * Gives access to the configuration records by class name and member path, with values as text.
 * ALL_CONFIGS becomes a map from class names to rows of functions that hide the record's type, and
 * the public functions look up their row with Find. Read turns JSON into plain text. Write goes
 * the other way and lets the JSON that the member has now decide how the input is converted.
 * Changes go through SetConfig, so the next Config<T>() call returns them.
 */
#include "game/common/config/ConfigTexts.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "base/Letters.h"
#include "base/ParseNumber.h"
#include "base/Record.h"
#include "base/Text.h"
#include "game/common/config/BallConfigs.h"
#include "game/common/config/CollectionConfigs.h"
#include "game/common/config/Config.h"
#include "game/common/config/EconomyConfig.h"
#include "game/common/config/LeagueConfigs.h"
#include "game/common/config/LevelConfigs.h"
#include "game/common/config/LevelEndConfigs.h"
#include "game/common/config/LookConfigs.h"
#include "game/common/config/MapConfigs.h"
#include "game/common/config/MasterConfigs.h"
#include "game/common/config/MissionConfigs.h"
#include "game/common/config/ModeConfigs.h"
#include "game/common/config/RaceConfigs.h"
#include "game/common/config/RemoteConfigsData.h"
#include "game/common/config/ServiceConfigs.h"
#include "game/common/config/SkinConfigs.h"
#include "game/common/config/SoundConfigs.h"
#include "game/common/config/TowerConfigs.h"
#include "game/common/config/VTL_SeasonalSkinEvents.h"
#include "game/common/config/WorldConfigs.h"

namespace game {

namespace {
// Lambdas without captures convert to these plain pointers, so one map can hold rows for records
// of different types.
struct Class {
  const base::Record& (*fields)();
  std::string (*read)(std::string_view path);
  bool (*write)(std::string_view path, std::string_view json);
  std::string (*save)();
  void (*restore)(std::string_view json);
};

template <class T>
Class Describe() {
  return {T::Fields, [](std::string_view path) { return base::ReadMember(Config<T>(), path); },
          [](std::string_view path, std::string_view json) {
            // Works on a copy, so a failed write leaves the current record as it was.
            T changed = Config<T>();
            if (!base::WriteMember(changed, path, json)) return false;
            SetConfig(std::move(changed));
            return true;
          },
          [] { return base::ToJson(Config<T>()); },
          [](std::string_view json) {
            // Starts from a default record, not from the current one. Text that cannot be parsed
            // changes nothing.
            T saved;
            if (base::FromJson(json, saved)) SetConfig(std::move(saved));
          }};
}

// Built at the first call. The map sorts by name, which gives Classes its order. ENTRY ignores its
// second argument: the keys are the type names.
const std::map<std::string, Class>& All() {
  static const std::map<std::string, Class> all = {
#define ENTRY(Type, name) {#Type, Describe<Type>()},
      ALL_CONFIGS(ENTRY)
#undef ENTRY
  };
  return all;
}
const Class* Find(const std::string& name) {
  const auto found = All().find(name);
  return found == All().end() ? nullptr : &found->second;
}

// Puts inherited members before the record's own.
void AddMembers(const base::Record& record, std::vector<std::string>& names) {
  if (record.base) AddMembers(*record.base, names);
  for (const base::FieldInfo& field : record.fields) names.emplace_back(field.name);
}

// Returns the number as text, or an empty text if `text` is not a whole number. "100,000" does not count as a whole
// number, since it may mean 100 or 100000.
std::string WholeNumber(std::string_view text) {
  const auto number = base::ParseWhole(text);
  return number ? std::to_string(*number) : "";
}

bool IsFlagJson(const std::string& json) { return json == "true" || json == "false"; }

// Returns the text as JSON of the type that the member has now, or an empty text if that is impossible.
std::string Convert(std::string text, const std::string& present) {
  if (present.starts_with('"')) return base::JsonOf(text);
  // Checks only that the text is valid JSON. Whether it fits the member is left to WriteMember.
  if (present.starts_with('[') || present.starts_with('{')) return base::JsonSlip(text).empty() ? text : "";
  if (IsFlagJson(present)) {
    text = base::ToLower(text);
    return IsFlagJson(text) ? text : "";
  }
  // Without a point or an exponent, the present value counts as an integer, so "2.5" is refused.
  // This relies on whole floats being written like 2.0, the ending that Read cuts off.
  if (present.find_first_of(".e") == std::string::npos) return WholeNumber(text);
  std::ranges::replace(text, ',', '.');
  const auto number = base::ParseNumber(text);
  // The cast rejects input such as 1e39, which is finite as a double but infinite as a float.
  return number && std::isfinite(static_cast<float>(*number)) ? base::Format("{}", *number) : "";
}
}  // namespace

std::vector<std::string> ConfigTexts::Classes() {
  std::vector<std::string> names;
  for (const auto& [name, entry] : All()) names.push_back(name);
  return names;
}

std::vector<std::string> ConfigTexts::Members(const std::string& className) {
  std::vector<std::string> names;
  if (const Class* const found = Find(className)) AddMembers(found->fields(), names);
  return names;
}

std::string ConfigTexts::Read(const std::string& className, const std::string& member) {
  const Class* const found = Find(className);
  const std::string json = found ? found->read(member) : "";
  std::string text;
  if (json.starts_with('"') && base::FromJsonValue(json, text)) return text;
  // Shows a float of 60.0 as "60". Write still accepts fractions for it, since it looks at the
  // JSON and not at this text.
  const bool isWhole = json.ends_with(".0") && json.find_first_of("[{") == std::string::npos;
  return isWhole ? json.substr(0, json.size() - 2) : json;
}

bool ConfigTexts::IsFlag(const std::string& className, const std::string& member) {
  const Class* const found = Find(className);
  return found && IsFlagJson(found->read(member));
}

bool ConfigTexts::Write(const std::string& className, const std::string& member, const std::string& value) {
  const Class* const found = Find(className);
  const std::string present = found ? found->read(member) : "";
  // Also covers an unknown class, so `found` is not null below.
  if (present.empty()) return false;
  const std::string json = Convert(std::string(base::Trim(value)), present);
  return !json.empty() && found->write(member, json);
}

std::string ConfigTexts::Save(const std::string& className) {
  const Class* const found = Find(className);
  return found ? found->save() : "";
}
void ConfigTexts::Restore(const std::string& className, const std::string& saved) {
  if (const Class* const found = Find(className)) found->restore(saved);
}

}  // namespace game
