#pragma once
#include <sys/types.h>

#include <atomic>
#include <string>

#include "base/Time.h"

// The stand-in server in a process of its own, for games that are killed and started again beside it. Its clock is the
// calendar of the test, so that locks, sessions and slow answers last as long as the games think they do. Fork games
// from the process that has made it; they may ask it as well, one process at a time.
class ServerProcess {
 public:
  explicit ServerProcess(base::Date now);
  ~ServerProcess();
  ServerProcess(const ServerProcess&) = delete;
  ServerProcess& operator=(const ServerProcess&) = delete;

  const std::string& Url() const { return url_; }
  void SetDate(base::Date now);  // to be called in each frame of a game: while it stands, nothing slow is answered

  std::string AccountOfGoogle(const std::string& googleId) const;  // a user id; empty when it leads to no account
  std::string StoredIn(const std::string& userId, const std::string& key) const;  // JSON; empty without such an object
  void Disturb(int calls, unsigned seed) const;  // so many of the next calls are slow, refused or cut
  void CalmDown() const;

 private:
  struct Shared {  // with all processes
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
