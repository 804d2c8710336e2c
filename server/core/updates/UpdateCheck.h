#pragma once
#include <string>

#include "base/Record.h"
#include "base/SharedTask.h"
#include "server/core/ExtensionSlot.h"

namespace server {

// The platforms with update checks.
enum class MobilePlatform { Android = 0, Ios = 1 };
struct MobilePlatformExtensions {
  // Takes Device::PlatformName in any letter case. Throws for other platforms.
  static MobilePlatform FromRuntimePlatform(const std::string& runtimePlatform);
};

// The server's answer for this version of the game: the player must update, should update, or need not.
enum class UpdateCheckAction { Force = 0, Recommend = 1, None = 2 };
const base::EnumNames& NamesOf(UpdateCheckAction);

struct UpdateCheckResponse {
  std::string UpdateUrl;  // where to get the newer version
  UpdateCheckAction Action = UpdateCheckAction::Force;
  static const base::Record& Fields();
};

enum class UpdateCheckResolution { Proceed = 0, Block = 1 };

// Tells the player about an update. The server is asked for updates only if the game has registered a resolver. If the
// update is recommended, Block ends the start of the server client. A forced update ends it whatever Resolve returns.
// Main thread only.
class IUpdateCheckResolver {
 public:
  virtual ~IUpdateCheckResolver() = default;
  virtual base::SharedTask<UpdateCheckResolution> Resolve(UpdateCheckResponse response,
                                                          base::CancellationToken token) = 0;
};
using UpdateCheckResolverRegistry = ExtensionSlot<IUpdateCheckResolver>;

}  // namespace server
