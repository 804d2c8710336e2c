/*
 * Builds one object per debug page from a fixed list of types and sorts them by order index and
 * title. The types are named at compile time, so a page appears only if its header is included
 * here and its type is listed in GetAllCustomDebugger.
 */
#include "debugger/Pages.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Text.h"
#include "debugger/pages/AdsPage.h"
#include "debugger/pages/DynamicDifficultyDebug.h"
#include "debugger/pages/EventsPage.h"
#include "debugger/pages/IdentityPage.h"
#include "debugger/pages/LiveFeaturesPage.h"
#include "debugger/pages/LyrAmbitDebuggerScreen.h"
#include "debugger/pages/LyrSdkDebuggerScreen.h"
#include "debugger/pages/MissionsPage.h"
#include "debugger/pages/OptionsPage.h"
#include "debugger/pages/ServerPage.h"
#include "debugger/pages/TimePage.h"
#include "debugger/pages/TuningPage.h"
#include "debugger/pages/VortelMasterDebug.h"
#include "debugger/pages/VortelWorldMapDebug.h"

namespace debugger {

// Each of the kinds needs a constructor without arguments and has to derive from CustomDebugger.
// Both folds run from left to right, so all names are logged before the first page is constructed.
template <class... Kinds>
static std::vector<std::unique_ptr<CustomDebugger>> Make() {
  std::vector<std::unique_ptr<CustomDebugger>> pages;
  (base::LogInfo("CustomDebugger '{}' found", base::TypeName(typeid(Kinds))), ...);
  (pages.push_back(std::make_unique<Kinds>()), ...);
  return pages;
}

std::vector<std::unique_ptr<CustomDebugger>> GetAllCustomDebugger() {
  auto pages = Make<AdsPage,                 //
                    DynamicDifficultyDebug,  //
                    EventsPage,              //
                    IdentityPage,            //
                    LiveFeaturesPage,        //
                    LyrAmbitDebuggerScreen,  //
                    LyrSdkDebuggerScreen,    //
                    MissionsPage,            //
                    OptionsPage,             //
                    ServerPage,              //
                    TimePage,                //
                    TuningPage,              //
                    VortelMasterDebug,       //
                    VortelWorldMapDebug>();
  SortByIndex(pages);
  return pages;
}

void SortByIndex(std::vector<std::unique_ptr<CustomDebugger>>& pages) {
  // Compares titles only if the order indexes are equal: (1, "Time") comes before (2, "Ads"), and
  // (2, "Ads") before (2, "Events").
  std::ranges::sort(pages, [](const auto& a, const auto& b) {
    return std::pair(a->GetOrderIndex(), a->GetTitle()) < std::pair(b->GetOrderIndex(), b->GetTitle());
  });
}

}  // namespace debugger
