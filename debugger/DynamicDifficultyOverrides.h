#pragma once
#include <optional>
#include <string>

#include "game/config/Config.h"
#include "game/config/LevelConfigs.h"

namespace debugger {
using game::VTL_DataDrivenLevelsConfig;
using game::VTL_DynamicDifficultyConfig;

// Changes the tuning of the dynamic difficulty on this device, field by field, until the game ends or it is taken back.
class DynamicDifficultyOverrides {
 public:
  static void Hook();           // once, before the tuning is loaded
  static int Count();           // of the fields that are not as they were delivered
  static void ResetToRemote();  // all of them are again

  // Of one of the two configurations: as text, empty when there is no such field.
  template <class Config>
  static std::string Get(const std::string& field) {
    return Plain(base::ReadMember(game::Config<Config>(), field));
  }
  // Also takes a decimal comma. False when there is no such field, or it cannot have this value.
  template <class Config>
  static bool Set(const std::string& field, const std::string& value) {
    Snapshot(false);
    Config changed = game::Config<Config>();
    const std::string json = JsonFor(value, base::ReadMember(changed, field));
    if (json.empty() || !base::WriteMember(changed, field, json)) return false;
    game::SetConfig(changed);
    return true;
  }

 private:
  static void Snapshot(bool force);
  static std::string Plain(const std::string& json);
  static std::string JsonFor(const std::string& value, const std::string& present);  // empty: of the wrong kind

  struct Delivered {
    VTL_DynamicDifficultyConfig difficulty;
    VTL_DataDrivenLevelsConfig data;
  };
  inline static std::optional<Delivered> delivered;
};

}  // namespace debugger
