#pragma once
#include <string>
#include <vector>

namespace sdk {

// Handles files of events that the analytics server rejects as malformed. Thread-safe.
class KelRejectedEventFileHandler {
 public:
  // `lines`: the sent events.
  static void HandleBadRequest(const std::string& path, const std::vector<std::string>& lines);
};

void DeleteEventFile(const std::string& path);  // logs failures

}  // namespace sdk
