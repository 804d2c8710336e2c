/*
 * Shows one of two views on the same screen: the searchable list while record_ is empty, otherwise
 * the fields of that record. Changes of view go through Show, which sets the name and rebuilds the
 * display together, so the two stay in step. The search text is kept meanwhile, so the way back
 * from a record leads to the same filtered list.
 */
#include "debugger/pages/TuningPage.h"

#include <algorithm>
#include <cctype>

#include "base/Letters.h"
#include "debugger/Screen.h"
#include "debugger/TuningOverrides.h"
#include "game/common/config/ConfigTexts.h"

namespace debugger {

void TuningPage::SetupScreen(Screen& screen) { record_.empty() ? AddList(screen) : AddRecord(screen); }

void TuningPage::Show(Screen& screen, const std::string& record) {
  // The name is copied before the display is cleared, because it can belong to a menu item that is
  // removed there. SetupScreen then chooses the view by it.
  record_ = record;
  screen.ClearDisplay();
  SetupScreen(screen);
}

void TuningPage::AddList(Screen& screen) {
  const auto search = [this, &screen](const std::string& part) {
    search_ = part;
    Show(screen, "");
  };
  screen.InputField("Search", "a part of the name...", search, [this] { return search_; });
  for (const std::string& name : ConfigTexts::Classes()) {
    if (!base::HasInAnyCase(name, search_)) continue;
    screen.MenuItem(
        name, "glyphs/gear-six", Hue::Lagoon, [this, &screen, name] { Show(screen, name); },
        [name] { return TuningOverrides::Count(name); });
  }
}

void TuningPage::AddRecord(Screen& screen) {
  screen.Button("All records", [this, &screen] { Show(screen, ""); });
  // The function holds a copy of the name, so it does not depend on later changes of record_.
  screen.Label(record_, [name = record_] { return Format("{} changed", TuningOverrides::Count(name)); }, true);
  TuningOverrides::AddFields(screen, record_);
  screen.Button("Undo my changes", [&screen, name = record_] {
    TuningOverrides::Reset(name);
    // The fields remain the same and only their values change, so a refresh is enough and the page
    // is not rebuilt.
    screen.RefreshWidgets();
  });
}

}  // namespace debugger
