#pragma once
#include <atomic>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "tests/server/support/StandInServer.h"

// The players' presence on the stand-in server, by pings and over streams. A new stream receives all friends.
class StandInPresence {
 public:
  explicit StandInPresence(std::shared_ptr<StandInServer> server);

  // Returns the reported states of a player in order: "Online", "Offline", and "gone" at the end of a stream.
  std::vector<std::string> Seen(const std::string& userId) const;
  std::size_t OpenStreams() const;
  std::atomic<int> nextPingSeconds = 0;
  std::atomic<bool> isSilent = false;     // new streams receive no messages
  std::atomic<bool> hasConflict = false;  // reports another active installation for each account
  std::function<void()> opening;          // called while a stream opens

  void SetFriend(const std::string& userId, int status);  // sets a friend of all players; sent to all streams
  void Ask();                                             // pings all streams
  void CutStreams(server::RpcStatus status = {server::StatusCode::Unavailable, "Connection reset by peer"});

 private:
  using Stream = std::shared_ptr<StandInStream>;
  void Open(const Stream& stream);
  void Note(const std::string& userId, const std::string& what);
  std::vector<Stream> Streams() const;

  mutable std::mutex mutex_;
  std::map<std::string, std::vector<std::string>> seen_;
  std::map<std::string, int> friends_;
  std::set<Stream> streams_;
};
