/*
 * Logs a summary of a refused event file and removes it; the tracker also uses DeleteEventFile for
 * files that were sent or are too old.
 */
#include "sdk/analytics/KelRejectedEventFileHandler.h"

#include <algorithm>
#include <filesystem>

#include "sdk/analytics/AnalyticsLogger.h"
#include "sdk/core/LogCategory.h"

namespace sdk {
static constexpr const char* tag = "Tracker";

// Deletes the file, since the server would reject it again.
void KelRejectedEventFileHandler::HandleBadRequest(const std::string& path, const std::vector<std::string>& lines) {
  // An event line is a JSON object, so one like {"a":1 was probably cut off.
  const bool isCut = std::ranges::any_of(lines, [](const std::string& line) { return !line.ends_with('}'); });
  AnalyticsLog().ErrorTag(tag,
                          "KEL rejected the event file (total={0} truncation_likely={1}). Please check the events "
                          "console for more information.",
                          lines.size(), isCut ? "True" : "False");
  DeleteEventFile(path);
}

void DeleteEventFile(const std::string& path) {
  std::error_code error;
  std::filesystem::remove(path, error);
  // A file that is already gone sets no error, so it passes silently.
  if (!error) return;
  const std::filesystem::filesystem_error failure("cannot delete the event file", path, error);
  AnalyticsLogger::WrappedCustomLogException(tag, std::make_exception_ptr(failure));
}

}  // namespace sdk
