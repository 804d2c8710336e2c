#pragma once
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"
#include "base/Time.h"

namespace server {

// The account as the server tells it. Empty texts and lists for what it does not say; a date of the year 1 likewise.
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
  std::optional<server::Account> Account;  // the one that both are now, if the server tells it
};

// What the server answers to an echo: the addresses from which it was asked.
struct EchoResponse {
  std::vector<std::string> Ips;
};

// How linking a login provider ended, and what the player chose when two accounts met.
enum class LinkResult { Success = 0, Fail = 1, Cancel = 2, AnotherAccountAlreadyExists = 3 };
const base::EnumNames& NamesOf(LinkResult);
enum class AccountMergeOption { KeepCurrent = 0, KeepOther = 1, Cancel = 2 };
const base::EnumNames& NamesOf(AccountMergeOption);

}  // namespace server
