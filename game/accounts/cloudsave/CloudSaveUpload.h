#pragma once
#include <exception>
#include <set>
#include <string>
#include <vector>

#include "base/SharedTask.h"
#include "game/accounts/cloudsave/CloudSaveWork.h"

namespace game {

// Uploads sections of the save together, merged with the cloud's copies.
class CloudSaveUpload {
 public:
  struct Unsent {
    std::string section;
    std::exception_ptr why;  // null: the server could not be asked for the cloud's copy
  };
  // Returns the sections that have not arrived. Sections that the settings switch off are neither uploaded nor
  // returned. With a `progressId`, see CloudWallet, the sections replace the cloud's copies.
  static base::SharedTask<std::vector<Unsent>> RunAsync(CloudSaveWork work, std::set<std::string> sections,
                                                        std::string progressId = "");
};

}  // namespace game
