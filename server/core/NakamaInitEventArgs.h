#pragma once
#include <string>

#include "base/Record.h"
#include "server/core/NakamaEnvironment.h"

namespace server {

enum class NakamaInitResult {
  Success = 0,
  SettingsNotFound = 1,
  ConnectionFailed = 2,
  AuthenticationFailed = 3,
  Cancelled = 4,
  UpdateRequired = 5,
  SignedOut = 6,
};
const base::EnumNames& NamesOf(NakamaInitResult);

enum class NakamaInitErrorCode {
  None = 0,
  DnsLookupFailed = 1,
  ConnectionTimeout = 2,
  NetworkUnavailable = 3,
  AuthFailed = 4,
  Other = 5,
};
const base::EnumNames& NamesOf(NakamaInitErrorCode);

// How the start of the server client ended. `ErrorCode` is the name of a NakamaInitErrorCode.
struct NakamaInitEventArgs {
  NakamaInitResult Result = NakamaInitResult::Cancelled;
  NakamaEnvironment Environment = NakamaEnvironment::Development;
  std::string UserId = {};
  std::string ErrorMessage = {};
  std::string UpdateUrl = {};  // with UpdateRequired
  std::string ErrorCode = {};

  bool IsSuccess() const { return Result == NakamaInitResult::Success; }
  NakamaInitErrorCode Code() const;
  std::string Message() const;     // the error's, or what the result means
  std::string ActionHint() const;  // what a developer can do about it; may be empty
};

}  // namespace server
