#include "debugger/pages/DynamicDifficultyOverrides.h"

#include "debugger/TuningOverrides.h"
#include "engine/platform/Preferences.h"
#include "game/common/config/ConfigTexts.h"

namespace debugger {
using engine::Preferences;

std::string DynamicDifficultyOverrides::Get(const std::string& config, const std::string& field) {
  return game::ConfigTexts::Read(config, field);
}
bool DynamicDifficultyOverrides::Set(const std::string& config, const std::string& field, const std::string& value) {
  return TuningOverrides::Set(config, field, value);
}
int DynamicDifficultyOverrides::Count() { return TuningOverrides::Count(Difficulty) + TuningOverrides::Count(Data); }

void DynamicDifficultyOverrides::ResetToRemote() {
  Preferences::Delete(Key);
  Preferences::Save();
  TuningOverrides::Reset(Difficulty);
  TuningOverrides::Reset(Data);
}

}  // namespace debugger
