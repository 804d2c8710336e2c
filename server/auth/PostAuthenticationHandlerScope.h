#pragma once
#include <string>

#include "base/FlowLocal.h"

namespace server {

// An OnPostAuthentication handler, and all work that it has started, can ask here which account is being announced. The
// announcement waits for the handler, so the handler must not wait for the announcement.
class PostAuthenticationHandlerScope {
 public:
  static std::string AnnouncedUserId() { return userId_.Get(); }  // empty outside such a handler
  [[nodiscard]] static auto Enter(std::string userId) { return userId_.Set(std::move(userId)); }

 private:
  inline static const base::FlowLocal<std::string> userId_;
};

}  // namespace server
