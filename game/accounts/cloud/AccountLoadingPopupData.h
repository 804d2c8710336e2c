#pragma once
#include <string>

namespace game {

// What the popup "account-loading" shows until the code that opened it closes it. Without this data, the popup waits
// for the account's progress, and its result is true if that has come.
struct AccountLoadingPopupData {
  std::string Message = {};
  bool ShowProgress = true;
  std::string Title = {};  // empty: the default title
};

}  // namespace game
