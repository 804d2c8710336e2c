#pragma once
#include <atomic>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "tests/server/support/StandInServer.h"

// Who is there, as the stand-in server sees it, by pings and over streams. A new stream is told about all friends.
class StandInPresence {
 public:
  explicit StandInPresence(std::shared_ptr<StandInServer> server);

  // What the server was told of a player, in order: "Online", "Offline", and "gone" when his stream ended.
  std::vector<std::string> Seen(const std::string& userId) const;
  std::size_t OpenStreams() const;
  std::atomic<int> nextPingSeconds = 0;
  std::atomic<bool> isSilent = false;     // new streams hear nothing
  std::atomic<bool> hasConflict = false;  // another installation is active on each account
  std::function<void()> opening;          // called while a stream opens

  void SetFriend(const std::string& userId, int status);  // everybody's; told to all streams
  void Ask();                                             // all streams, to be answered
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
