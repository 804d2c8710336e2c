/*
 * Starts a sync at the press of a button and, once it has settled, rebuilds the page of the live
 * features on the same screen at the same scroll position. The button does not wait for the
 * coroutine that does this.
 */
#include "debugger/pages/SyncButton.h"

#include "debugger/Screen.h"
#include "debugger/pages/LiveFeaturesPage.h"
#include "engine/ui/ScrollArea.h"
#include "sdk/core/AsyncExtensions.h"

namespace debugger {

// The parameters are taken by value, so the coroutine keeps them after the button's function has
// returned.
static base::SharedTask<> ShowAfter(Ref<Screen> screen, base::AnySharedTask syncing) {
  co_await base::Settled(syncing);  // continues on the main thread
  // The screen can be gone by the time the sync has settled.
  if (!screen) co_return;
  ScrollArea& area = *screen->Get<ScrollArea>();
  // The offset is read before the display is cleared and set again only when the new content is
  // there to scroll.
  const float offset = area.Offset();
  screen->ClearDisplay();
  LiveFeaturesPage().SetupScreen(*screen);
  area.SetOffset(offset);
}

void AddSyncButton(Screen& screen, const std::string& label, std::function<base::AnySharedTask()> sync) {
  screen.Button(label, [page = Ref<Screen>(screen), sync] { sdk::Forget(ShowAfter(page, sync())); });
}

}  // namespace debugger
