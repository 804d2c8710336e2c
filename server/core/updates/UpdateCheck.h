#pragma once
#include <string>

#include "base/Record.h"
#include "base/SharedTask.h"
#include "server/core/ExtensionSlot.h"

namespace server {

// For which the server keeps versions apart.
enum class MobilePlatform { Android = 0, Ios = 1 };
struct MobilePlatformExtensions {
  // Device::PlatformName, in whatever letter case; throws for any other kind.
  static MobilePlatform FromRuntimePlatform(const std::string& runtimePlatform);
};

// Whether the server still serves this version of the game.
enum class UpdateCheckAction { Force = 0, Recommend = 1, None = 2 };
const base::EnumNames& NamesOf(UpdateCheckAction);

struct UpdateCheckResponse {
  std::string UpdateUrl;  // where the newer one is
  UpdateCheckAction Action = UpdateCheckAction::Force;
  static const base::Record& Fields();
};

enum class UpdateCheckResolution { Proceed = 0, Block = 1 };

// The game's update wall. Main thread.
class IUpdateCheckResolver {
 public:
  virtual ~IUpdateCheckResolver() = default;
  virtual base::SharedTask<UpdateCheckResolution> Resolve(UpdateCheckResponse response,
                                                          base::CancellationToken token) = 0;
};
using UpdateCheckResolverRegistry = ExtensionSlot<IUpdateCheckResolver>;

}  // namespace server
