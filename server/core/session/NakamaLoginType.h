#pragma once
#include <iterator>
#include <optional>
#include <string>
#include <vector>

#include "base/Record.h"

namespace server {

// The ways to sign in.
enum class NakamaLoginType {
  Apple = 0,
  GooglePlayGames = 1,
  EmailPassword = 2,
  Mock = 3,
  GameCenter = 4,
  EmailCode = 5,
  GoogleSignIn = 6,
  Device = 7,
};
inline constexpr NakamaLoginType AllLoginTypes[] = {NakamaLoginType::Apple,         NakamaLoginType::GooglePlayGames,
                                                    NakamaLoginType::EmailPassword, NakamaLoginType::Mock,
                                                    NakamaLoginType::GameCenter,    NakamaLoginType::EmailCode,
                                                    NakamaLoginType::GoogleSignIn,  NakamaLoginType::Device};
static_assert(std::size(AllLoginTypes) == static_cast<std::size_t>(NakamaLoginType::Device) + 1);
const base::EnumNames& NamesOf(NakamaLoginType);  // also has "Email" and "Google", names of earlier releases

// The names of login types in analytics events and stored data.
class NakamaLoginTypeNames {
 public:
  static std::string ToName(NakamaLoginType loginType);                     // returns the number of an unknown type
  static std::optional<NakamaLoginType> TryParse(const std::string& name);  // also accepts names of earlier releases
  static bool IsLegacyName(const std::string& name) { return name == "Email" || name == "Google"; }
};

// Groups of login types that lead to the same identity. An account has at most one identity of each group.
enum class AuthIdentityGroup { Google = 0, Apple = 1, GameCenter = 2, Email = 3 };
const base::EnumNames& NamesOf(AuthIdentityGroup);

// The logins that lead to the account, without duplicates.
struct LinkedProvidersSnapshot {
  explicit LinkedProvidersSnapshot(const std::vector<NakamaLoginType>& providers = {},
                                   const std::vector<AuthIdentityGroup>& linkedGroups = {});
  static const LinkedProvidersSnapshot& Empty();
  std::vector<NakamaLoginType> Providers;
  std::vector<AuthIdentityGroup> LinkedGroups;
  bool IsLinked(NakamaLoginType loginType) const;
  bool IsGroupLinked(AuthIdentityGroup group) const;
};

}  // namespace server
