/*
 * Describes how a start of the server connection ended, with a readable message and a hint for
 * developers. The constructor fills in a message where the caller gave none. The hint is worked
 * out on demand: Parse turns the stored error code text into an enum, For chooses by result, and
 * the two kinds of failure that depend on the code go on to ForFailure. Nothing here keeps shared
 * state.
 */
#include "server/core/NakamaInitEventArgs.h"

#include <algorithm>

#include "base/Letters.h"

namespace server {
using Code_ = NakamaInitErrorCode;

ENUM_NAMES(NakamaInitResult, Success, SettingsNotFound, ConnectionFailed, AuthenticationFailed, Cancelled,
           UpdateRequired, SignedOut)
ENUM_NAMES(NakamaInitErrorCode, None, DnsLookupFailed, ConnectionTimeout, NetworkUnavailable, AuthFailed, Other)

NakamaInitErrorCode NakamaInitActionHints::Parse(const std::string& errorCode) {
  // No text means that no error was given, which differs from a text that is unknown: "" gives
  // None, "Foo" gives Other. The comparison is exact, so "dnslookupfailed" is Other too.
  if (errorCode.empty()) return Code_::None;
  const auto& entries = NamesOf(Code_::None).entries;
  const auto found = std::ranges::find_if(entries, [&](const auto& entry) { return entry.name == errorCode; });
  return found == entries.end() ? Code_::Other : static_cast<Code_>(found->value);
}

// The message is resolved once, here. Changing Result afterwards does not change ErrorMessage,
// whereas ActionHint follows the current fields.
NakamaInitEventArgs::NakamaInitEventArgs(NakamaInitResult result, NakamaEnvironment environment, std::string userId,
                                         const std::string& errorMessage, std::string updateUrl, std::string errorCode)
    : Result(result),
      Environment(environment),
      UserId(std::move(userId)),
      ErrorMessage(ResolveErrorMessage(result, errorMessage)),
      UpdateUrl(std::move(updateUrl)),
      ErrorCode(std::move(errorCode)) {}

std::string NakamaInitEventArgs::ResolveErrorMessage(NakamaInitResult result, const std::string& explicitMessage) {
  // Success returns the given text even when it is blank, so a success never gets a failure
  // description.
  if (result == NakamaInitResult::Success || !base::IsBlank(explicitMessage)) return explicitMessage;
  switch (result) {
    case NakamaInitResult::SettingsNotFound:
      return "Nakama settings asset not found in Resources.";
    case NakamaInitResult::ConnectionFailed:
      return "Failed to connect to the Nakama server.";
    case NakamaInitResult::AuthenticationFailed:
      return "Authentication with the Nakama server failed.";
    case NakamaInitResult::UpdateRequired:
      return "An application update is required before initialization can proceed.";
    // Both are outcomes without a fault to describe, so the message stays empty unless the caller
    // gave one.
    case NakamaInitResult::Cancelled:
    case NakamaInitResult::SignedOut:
      return "";
    // Reached by a result without a case above, so a newly added one still gets a message with its
    // name.
    default:
      return "Nakama initialization failed: " + base::NameOf(result);
  }
}

std::string NakamaInitActionHints::ForFailure(NakamaInitResult result, Code_ code) {
  // A precise code wins over the result: ConnectionTimeout gives the same hint for
  // ConnectionFailed and AuthenticationFailed. None, AuthFailed and Other say too little and fall
  // through to the choice by result below.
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
  // Also the answer for any result other than ConnectionFailed, which is why this method never
  // returns an empty hint.
  return "The server refused the authentication or it failed unexpectedly: check this environment's server key in "
         "Project Settings > Morvik > Nakama and the server logs, then call InitializeAsync again.";
}

std::string NakamaInitActionHints::For(NakamaInitResult result, Code_ code) {
  switch (result) {
    case NakamaInitResult::ConnectionFailed:
    case NakamaInitResult::AuthenticationFailed:
      return ForFailure(result, code);
    case NakamaInitResult::UpdateRequired:
      return "Show the game's update screen and open UpdateUrl; do not continue past initialization.";
    case NakamaInitResult::SettingsNotFound:
      return "Create the Nakama settings in Project Settings > Morvik > Nakama, or open Window > Morvik > Nakama > "
             "Welcome.";
    // Success, Cancelled and SignedOut end here: there is nothing for a developer to repair.
    default:
      return "";
  }
}

}  // namespace server
