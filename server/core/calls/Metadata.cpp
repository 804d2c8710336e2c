/*
 * Finds a header's value by key in any case; the first match wins, and the pointer refers into
 * entries_.
 */
#include "server/core/calls/Metadata.h"

#include "base/Letters.h"

namespace server {

const std::string* Metadata::Find(std::string_view key) const {
  const auto found =
      std::ranges::find_if(entries_, [key](const Entry& entry) { return base::IsSameInAnyCase(entry.key, key); });
  return found == entries_.end() ? nullptr : &found->value;
}

}  // namespace server
