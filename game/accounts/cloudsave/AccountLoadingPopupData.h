#pragma once
#include <string>

namespace game {

// The texts of the popup "account-loading". With this data, the popup stays open until its opener closes it. Without
// this data, it closes by itself when the account's progress has come, or after a time-out; its result tells whether
// the progress has come.
struct AccountLoadingPopupData {
  std::string Message = {};
  bool ShowProgress = true;
  std::string Title = {};  // empty: the default title
};

}  // namespace game
