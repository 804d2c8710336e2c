#include "base/SharedEvent.h"

namespace base {

// "... MethodIdentity() [method = &sdk::Sync::Retry]" gives "Sync.Retry".
std::string detail::MethodName(std::string_view function) {
  const std::size_t start = function.find("method = &");
  if (start == function.npos) return "handler";
  std::string name(function.substr(start + 10));
  name.resize(std::min(name.find_first_of("];"), name.size()));
  const std::size_t method = name.rfind("::");
  if (method == name.npos) return name;
  const std::size_t type = name.rfind("::", method - 1);
  return name.substr(type == name.npos ? 0 : type + 2, method - (type == name.npos ? 0 : type + 2)) + "." +
         name.substr(method + 2);
}

}  // namespace base
