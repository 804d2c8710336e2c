#pragma once
#include <string>

namespace game {

// Counts how often the game went to the background, which is when phones make their backups. The count is stored in the
// preferences, and in a file beside the sections of the save. Phones back up preferences and files at different times.
// After a phone was set up from such backups, the two counts show whether the preferences are the older part.
class SaveVisits {
 public:
  static bool ArePreferencesOlder(const std::string& folder);  // `folder` has the files of the save
  // Call it when everything is stored. Blocks until the count is on the disk, in the preferences first: otherwise they
  // would look too old after a kill.
  static void Count(const std::string& folder);
  static void DeleteFile(const std::string& folder);
};

}  // namespace game
