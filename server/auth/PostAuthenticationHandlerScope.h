#pragma once
#include <string>

#include "base/FlowLocal.h"

namespace server {

// Tells work that was started by a handler of OnPostAuthentication whose account is being announced: whoever announces
// it waits for that handler, which therefore must not wait for him.
class PostAuthenticationHandlerScope {
 public:
  static std::string AnnouncedUserId() { return userId_.Get(); }  // empty outside such a handler
  [[nodiscard]] static auto Enter(std::string userId) { return userId_.Set(std::move(userId)); }

 private:
  inline static const base::FlowLocal<std::string> userId_;
};

}  // namespace server
