#pragma once
#include <algorithm>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/Errors.h"

namespace server {

// The containers of a live feature by id, in the order in which they were bound.
template <class Container>
class LiveOpsContainerMap {
 public:
  using Entry = std::pair<std::string, std::shared_ptr<Container>>;

  void Add(std::string id, std::shared_ptr<Container> container) {
    entries_.emplace_back(std::move(id), std::move(container));
  }
  bool empty() const { return entries_.empty(); }
  std::size_t size() const { return entries_.size(); }
  auto begin() const { return entries_.begin(); }
  auto end() const { return entries_.end(); }
  auto find(const std::string& id) const { return std::ranges::find(entries_, id, &Entry::first); }
  bool contains(const std::string& id) const { return find(id) != end(); }
  const std::shared_ptr<Container>& at(const std::string& id) const {
    const auto found = find(id);
    if (found == end()) throw base::ArgumentError("Unknown container '" + id + "'.", "id");
    return found->second;
  }

 private:
  std::vector<Entry> entries_;
};

}  // namespace server
