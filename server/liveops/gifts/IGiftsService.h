#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/SharedEvent.h"
#include "sdk/core/Result.h"

namespace server {

enum class GiftType { Support = 0, WebStore = 1 };  // values as the server sends them

// Items that player support or the web store has sent to the player.
struct Gift {
  std::string Id;
  std::map<std::string, int> Items;  // amounts
  std::string Message;
  int SentAtUnixSecs = 0, ClaimedAtUnixSecs = 0;
  GiftType Type = GiftType::Support;
  std::optional<std::string> BundleSku;  // the product that was bought; empty for other gifts
};

enum class GiftsError { Success = 0, NotReady = 1, Cancelled = 2, RequestFailed = 3, InvalidArgument = 4 };
const base::EnumNames& NamesOf(GiftsError);

// Registered in the service registry while the server client runs. Thread-safe; never throws.
class IGiftsService {
 public:
  using Pending = sdk::Result<std::vector<Gift>, GiftsError>;
  virtual ~IGiftsService() = default;
  virtual base::SharedTask<> ShutdownAsync() = 0;
  virtual bool IsReady() const = 0;
  virtual base::FreeTask<Pending> GetPendingGiftsAsync(base::CancellationToken token = {}) = 0;

  // Raised on the main thread after a sign-in if there are gifts. Needs GiftsModule::SetAutoFetchPendingGiftsOnAuth.
  base::SharedEvent<void(const std::vector<Gift>&)> OnPendingGiftsAfterAuth{"OnPendingGiftsAfterAuth"};
};

}  // namespace server
