/*
 * Listens on a loopback port that the system picks, reads one request from each connection and
 * sends what the handler returns. One thread accepts, and each connection is served on a thread of
 * its own, so a handler can run several times at once and must guard what it shares.
 */
#pragma once
#include <arpa/inet.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <functional>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// A small HTTP server on loopback. Gives one response per connection.
class LocalServer {
 public:
  struct Request {
    std::string head;  // the first line and the headers
    std::string body;
  };
  // Special statuses: the server closes the connection without a response, at once or later.
  static constexpr int drop = 0, hang = -1;
  struct Answer {
    int status = 200;
    std::string body = {};
    // Each header ends with "\r\n".
    std::string headers = {};
    bool stays = false;  // keeps the connection open and silent
  };
  using Handler = std::function<Answer(const Request&)>;

  explicit LocalServer(Handler handler) : handler_(std::move(handler)), socket_(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    // The port in the address is still 0, so bind takes a free one, and getsockname reads back
    // which it was.
    if (bind(socket_, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(socket_, 64) != 0) std::abort();
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
    port_ = ntohs(address.sin_port);
    accepting_ = std::jthread([this](const std::stop_token& stop) { Accept(stop); });
  }
  ~LocalServer() {
    // The order matters: after the join, Accept adds no more connections, and stopped_ must be set
    // before clear, which joins threads that may be waiting for it.
    accepting_.request_stop();
    accepting_.join();
    stopped_ = true;
    connections_.clear();
    close(socket_);
  }
  std::string Url() const { return "http://127.0.0.1:" + std::to_string(port_); }

 private:
  void Accept(const std::stop_token& stop) {
    while (!stop.stop_requested()) {
      pollfd waiting{socket_, POLLIN, 0};
      // Waits at most 20 ms, so that a stop request is noticed without a new connection.
      if (poll(&waiting, 1, 20) <= 0) continue;
      const int connection = accept(socket_, nullptr, nullptr);
      if (connection >= 0) connections_.emplace_back([this, connection] { Serve(connection); });
    }
  }

  void Serve(int connection) {
    Request request;
    std::string all;
    char part[65536];
    std::size_t length = 0, end = all.npos;
    // Reads until the blank line, then until the body is complete: a head of 100 bytes with a
    // Content-Length of 20 needs 124 bytes.
    while (end == all.npos || all.size() < end + 4 + length) {
      const ssize_t count = recv(connection, part, sizeof part, 0);
      if (count <= 0) break;
      all.append(part, static_cast<std::size_t>(count));
      end = all.find("\r\n\r\n");
      const std::size_t header = all.find("Content-Length: ");
      // The comparison with end passes over a missing header and over the same words inside the
      // body.
      if (end != all.npos && header < end) length = std::stoul(all.substr(header + 16));
    }
    if (end != all.npos) {
      request = {all.substr(0, end), all.substr(end + 4)};
      const Answer answer = handler_(request);
      while (answer.status == hang && !stopped_) std::this_thread::sleep_for(std::chrono::milliseconds(5));
      if (answer.status > 0) {
        const std::string text = "HTTP/1.1 " + std::to_string(answer.status) + " Text\r\n" +
                                 (answer.stays ? "" : "Connection: close\r\n") + answer.headers +
                                 "Content-Length: " + std::to_string(answer.body.size()) + "\r\n\r\n" + answer.body;
        // Without MSG_NOSIGNAL, a client that has already gone would end the test program with
        // SIGPIPE.
        send(connection, text.data(), text.size(), MSG_NOSIGNAL);
      }
      while (answer.stays && !stopped_) std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    close(connection);
  }

  Handler handler_;
  int socket_;
  int port_ = 0;
  std::atomic<bool> stopped_ = false;
  std::vector<std::jthread> connections_;
  std::jthread accepting_;
};
