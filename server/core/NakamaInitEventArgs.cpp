#include "server/core/NakamaInitEventArgs.h"

#include <algorithm>

#include "base/Letters.h"
#include "base/Text.h"

namespace server {
using Code_ = NakamaInitErrorCode;

ENUM_NAMES(NakamaInitResult, Success, SettingsNotFound, ConnectionFailed, AuthenticationFailed, Cancelled,
           UpdateRequired, SignedOut)
ENUM_NAMES(NakamaInitErrorCode, None, DnsLookupFailed, ConnectionTimeout, NetworkUnavailable, AuthFailed, Other)

NakamaInitErrorCode NakamaInitEventArgs::Code() const {
  if (ErrorCode.empty()) return Code_::None;
  const auto& entries = NamesOf(Code_::None).entries;
  const auto found = std::ranges::find_if(entries, [this](const auto& entry) { return entry.name == ErrorCode; });
  return found == entries.end() ? Code_::Other : static_cast<Code_>(found->value);
}

std::string NakamaInitEventArgs::Message() const {
  if (IsSuccess() || !base::IsBlank(ErrorMessage)) return ErrorMessage;
  switch (Result) {
    case NakamaInitResult::SettingsNotFound:
      return "Nakama settings asset not found in Resources.";
    case NakamaInitResult::ConnectionFailed:
      return "Failed to connect to the Nakama server.";
    case NakamaInitResult::AuthenticationFailed:
      return "Authentication with the Nakama server failed.";
    case NakamaInitResult::UpdateRequired:
      return "An application update is required before initialization can proceed.";
    case NakamaInitResult::Cancelled:
    case NakamaInitResult::SignedOut:
      return "";
    default:
      return "Nakama initialization failed: " + base::NameOf(Result);
  }
}

static std::string HintForFailure(NakamaInitResult result, Code_ code) {
  switch (code) {
    case Code_::DnsLookupFailed:
      return "The server host does not resolve: check this environment's host in Project Settings > Morvik > Nakama, "
             "and the device's DNS or VPN. Then call InitializeAsync again.";
    case Code_::ConnectionTimeout:
      return "The server did not answer in time, or the device was not ready yet (device id store, a previous "
             "authentication still finishing; see ErrorMessage): check the network and that the server is up, then "
             "call InitializeAsync again.";
    case Code_::NetworkUnavailable:
      return "The server could not be reached (device offline, or server down). With a connectivity service "
             "registered, Nakama retries once the device is back online; otherwise call InitializeAsync again.";
    default:
      break;
  }
  if (result == NakamaInitResult::ConnectionFailed) {
    return "Check this environment's host and server key in Project Settings > Morvik > Nakama, and run Morvik > "
           "Nakama > Diagnostics > Full Project Diagnostic (it tests the server with an Echo). Then call "
           "InitializeAsync again.";
  }
  return "The server refused the authentication or it failed unexpectedly: check this environment's server key in "
         "Project Settings > Morvik > Nakama and the server logs, then call InitializeAsync again.";
}

std::string NakamaInitEventArgs::ActionHint() const {
  switch (Result) {
    case NakamaInitResult::ConnectionFailed:
    case NakamaInitResult::AuthenticationFailed:
      return HintForFailure(Result, Code());
    case NakamaInitResult::UpdateRequired:
      return "Show the game's update screen and open UpdateUrl; do not continue past initialization.";
    case NakamaInitResult::SettingsNotFound:
      return "Create the Nakama settings in Project Settings > Morvik > Nakama, or open Window > Morvik > Nakama > "
             "Welcome.";
    default:
      return "";
  }
}

}  // namespace server
