#pragma once
#include <exception>
#include <set>
#include <string>
#include <vector>

#include "base/SharedTask.h"
#include "game/accounts/cloud/CloudSaveWork.h"

namespace game {

// Takes sections of the save to the cloud, merged with what that has, all of them with one call of the server.
class CloudSaveUpload {
 public:
  struct Unsent {
    std::string section;
    std::exception_ptr why;  // none: nobody can tell yet what the cloud has
  };
  // Gives those that have not arrived. Leaves out what the settings switch off. With a `progressId`, see CloudWallet,
  // they replace what the cloud has.
  static base::SharedTask<std::vector<Unsent>> RunAsync(CloudSaveWork work, std::set<std::string> sections,
                                                        std::string progressId = "");
};

}  // namespace game
