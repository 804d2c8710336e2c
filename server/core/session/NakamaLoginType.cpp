/*
 * Converts login types to and from their names, and keeps the linked logins of an account as two
 * short lists without duplicates.
 */
#include "server/core/session/NakamaLoginType.h"

#include <algorithm>

namespace server {
ENUM_NAMES(AuthIdentityGroup, Google, Apple, GameCenter, Email)

const base::EnumNames& NamesOf(NakamaLoginType) {
  // The values 2 and 1 appear twice. The names of earlier releases come last, so a search by value
  // from the front meets the current name first.
  static constexpr base::EnumNames::Entry entries[] = {
      {"Apple", 0},     {"GooglePlayGames", 1}, {"EmailPassword", 2}, {"Mock", 3},  {"GameCenter", 4},
      {"EmailCode", 5}, {"GoogleSignIn", 6},    {"Device", 7},        {"Email", 2}, {"Google", 1}};
  static constexpr base::EnumNames names{entries};
  return names;
}

std::string NakamaLoginTypeNames::ToName(NakamaLoginType loginType) { return base::NameOf(loginType); }

std::optional<NakamaLoginType> NakamaLoginTypeNames::TryParse(const std::string& name) {
  // Compares the exact text, including upper and lower case. "Google" gives GooglePlayGames, not
  // GoogleSignIn, because its value is 1.
  for (const base::EnumNames::Entry& entry : NamesOf(NakamaLoginType()).entries) {
    if (entry.name == name) return static_cast<NakamaLoginType>(entry.value);
  }
  return std::nullopt;
}

template <class T>
static std::vector<T> EachOnce(const std::vector<T>& all) {
  // Keeps the first of equal values and the order: {Google, Apple, Google} becomes {Google,
  // Apple}.
  std::vector<T> once;
  for (const T one : all) {
    if (std::ranges::find(once, one) == once.end()) once.push_back(one);
  }
  return once;
}

LinkedProvidersSnapshot::LinkedProvidersSnapshot(const std::vector<NakamaLoginType>& providers,
                                                 const std::vector<AuthIdentityGroup>& linkedGroups)
    : Providers(EachOnce(providers)), LinkedGroups(EachOnce(linkedGroups)) {}
const LinkedProvidersSnapshot& LinkedProvidersSnapshot::Empty() {
  // Never deleted, so the reference stays valid even while other static objects are destroyed at
  // exit.
  static const LinkedProvidersSnapshot& empty = *new LinkedProvidersSnapshot;
  return empty;
}

// Looks for the exact type: GooglePlayGames in the list does not make GoogleSignIn linked. Groups
// have their own list, which is not derived from this one.
bool LinkedProvidersSnapshot::IsLinked(NakamaLoginType loginType) const {
  return std::ranges::find(Providers, loginType) != Providers.end();
}
bool LinkedProvidersSnapshot::IsGroupLinked(AuthIdentityGroup group) const {
  return std::ranges::find(LinkedGroups, group) != LinkedGroups.end();
}

}  // namespace server
