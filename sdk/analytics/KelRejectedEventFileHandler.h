#pragma once
#include <string>
#include <vector>

namespace sdk {

// Logs that the analytics server has rejected a file of events as malformed, and deletes the file. Thread-safe.
class KelRejectedEventFileHandler {
 public:
  // `lines`: the events in the file.
  static void HandleBadRequest(const std::string& path, const std::vector<std::string>& lines);
};

void DeleteEventFile(const std::string& path);  // logs failures

}  // namespace sdk
