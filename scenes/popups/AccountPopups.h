#pragma once

namespace engine {
class Templates;
}

namespace scenes {

// The profile's questions about the account: which of two accounts to keep, and whether to sign out or delete the
// account.
void AddAccountPopups(engine::Templates& templates);

}  // namespace scenes
