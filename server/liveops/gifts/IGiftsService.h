#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "base/SharedEvent.h"
#include "sdk/core/Result.h"

namespace server {

enum class GiftType { Support = 0, WebStore = 1 };  // the server's numbers

// Items that player support or the web store has sent to the player.
struct Gift {
  std::string Id;
  std::map<std::string, int> Items;  // amounts
  std::string Message;
  int SentAtUnixSecs = 0, ClaimedAtUnixSecs = 0;
  GiftType Type = GiftType::Support;
  std::optional<std::string> BundleSku;  // what was bought; none for gifts that were not
};

enum class GiftsError { Success = 0, NotReady = 1, Cancelled = 2, RequestFailed = 3, InvalidArgument = 4 };
const base::EnumNames& NamesOf(GiftsError);

// Found in the service registry while the server client runs. From any thread; never throws.
class IGiftsService {
 public:
  using Pending = sdk::Result<std::vector<Gift>, GiftsError>;
  virtual ~IGiftsService() = default;
  virtual base::SharedTask<> ShutdownAsync() = 0;
  virtual bool IsReady() const = 0;
  virtual base::SharedTask<Pending> GetPendingGiftsAsync(base::CancellationToken token = {}) = 0;

  // After a sign-in, when there are any, if GiftsModule fetches them then. On the main thread.
  base::SharedEvent<void(const std::vector<Gift>&)> OnPendingGiftsAfterAuth{"OnPendingGiftsAfterAuth"};
};

}  // namespace server
