/*
 * Changes fields of config records and remembers in `delivered` the text each record had before
 * its first change. Count compares with that text, Reset returns to it, and AddField offers a
 * field on a debug screen. Hook drops the remembered texts when the loader reports that it is
 * initialized.
 */
#include "debugger/TuningOverrides.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Record.h"
#include "debugger/Screen.h"
#include "game/common/config/ConfigTexts.h"
#include "game/common/config/RemoteConfigsLoader.h"

namespace debugger {

void TuningOverrides::Hook() {
  RemoteConfigsLoader::OnInitialized.Add([] { delivered.clear(); });
}

bool TuningOverrides::Set(const std::string& record, const std::string& field, const std::string& value) {
  // Has to be taken before the write. The emplace below keeps an existing entry, so a second
  // change does not replace the first text.
  const std::string before = ConfigTexts::Save(record);
  if (!ConfigTexts::Write(record, field, value)) return false;
  delivered.emplace(record, before);
  return true;
}

int TuningOverrides::Count(const std::string& record) {
  const auto before = delivered.find(record);
  if (before == delivered.end()) return 0;
  // Compares name and value together: from a=1, b=2 to a=5, b=2 the count is 1, and 0 once a is 1
  // again.
  const auto was = JsonMembers(before->second), is = JsonMembers(ConfigTexts::Save(record));
  return static_cast<int>(
      std::ranges::count_if(was, [&](const auto& member) { return std::ranges::find(is, member) == is.end(); }));
}

void TuningOverrides::Reset(const std::string& record) {
  if (const auto before = delivered.extract(record)) ConfigTexts::Restore(record, before.mapped());
}

void TuningOverrides::AddField(Screen& screen, const std::string& record, const std::string& field,
                               const std::string& label, const char* warning) {
  // Captures copies, because the widgets call these functions after AddField has returned.
  const auto read = [=] { return ConfigTexts::Read(record, field); };
  const auto change = [=](const std::string& text) {
    if (!Set(record, field, text)) LogWarning(warning, text, field);
  };
  if (!ConfigTexts::IsFlag(record, field)) {
    screen.ButtonWithInput(label, "value...", change, read);
    return;
  }
  const auto isOn = [read] { return read() == "true"; };
  screen.Toggle(label, isOn(), [change](bool on) { change(on ? "true" : "false"); }, isOn);
}

void TuningOverrides::AddFields(Screen& screen, const std::string& record) {
  for (const std::string& field : ConfigTexts::Members(record)) AddField(screen, record, field, field);
}

}  // namespace debugger
