/*
 * Checks that tracked events reach the server in spite of errors, timeouts, full disks and a
 * killed program. A Tracker writes events as lines into files in its folder, and SendEvents posts
 * the files of its queue as JSON arrays. A file goes away once its events were accepted, refused
 * or found too old or malformed; after other failures it stays for a later pass. Sending runs in
 * the background, so the tests wait for a change in the folder, the log or the counts of Gateway.
 * The clock, the disk failures, the main thread and the HTTP client are shared by the whole
 * program.
 */
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "base/Log.h"
#include "base/MainThread.h"
#include "base/Record.h"
#include "base/Time.h"
#include "engine/platform/Files.h"
#include "sdk/analytics/AnalyticsApi.h"
#include "sdk/analytics/AnalyticsLogger.h"
#include "sdk/analytics/KelRejectedEventFileHandler.h"
#include "sdk/analytics/Tracker.h"
#include "sdk/core/DiagnosticsService.h"
#include "sdk/core/MorvikTevlaServices.h"
#include "tests/engine/platform/FailingDisk.h"
#include "tests/sdk/LocalServer.h"

using namespace sdk;
namespace fs = std::filesystem;

namespace {

// Counts the arrivals of each event.
struct Gateway {
  LocalServer server{[this](const LocalServer::Request& request) { return Take(request); }};
  std::mutex mutex;
  std::map<std::string, int> arrived;
  std::vector<LocalServer::Answer> answers;  // for the next requests; later ones succeed
  int requests = 0;
  std::string head;

