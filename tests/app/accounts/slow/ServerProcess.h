#pragma once
#include <sys/types.h>

#include <atomic>
#include <string>

#include "base/Time.h"

// Runs the stand-in server in its own process, for games that are killed and started again beside it. Its clock is the
// test's calendar, so that locks, sessions and slow answers last as long as the games expect. Fork games from the
// process that has created it. They may call it, too, one process at a time.
class ServerProcess {
 public:
  explicit ServerProcess(base::Date now);
  ~ServerProcess();
  ServerProcess(const ServerProcess&) = delete;
  ServerProcess& operator=(const ServerProcess&) = delete;

  const std::string& Url() const { return url_; }
  // Call it in each frame of a game: while the date stands still, slow answers do not come.
  void SetDate(base::Date now);

  // Returns a user id, or an empty text if it leads to no account.
  std::string AccountOfGoogle(const std::string& googleId) const;
  // Returns JSON, or an empty text if there is no such object.
  std::string StoredIn(const std::string& userId, const std::string& key) const;
  void Disturb(int calls, unsigned seed) const;  // so many of the next calls are slow, refused or cut
  void CalmDown() const;

 private:
  struct Shared {  // shared with all processes
    std::atomic<std::int64_t> ticks;
    std::atomic<int> requests;
  };
  [[noreturn]] void Serve(int requests) const;
  std::string Ask(const std::string& request) const;

  Shared* shared_;
  pid_t process_ = 0;
  int requests_ = 0;
  std::string url_;
};
