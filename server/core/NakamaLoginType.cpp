/*
 * Converts login types to and from their stored names, and answers which providers and identity
 * groups are linked. ToName and TryParse share one table of names. A snapshot drops duplicates
 * when it is built, and its queries are plain searches.
 */
#include "server/core/NakamaLoginType.h"

#include <algorithm>
#include <array>

namespace server {
ENUM_NAMES(AuthIdentityGroup, Google, Apple, GameCenter, Email)

static constexpr std::array names = {"Apple",      "GooglePlayGames", "EmailPassword", "Mock",
                                     "GameCenter", "EmailCode",       "GoogleSignIn",  "Device"};

std::string NakamaLoginTypeNames::ToName(NakamaLoginType loginType) {
  // The position in the table is the enum's number, so the table's order must follow the enum. A
  // number outside it, negative ones included, comes back as digits, which TryParse does not
  // accept.
  const auto number = static_cast<std::size_t>(loginType);
  return number < names.size() ? names[number] : std::to_string(static_cast<int>(loginType));
}

std::optional<NakamaLoginType> NakamaLoginTypeNames::TryParse(const std::string& name) {
  // Two short names are accepted besides the table; ToName never writes them.
  if (name == "Email") return NakamaLoginType::EmailPassword;
  if (name == "Google") return NakamaLoginType::GooglePlayGames;
  const auto found = std::ranges::find(names, name);
  if (found == names.end()) return std::nullopt;
  return static_cast<NakamaLoginType>(found - names.begin());
}

template <class T>
static std::vector<T> EachOnce(const std::vector<T>& all) {
  std::vector<T> once;
  for (const T one : all) {
    // Keeps the first of equal entries and their order: Apple, Mock, Apple becomes Apple, Mock.
    if (std::ranges::find(once, one) == once.end()) once.push_back(one);
  }
  return once;
}

LinkedProvidersSnapshot::LinkedProvidersSnapshot(const std::vector<NakamaLoginType>& providers,
                                                 const std::vector<AuthIdentityGroup>& linkedGroups)
    : Providers(EachOnce(providers)), LinkedGroups(EachOnce(linkedGroups)) {}
const LinkedProvidersSnapshot& LinkedProvidersSnapshot::Empty() {
  static const LinkedProvidersSnapshot& empty = *new LinkedProvidersSnapshot;
  return empty;
}

bool LinkedProvidersSnapshot::IsLinked(NakamaLoginType loginType) const {
  return std::ranges::find(Providers, loginType) != Providers.end();
}
bool LinkedProvidersSnapshot::IsGroupLinked(AuthIdentityGroup group) const {
  return std::ranges::find(LinkedGroups, group) != LinkedGroups.end();
}

}  // namespace server
