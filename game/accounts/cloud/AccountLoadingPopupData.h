#pragma once
#include <string>

namespace game {

// What the popup "account-loading" shows until its opener closes it. Without it the popup waits for the progress of the
// account, and its result says whether that has come.
struct AccountLoadingPopupData {
  std::string Message = {};
  bool ShowProgress = true;
  std::string Title = {};  // empty: the usual one
};

}  // namespace game
