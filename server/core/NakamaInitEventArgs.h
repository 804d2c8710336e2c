#pragma once
#include <string>

#include "base/Record.h"
#include "server/core/settings/NakamaEnvironment.h"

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

// Hints for developers: what to do about a failed start. A hint may be empty.
class NakamaInitActionHints {
 public:
  static NakamaInitErrorCode Parse(const std::string& errorCode);
  static std::string For(NakamaInitResult result, NakamaInitErrorCode code);
  // The part of For that handles ConnectionFailed and AuthenticationFailed. Never returns an empty hint.
  static std::string ForFailure(NakamaInitResult result, NakamaInitErrorCode code);
};

struct NakamaInitEventArgs {
  explicit NakamaInitEventArgs(NakamaInitResult result = NakamaInitResult::Cancelled,
                               NakamaEnvironment environment = NakamaEnvironment::Development, std::string userId = "",
                               const std::string& errorMessage = "", std::string updateUrl = "",
                               std::string errorCode = "");
  NakamaInitResult Result;
  NakamaEnvironment Environment;
  std::string UserId;
  std::string ErrorMessage;  // see ResolveErrorMessage
  std::string UpdateUrl;     // with UpdateRequired
  std::string ErrorCode;     // the name of a NakamaInitErrorCode

  bool IsSuccess() const { return Result == NakamaInitResult::Success; }
  NakamaInitErrorCode Code() const { return NakamaInitActionHints::Parse(ErrorCode); }
  std::string ActionHint() const { return NakamaInitActionHints::For(Result, Code()); }
  // Returns `explicitMessage`. If it is blank, returns a description of the failure instead, or an empty text for
  // Success, Cancelled and SignedOut.
  static std::string ResolveErrorMessage(NakamaInitResult result, const std::string& explicitMessage);
};

}  // namespace server
