#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "base/Time.h"

namespace server {

// The user of an account, as described by the server. What the server does not tell is an empty text or list, or a date
// in the year 1.
struct User {
  std::string Id, DisplayName, CountryCode, AvatarId, AvatarUrl, FrameId;
  std::vector<std::string> BadgeIds;
  std::string FacebookId, GoogleId, AppleId, GameCenterId;
  base::Date CreateTime, UpdateTime;  // UTC
  std::vector<std::string> DeviceIds, MorvikIds;
};

struct Device {
  std::string Id;
};

struct Account {
  std::optional<server::User> User;
  std::string Email;
  std::vector<Device> Devices;
  std::optional<base::Date> DisableTime;
};

enum class UnlinkDeviceStatus { Failure = 0, Success = 1, FailureIdNotFound = 2, FailureOnlyLoginMethod = 3 };
const base::EnumNames& NamesOf(UnlinkDeviceStatus);
struct UnlinkDeviceResult {
  UnlinkDeviceStatus Status = UnlinkDeviceStatus::Failure;
};
struct DeleteAccountResult {
  bool Success = false;
};
struct MergeAccountResult {
  std::optional<server::Account> Account;  // the merged account, if the server sends it
};

// The server's response to an echo: the addresses from which the call came.
struct EchoResponse {
  std::vector<std::string> Ips;
};

// The result of linking a login, and the player's choice between two accounts.
enum class LinkResult { Success = 0, Fail = 1, Cancel = 2, AnotherAccountAlreadyExists = 3 };
const base::EnumNames& NamesOf(LinkResult);
enum class AccountMergeOption { KeepCurrent = 0, KeepOther = 1, Cancel = 2 };
const base::EnumNames& NamesOf(AccountMergeOption);

}  // namespace server
