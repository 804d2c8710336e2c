/*
 * Runs the preview function that a conflict may carry, and turns its absence into a failed task
 * instead of a throw.
 */
#include "server/core/session/AccountConflict.h"

#include "base/Errors.h"
#include "sdk/core/AsyncExtensions.h"

namespace server {

base::SharedTask<AccountConflictIncomingPreview> AccountConflict::PreviewIncomingAsync(
    base::CancellationToken token) const {
  if (!PreviewIncomingHook) {
    return base::FailedTask<AccountConflictIncomingPreview>(std::make_exception_ptr(base::InvalidOperation(
        "PreviewIncomingAsync is not available for this AccountConflict instance: it was constructed without preview "
        "capability (e.g. via the public constructor).")));
  }
  // The lambda holds its own hook and token, so it does not need this conflict to stay alive.
  return sdk::InvokeAsync([hook = PreviewIncomingHook, token = std::move(token)] { return hook(token); });
}

}  // namespace server
