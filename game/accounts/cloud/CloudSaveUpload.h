#pragma once
#include <exception>
#include <set>
#include <string>
#include <vector>

#include "base/SharedTask.h"
#include "game/accounts/cloud/CloudSaveWork.h"

namespace game {

// Uploads sections of the save together, merged with the cloud's copies.
class CloudSaveUpload {
 public:
  struct Unsent {
    std::string section;
    std::exception_ptr why;  // null: the cloud's copy cannot be read yet
  };
  // Returns the sections that have not arrived. Leaves out sections that the settings switch off. With a `progressId`,
  // see CloudWallet, the sections replace the cloud's copies.
  static base::SharedTask<std::vector<Unsent>> RunAsync(CloudSaveWork work, std::set<std::string> sections,
                                                        std::string progressId = "");
};

}  // namespace game
