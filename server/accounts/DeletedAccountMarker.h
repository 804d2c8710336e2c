#pragma once
#include <optional>
#include <string>
#include <utility>

namespace server {

enum class DeletedAccountState { NotDeleted = 0, Unconfirmed = 1, Confirmed = 2 };

// Tells the next sign-out that the account is deleted, or may be. Main thread.
class DeletedAccountMarker {
 public:
  void Note(std::string userId, bool confirmed) { mark_ = Mark{std::move(userId), confirmed}; }
  // Returns the state of this user's account, and forgets it: a second call returns NotDeleted.
  DeletedAccountState Consume(const std::string& signingOutUserId) {
    if (!mark_ || mark_->userId != signingOutUserId) return DeletedAccountState::NotDeleted;
    return std::exchange(mark_, std::nullopt)->isConfirmed ? DeletedAccountState::Confirmed
                                                           : DeletedAccountState::Unconfirmed;
  }

 private:
  struct Mark {
    std::string userId;
    bool isConfirmed;
  };
  std::optional<Mark> mark_;
};

}  // namespace server
