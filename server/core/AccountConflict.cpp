#include "server/core/AccountConflict.h"

#include "base/Errors.h"

namespace server {

base::SharedTask<AccountConflictIncomingPreview> AccountConflict::PreviewIncomingAsync(
    base::CancellationToken token) const {
  if (!PreviewIncomingHook) {
    throw base::InvalidOperation(
        "PreviewIncomingAsync is not available for this AccountConflict instance: it was constructed without preview "
        "capability (e.g. via the public constructor).");
  }
  return PreviewIncomingHook(std::move(token));
}

}  // namespace server
