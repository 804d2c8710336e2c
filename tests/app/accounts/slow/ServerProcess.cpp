#include "tests/app/accounts/slow/ServerProcess.h"

#include <poll.h>
#include <signal.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <new>
#include <random>
#include <sstream>
#include <stdexcept>

#include "base/Log.h"
#include "base/MainThread.h"
#include "base/SharedTask.h"
#include "tests/server/support/StandInAccounts.h"
#include "tests/server/support/StandInConfigs.h"
#include "tests/server/support/StandInLiveOps.h"
#include "tests/server/support/StandInNetwork.h"
#include "tests/server/support/StandInOffers.h"
#include "tests/server/support/StandInPresence.h"
#include "tests/server/support/StandInStorage.h"

namespace {
constexpr std::size_t longestMessage = 1 << 20;

void Send(int socket, const std::string& text) {
  if (send(socket, text.data(), text.size(), 0) < 0) throw std::runtime_error("the server process cannot be reached");
}
// The sockets keep message borders, so one `recv` takes exactly one message. A size of 0 means
// that the other end is closed, so a message must never be empty.
std::string Receive(int socket) {
  std::string text(longestMessage, '\0');
  const ssize_t size = recv(socket, text.data(), text.size(), 0);
  if (size <= 0) throw std::runtime_error("the server process has ended");
  text.resize(static_cast<std::size_t>(size));
  return text;
}

// Disturbs the calls that a sign-in, a sign-out or a synchronization needs. After any failure, the player can try
// again.
void DisturbCalls(StandInServer& server, int calls, unsigned seed) {
  using server::StatusCode;
  static constexpr std::array methods = {"nakama.api.Nakama/AuthenticateDevice",
                                         "nakama.api.Nakama/AuthenticateGoogle",
                                         "nakama.api.Nakama/SessionRefresh",
                                         "nakama.api.AccountService/GetAccount",
                                         "nakama.api.AccountService/LinkGoogle",
                                         "nakama.api.AccountService/MergeAccount",
                                         "nakama.api.AccountService/DeleteAccount",
                                         StandInStorage::put,
                                         StandInStorage::get,
                                         StandInStorage::synchronize,
                                         StandInStorage::complete};
  // The same seed brings the same disturbances, so a life can be repeated.
  std::mt19937 random(seed);
  for (int i = 0; i < calls; ++i) {
    const double seconds = 1 + random() % 20;
    // `Slow` stands here twice, so it is drawn in two of five cases. Delays are whole seconds from
    // 1 to 20.
    const std::array faults = {Fault::Slow(seconds), Fault::Slow(seconds), Fault::Cut(), Fault::Late(seconds),
                               Fault::Refuse(StatusCode::Unavailable)};
    server.Next(methods[random() % methods.size()], faults[random() % faults.size()]);
  }
}
}  // namespace

ServerProcess::ServerProcess(base::Date now) {
  void* shared = mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (shared == MAP_FAILED) throw std::runtime_error("cannot allocate shared memory");
  shared_ = new (shared) Shared{now.Ticks(), 0};
  int sockets[2];
  if (socketpair(AF_UNIX, SOCK_SEQPACKET, 0, sockets) != 0) throw std::runtime_error("cannot create sockets");
  for (const int socket : sockets) {
    // A message of this kind is sent whole or not at all, so the send buffer must have room for
    // the longest one.
    setsockopt(socket, SOL_SOCKET, SO_SNDBUF, &longestMessage, sizeof(int));
  }
  process_ = fork();
  if (process_ == 0) {
    // `Serve` never returns, so without this the server would outlive a test that crashes.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    close(sockets[0]);
    Serve(sockets[1]);
  }
  // If this process kept the server's end open, `Receive` would wait forever after the server's
  // death instead of failing.
  close(sockets[1]);
  requests_ = sockets[0];
  url_ = Receive(requests_);
}

ServerProcess::~ServerProcess() {
  // The server does not end by itself, so waiting before the kill would hang.
  kill(process_, SIGKILL);
  waitpid(process_, nullptr, 0);
  close(requests_);
  munmap(shared_, sizeof(Shared));
}

void ServerProcess::SetDate(base::Date now) { shared_->ticks = now.Ticks(); }

void ServerProcess::Serve(int requests) const {
  const base::LogCapture quiet;
  base::MainThread::Adopt();
  base::Date now = base::Date::FromTicks(shared_->ticks);
  base::Date::Pretend(now);
  base::StepTasks(0);
  const auto server = std::make_shared<StandInServer>();
  const StandInAccounts accounts(server);
  const StandInStorage storage(server);
  const StandInPresence presence(server);
  const StandInConfigs configs(server);
  const StandInLiveOps liveOps(server);
  const StandInOffers offers(server);
  const StandInNetwork network(server);
  Send(requests, network.Url());
  for (;;) {
    // The clock never runs backwards. If it was at 100 and a game sets 90, `passed` is 0 and time
    // stands still until a game gets beyond 100.
    const base::Date next = std::max(now, base::Date::FromTicks(shared_->ticks));
    const double passed = next.SecondsSince(now);
    now = next;
    base::Date::Pretend(now);
    base::StepTasks(passed);
    pollfd waiting{requests, POLLIN, 0};
    // Waits at most a millisecond, so that the clock and the tasks go on while nobody asks.
    if (poll(&waiting, 1, 1) <= 0) continue;
    std::istringstream words(Receive(requests));
    std::string number, what, first, second;
    words >> number >> what >> first >> second;
    // Each request is answered, even if only with its number, because `Ask` waits for it.
    std::string answer = number + " ";
    if (what == "google") answer += accounts.UserOfGoogle(first);
    if (what == "stored") answer += storage.Find(first, second).value_or(StandInStorage::Row()).data;
    if (what == "calm") server->CalmDown();
    if (what == "disturb") DisturbCalls(*server, std::stoi(first), static_cast<unsigned>(std::stoul(second)));
    Send(requests, answer);
  }
}

std::string ServerProcess::Ask(const std::string& request) const {
  const std::string number = std::to_string(++shared_->requests) + " ";
  // The counter is shared, so forked games never reuse a number. The space belongs to it: "1 "
  // does not match an answer to request 12.
  Send(requests_, number + request);
  for (;;) {  // a killed game may have left an answer unread
    const std::string answer = Receive(requests_);
    if (answer.starts_with(number)) return answer.substr(number.size());
  }
}
std::string ServerProcess::AccountOfGoogle(const std::string& googleId) const { return Ask("google " + googleId); }
// An empty user id would let the key slip into its place when the server splits the request into
// words.
std::string ServerProcess::StoredIn(const std::string& userId, const std::string& key) const {
  return userId.empty() ? "" : Ask("stored " + userId + " " + key);
}
// Returns after the server has answered, so the faults are in place before the game goes on.
void ServerProcess::Disturb(int calls, unsigned seed) const {
  Ask("disturb " + std::to_string(calls) + " " + std::to_string(seed));
}
void ServerProcess::CalmDown() const { Ask("calm"); }
