#pragma once
#include <string>
#include <vector>

namespace sdk {

// What becomes of a file of events that the analytics server calls malformed. From any thread.
class KelRejectedEventFileHandler {
 public:
  static void HandleBadRequest(const std::string& path, const std::vector<std::string>& lines);  // those that were sent
};

void DeleteEventFile(const std::string& path);  // a failure is logged

}  // namespace sdk