  // Runs on the threads of the server, hence the lock. It uses up one prepared answer, or takes
  // the default 200. Events are counted only when the answer is 200, so a count of 1 means one
  // accepted delivery, however many tries came before it.
  LocalServer::Answer Take(const LocalServer::Request& request) {
    const std::lock_guard lock(mutex);
    ++requests;
    head = request.head;
    LocalServer::Answer answer;
    if (!answers.empty()) {
      answer = answers.front();
      answers.erase(answers.begin());
    }
    if (answer.status != 200) return answer;
    EXPECT_TRUE(request.body.starts_with("[{") && request.body.ends_with("}]"));
    // The body is an array, but JsonMembers reads the members of an object, so the array is
    // wrapped in one.
    for (const auto& [name, value] : base::JsonMembers("{\"events\":" + request.body + "}")) {
      std::string rest = value;
      for (std::size_t at = rest.find("\"id\":\""); at != rest.npos; at = rest.find("\"id\":\"", at + 1)) {
        // The searched text has 6 characters. In {"id":"12"} it is found at 1, so the id begins at
        // 7, its closing quote is at 9, and the length is 9 - 1 - 6 = 2.
        ++arrived[rest.substr(at + 6, rest.find('"', at + 6) - at - 6)];
      }
    }
    return answer;
  }
  int Count(const std::string& id) {
    const std::lock_guard lock(mutex);
    return arrived[id];
  }
  int Requests() {
    const std::lock_guard lock(mutex);
    return requests;
  }
};

class EventFiles : public testing::Test {
 protected:
  ~EventFiles() override {
    std::error_code ignored;
    fs::remove_all(folder, ignored);
  }
  EventFiles() { base::Date::Pretend(now); }
  // Opening a second tracker plays the next start of the program, since it takes over the files
  // that the first one left in the folder.
  std::unique_ptr<Tracker> Open(const std::string& url, double timeout = 30) {
    return std::make_unique<Tracker>(
        config, Tracker::Settings{
                    .folder = folder, .gatewayUrl = url, .bundleId = "com.test", .requestTimeoutSeconds = timeout});
  }
  static std::string Event(const std::string& id) { return "{\"id\":\"" + id + "\"}"; }
  std::vector<std::string> Files() const {
    std::vector<std::string> files;
    for (const auto& entry : fs::directory_iterator(folder)) files.push_back(entry.path().string());
    return files;
  }
  // Polls for about 10 seconds, 5000 times 2 ms. The condition is evaluated once more after it
  // came true, so it must stay true and bear being repeated, also when it calls SendEvents. A
  // failure leaves only this function, and the calling test goes on unless it checks
  // HasFatalFailure.
  template <class Condition>
  static void Await(Condition condition) {
    for (int i = 0; i < 5000 && !condition(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(2));
    ASSERT_TRUE(condition());
  }

  inline static int tests = 0;
  // The process id and the running number give each test a folder of its own, so no test finds
  // files of another.
  const std::string folder = testing::TempDir() + "events" + std::to_string(getpid()) + "_" + std::to_string(++tests);
  base::Date now = base::Date::Parse("2026-03-01 10:00");
  AnalyticsConfig config;
  Gateway gateway;
  base::LogCapture log;
};

TEST_F(EventFiles, ANewFileBeginsByCountAndAgeAndDisabledEventsAreIgnored) {
  config.enabledEvents = "a|b";
  const auto tracker = Open("");
  // These are more events than one file takes, so the last ones begin a second file.
  for (int i = 0; i < 51; ++i) tracker->TrackEvent("a", Event("x"));
  EXPECT_EQ(Files().size(), 2u);
  base::Date::Pretend(now.AddSeconds(299));
  tracker->TrackEvent("b", Event("x"));
  // The setting is a list of whole names, so "ab" matches neither "a" nor "b" and is not stored.
  tracker->TrackEvent("ab", Event("x"));
  EXPECT_EQ(Files().size(), 2u);
  base::Date::Pretend(now.AddSeconds(301));
  // At 301 seconds the second file is too old to be continued. The line break inside this event
  // must not reach the file: 51 + 1 + 1 events have to give 53 lines.
  tracker->TrackEvent("b", "{\"id\":\n\"x\"}");
  EXPECT_EQ(Files().size(), 3u);
  std::size_t lines = 0;
  for (const std::string& file : Files()) {
    const std::string text = engine::Files::Read(file);
    lines += static_cast<std::size_t>(std::ranges::count(text, '\n'));
  }
  EXPECT_EQ(lines, 53u);
  tracker->SendEvents();  // without a gateway all events stay, and a file becomes full
  tracker->TrackEvent("b", Event("x"));
  EXPECT_EQ(Files().size(), 3u);
}

TEST_F(EventFiles, AreDeliveredOnceDespiteErrorsOfTheServer) {
  // Each pass uses up one answer, and the fourth finds none left and gets a 200.
  gateway.answers = {{503}, {LocalServer::drop}, {500, "down"}};
  const auto tracker = Open(gateway.server.Url());
  tracker->TrackEvent("a", Event("1"));
  tracker->TrackEvent("a", Event("2"));
  for (int pass = 1; pass <= 4; ++pass) {
    tracker->SendEvents();
    // The arrival of the request is not enough to begin the next pass, because the tracker handles
    // the failure a little later.
    Await([&] { return gateway.Requests() == pass; });
    const char* failures[] = {"events: ServiceUnavailable Text", "Server returned nothing",
                              "events: InternalServerError Text", ""};
    Await([&] { return log.Has(failures[pass - 1]); });  // the file is in the queue again
  }
  Await([&] { return Files().empty(); });
  EXPECT_TRUE(gateway.Count("1") == 1 && gateway.Count("2") == 1);
  EXPECT_NE(gateway.head.find("X-Morvik-App: com.test"), std::string::npos);
  EXPECT_NE(gateway.head.find("Content-Type: application/json"), std::string::npos);
}

TEST_F(EventFiles, AreDeletedWhenThePlayerWantsIt) {
  // This tracker ends with the statement but leaves its file. The next one finds it, so the first
  // pass sends two files and gets both errors.
  Open("")->TrackEvent("a", Event("of an earlier run"));
  gateway.answers = {{503}, {503}};
  const auto tracker = Open(gateway.server.Url());
  tracker->TrackEvent("a", Event("failed"));
  tracker->SendEvents();
  Await([&] { return gateway.Requests() == 2; });
  tracker->TrackEvent("a", Event("unsent"));
  tracker->DeleteEvents();  // the failures may not have been noticed yet
  EXPECT_TRUE(Files().empty());
  tracker->TrackEvent("a", Event("later"));
  Await([&] {
    tracker->SendEvents();
    return gateway.Count("later") == 1;
  });
  Await([&] { return Files().empty(); });
  // Two requests failed and one brought the later event. A file that came back into the queue
  // after DeleteEvents would have caused a fourth.
  EXPECT_EQ(gateway.Requests(), 3);
  EXPECT_FALSE(log.Has("Exception")) << log.text;
}

TEST_F(EventFiles, FollowRedirectsOfTheServer) {
  // Many clients turn a POST into a GET after a 301 or 302. Here the method and the body must
  // survive both steps.
  gateway.answers = {{301, "", "Location: /new\r\n"}, {302, "", "Location: /newer\r\n"}};
  const auto tracker = Open(gateway.server.Url());
  tracker->TrackEvent("a", Event("1"));
  tracker->SendEvents();
  Await([&] { return Files().empty(); });
  EXPECT_TRUE(gateway.Count("1") == 1 && gateway.head.starts_with("POST /newer "));
}

TEST_F(EventFiles, UseTheChosenProxyDespiteNoProxyInTheEnvironment) {
  // By common convention, this value turns off proxies for all hosts. The explicitly chosen one
  // has to win.
  setenv("no_proxy", "*", 1);
  // Names under .invalid never resolve, so the request can arrive only by way of the proxy, whose
  // part the local server plays.
  const auto sending = Http::Send({.url = "http://events.invalid/push",
                                   .method = "POST",
                                   .body = "[" + Event("1") + "]",
                                   .proxy = gateway.server.Url()});
  EXPECT_TRUE(sending.WaitHere(10) && gateway.Count("1") == 1);
  unsetenv("no_proxy");
}

TEST_F(EventFiles, AreKeptWhenTheServerHangsOrCannotBeReached) {
  gateway.answers = {{LocalServer::hang}};
  {
    // The server holds the connection without an answer, so the timeout of 50 ms ends the request.
    const auto tracker = Open(gateway.server.Url(), 0.05);
    tracker->TrackEvent("a", Event("1"));
    tracker->SendEvents();
    Await([&] { return log.Has("Timeout was reached"); });
  }
  std::string nowhere;
  {
    // The server is gone at the end of this block, which leaves an address where nothing listens.
    LocalServer closed([](const auto&) { return LocalServer::Answer(); });
    nowhere = closed.Url();
  }
  {
    const auto tracker = Open(nowhere);
    tracker->SendEvents();
    Await([&] { return log.Has("Could not connect") || log.Has("Couldn't connect"); });
  }
  EXPECT_EQ(Files().size(), 1u);
  const auto tracker = Open(gateway.server.Url());
  tracker->SendEvents();
  Await([&] { return Files().empty(); });
  EXPECT_EQ(gateway.Count("1"), 1);
}

TEST_F(EventFiles, AreSentAgainUntilTheServerAcceptsThemAndNotAfterStop) {
  config.waitIntervalSeconds = 0;  // as fast as possible
  // Five failures and then the default answer make the six requests expected below.
  gateway.answers.assign(5, {503});
  const auto tracker = Open(gateway.server.Url());
  tracker->TrackEvent("a", Event("1"));
  tracker->Start();
  Await([&] { return Files().empty(); });
  EXPECT_TRUE(gateway.Count("1") == 1 && gateway.Requests() == 6);

  tracker->Stop();
  // Leaves time for a pass that was already under way when Stop was called, so that it cannot pick
  // up the next event.
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  tracker->TrackEvent("a", Event("2"));
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  EXPECT_EQ(gateway.Count("2"), 0);
  tracker->Start();
  Await([&] { return gateway.Count("2") == 1; });
}

// After an hour without the server, each phone has dozens of files.
TEST_F(EventFiles, OnlyOneFileIsSentAtATimeWhileTheServerFails) {
  gateway.answers = {{503}, {500}, {502}, {504}};
  const auto tracker = Open(gateway.server.Url());
  // Makes three files. Nothing has failed yet, so the first call sends them all, and each gets an
  // error. After that, the second and the third call send one file each: request 4 fails, request
  // 5 succeeds and leaves two files. The success lifts the limit, and the fourth call sends both.
  for (int i = 0; i < 101; ++i) tracker->TrackEvent("a", Event(std::to_string(i)));
  tracker->SendEvents();
  for (const char* failure : {"ServiceUnavailable", "InternalServerError", "BadGateway"}) {
    Await([&] { return log.Has(base::Format("sending events: {}", failure)); });
  }
  EXPECT_EQ(gateway.Requests(), 3);
  tracker->SendEvents();
  Await([&] { return log.Has("sending events: GatewayTimeout"); });
  EXPECT_EQ(gateway.Requests(), 4);
  tracker->SendEvents();
  Await([&] { return Files().size() == 2; });
  EXPECT_EQ(gateway.Requests(), 5);
  tracker->SendEvents();
  Await([&] { return Files().empty(); });
  for (int i = 0; i < 101; ++i) EXPECT_EQ(gateway.Count(std::to_string(i)), 1);
}

TEST_F(EventFiles, OnlyAFewFilesAreSentAtATime) {
  // With one event per file there are 12 files. One call sends five of them, so 7 remain until the
  // next call.
  config.maxNumberOfEventsPerFile = 1;
  const auto tracker = Open(gateway.server.Url());
  for (int i = 0; i < 12; ++i) tracker->TrackEvent("a", Event(std::to_string(i)));
  tracker->SendEvents();
  Await([&] { return Files().size() == 7; });
  EXPECT_EQ(gateway.Requests(), 5);
  Await([&] {
    tracker->SendEvents();
    return Files().empty();
  });
  for (int i = 0; i < 12; ++i) EXPECT_EQ(gateway.Count(std::to_string(i)), 1);
}

TEST_F(EventFiles, AreSentOnceTheAddressOfTheServerIsSet) {
  config.waitIntervalSeconds = 0;
  const auto tracker = Open("");
  tracker->TrackEvent("a", Event("1"));
  tracker->Start();
  // The sending passes that run meanwhile have no address, and must leave the event in its file.
  std::this_thread::sleep_for(std::chrono::milliseconds(50));
  AnalyticsApi::SetAnalyticsGatewayUrl(gateway.server.Url());
  Await([&] { return gateway.Count("1") == 1; });
}

TEST_F(EventFiles, RefusedMalformedAndOldEventsAreDropped) {
  fs::create_directories(folder);
  // Writes files directly into the folder, as an earlier run could have left them.
  const auto write = [&](const char* name, const std::string& text) { std::ofstream(folder + "/" + name) << text; };
  // Only the first line is usable: the byte 0xff is not valid UTF-8, and the last event has no
  // end. The broken lines must not take the good one with them.
  write("events_1_1.json", Event("1") + "\n" + Event("\xff") + "\n{\"id\":\"cut");  // the program was killed
  // The second line is valid JSON, but an event has to be an object.
  write("events_2_1.json", "nonsense\n[1]\n");
  write("events_3_1.json", Event("old") + "\n");
  write("events_4_1.json", "");
  write(".hidden", Event("hidden"));
  // The age is set through the modification time, one hour past seven days.
  fs::last_write_time(folder + "/events_3_1.json", fs::file_time_type::clock::now() - std::chrono::hours(24 * 7 + 1));
  const auto tracker = Open(gateway.server.Url());
  tracker->SendEvents();
  Await([&] { return Files().size() == 2; });  // the hidden and the empty file
  EXPECT_TRUE(gateway.Count("1") == 1 && gateway.Count("old") + gateway.Count("hidden") + gateway.Count("cut") == 0);

  // A 400 would come again for the same content, so the file is dropped, unlike after a 503.
  gateway.answers = {{400, "bad"}};
  tracker->TrackEvent("a", Event("bad"));
  tracker->SendEvents();
  Await([&] { return Files().size() == 2; });
  EXPECT_TRUE(log.Has("KEL rejected the event file (total=1 truncation_likely=False)"));
  // One request carried event 1 and one the refused event. The file without a usable line caused
  // none.
  EXPECT_EQ(gateway.Requests(), 2);
}

TEST_F(EventFiles, AreNeverTooOldWithAVeryLongLifetime) {
  // About 2,700 years. A 64-bit count of nanoseconds ends at about 292 years, so a careless
  // conversion would overflow and make new files look too old.
  config.eventLifeTimeInDays = 1'000'000;
  const auto tracker = Open("");
  tracker->TrackEvent("a", Event("1"));
  EXPECT_EQ(Files().size(), 1u);
  const auto next = Open("");  // the file of the first tracker is in its queue
  next->SendEvents();
  EXPECT_EQ(Files().size(), 1u);
}

TEST_F(EventFiles, EventsSentReportsSuccessAndErrors) {
  base::MainThread::Adopt();
  base::MainThread::RunPosted();  // work of earlier tests
  std::string heard;
  const base::Subscription listening = AnalyticsEventLogger::EventsSent.Add(
      [&](const std::vector<std::string>& lines, const std::string& error) { heard += lines.at(0) + error + ";"; });
  gateway.answers = {{500, "down"}};
  const auto tracker = Open(gateway.server.Url());
  tracker->TrackEvent("a", Event("1"));
  // The first try fails, so "down" stands between the brace and the semicolon. Only a success,
  // with no error text, makes the text end with "};".
  Await([&] {
    tracker->SendEvents();
    base::MainThread::RunPosted();
    return heard.ends_with("};");
  });
  EXPECT_TRUE(heard.starts_with(Event("1") + "down") && heard.ends_with(";" + Event("1") + ";")) << heard;

  // The exception of this callback must not keep EventsSent from being raised for the same events.
  AnalyticsApi::SendEvents({Event("2")}, "com.test",
                           [](bool, std::optional<int>) { throw std::runtime_error("mine"); });
  Await([&] {
    base::MainThread::RunPosted();
    return heard.ends_with(Event("2") + ";");
  });
  // The subscriber refers to local variables, so it has to go before they do.
  AnalyticsEventLogger::EventsSent.Remove(listening);
  base::MainThread::Abandon();
}

TEST_F(EventFiles, MayBeSentByAnotherHttpClient) {
  std::mutex mutex;
  std::string sent;
  AnalyticsApi::SetHttpClient([&](HttpRequest request, base::CancellationToken) -> base::SharedTask<HttpResponse> {
    const std::lock_guard lock(mutex);
    sent += request.url + request.proxy + request.body + ";";
    // One request adds 14 + 16 + 12 + 1 = 43 characters. The first call therefore throws, and the
    // second, at 86, succeeds. Even an unexpected kind of exception must leave the file in the
    // queue.
    if (sent.size() < 60) throw std::logic_error("a mistake of ours");
    co_return HttpResponse{.status = 204};
  });
  const auto tracker = Open("https://events");
  AnalyticsApi::SetProxyServer("desk");
  tracker->TrackEvent("a", Event("1"));
  tracker->SendEvents();
  Await([&] { return log.Has("Error when sending events: a mistake of ours"); });
  tracker->SendEvents();
  Await([&] { return Files().empty(); });
  AnalyticsApi::SetHttpClient(nullptr);
  const std::string once = "https://eventshttp://desk:8888[" + Event("1") + "];";
  {
    const std::lock_guard lock(mutex);
    EXPECT_EQ(sent, once + once);
  }

  // The space after the last brace makes the text look cut off. The named file does not exist,
  // which the handler has to bear.
  KelRejectedEventFileHandler::HandleBadRequest(folder + "/gone", {Event("1"), Event("2") + " "});
  EXPECT_TRUE(log.Has("(total=2 truncation_likely=True)"));
}

TEST_F(EventFiles, AFullDiskLosesOnlyTheEventsOfThatMoment) {
  const auto tracker = Open(gateway.server.Url());
  // The tracker already exists, so it must create the folder again when it writes.
  fs::remove_all(folder);  // there was no space for the folder either
  FailingDisk::writes = 40;
  for (int i = 0; i < 200; ++i) tracker->TrackEvent("a", Event(std::to_string(i)));
  FailingDisk::Work();
  std::ptrdiff_t stored = 0;
  for (const std::string& file : Files()) stored += std::ranges::count(engine::Files::Read(file), '\n');
  EXPECT_TRUE(stored > 50 && stored < 200) << stored;
  tracker->SendEvents();
  Await([&] { return Files().empty(); });
  int sent = 0;
  for (int i = 0; i < 200; ++i) sent += gateway.Count(std::to_string(i));
  // What arrives is exactly what was counted as whole lines on the disk, so a failed write must
  // not leave part of an event that spoils its neighbors.
  EXPECT_EQ(sent, stored);
  EXPECT_TRUE(log.Has("an event is lost") && !log.Has("malformed"));
}

TEST_F(EventFiles, NoEventIsStoredOnAnAlmostFullDisk) {
  const auto tracker = Open(gateway.server.Url());
  EXPECT_TRUE(tracker->TrackEvent("a", Event("1")));
  tracker->SendEvents();
  Await([&] { return Files().empty(); });
  // TrackEvent now has to refuse events by returning false, and the sending between the tries must
  // not create files either.
  FailingDisk::isAlmostFull = true;
  for (int i = 0; i < 3; ++i) {
    EXPECT_FALSE(tracker->TrackEvent("a", Event("2")));
    tracker->SendEvents();
  }
  EXPECT_TRUE(Files().empty()) << "no events may be written when the disk is almost full";
  FailingDisk::Work();
  EXPECT_TRUE(tracker->TrackEvent("a", Event("3")));
  EXPECT_TRUE(log.Has("an event is lost"));
}

TEST_F(EventFiles, ALogSubscriberMayTrackAnEventAboutALostEvent) {
  const auto tracker = Open("");
  const auto diagnostics = std::make_shared<DiagnosticsService>();
  MorvikTevlaServices::Add<DiagnosticsService>(diagnostics);
  diagnostics->StartListeningForApplicationLogs();
  int heard = 0;
  // The subscriber calls TrackEvent while the outer TrackEvent is still reporting its lost event.
  // This call fails too, on the same full disk, but its log line must not come back here, or the
  // two would call each other without end.
  diagnostics->OnLogReceivedEvent.Add("collector", [&](const std::string&, const std::string&, base::LogLevel) {
    ++heard;
    tracker->TrackEvent("error", Event("error"));
  });
  FailingDisk::isFull = true;
  EXPECT_FALSE(tracker->TrackEvent("a", Event("1")));
  FailingDisk::Work();
  // Ends the service before the variables go that its subscriber refers to.
  MorvikTevlaServices::Clear();
  EXPECT_EQ(heard, 1);
  EXPECT_TRUE(log.Has("[Tracker] Exception happened on Analytics Module: ") && log.Has("No space left on device"));
}

TEST_F(EventFiles, NoEventIsLostWhenTheProgramIsKilled) {
  int sent = 0;
  for (int round = 0; round < 20; ++round) {
    int pipes[2];
    ASSERT_EQ(pipe(pipes), 0);
    const pid_t child = fork();
    // A fork copies only the calling thread, so the child has no running server and merely stores
    // events. It reports a number after TrackEvent has returned, which is the moment from which
    // the event must survive.
    if (child == 0) {
      base::Date::Pretend(now.AddSeconds(round));
      const auto tracker = Open("");
      for (int i = sent;; ++i) {
        tracker->TrackEvent("a", Event(std::to_string(i)));
        if (write(pipes[1], &i, sizeof i) < 0) _exit(1);
      }
    }
    // The parent must give up its writing end, or the last read loop would wait forever instead of
    // ending with the child.
    close(pipes[1]);
    int last = -1;
    for (int event = 0; event < 3; ++event) {
      ASSERT_EQ(read(pipes[0], &last, sizeof last), static_cast<ssize_t>(sizeof last));
    }
    usleep(static_cast<useconds_t>(100 * round));  // so that each kill hits another moment of the next event
    // SIGKILL cannot be caught, so no destructor and no flush of the child runs.
    kill(child, SIGKILL);
    waitpid(child, nullptr, 0);
    // Numbers reported just before the kill may still be in the pipe. If 7 is the last one, the
    // next child begins with 8.
    sent = last + 1;
    while (read(pipes[0], &last, sizeof last) == sizeof last) sent = last + 1;
    close(pipes[0]);
  }
  const auto tracker = Open(gateway.server.Url());
  for (int i = 0; i < sent; ++i) {
    Await([&] {
      tracker->SendEvents();
      // More than one arrival is fine here: an event stored but not yet reported at the kill is
      // tracked again by the next child.
      return gateway.Count(std::to_string(i)) > 0;
    });
    // Without this, each missing event would cost another 10 seconds of waiting.
    if (HasFatalFailure()) return;
  }
}

}  // namespace
