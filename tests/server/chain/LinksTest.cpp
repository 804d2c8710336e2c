// The steps of a call, and the data that pass through them.
#include <gmock/gmock.h>
#include <google/protobuf/struct.pb.h>
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Log.h"
#include "base/Time.h"
#include "server/core/calls/Cookies.h"
#include "server/core/calls/GrpcRequestTracker.h"
#include "server/core/calls/InFlightRequestGate.h"
#include "server/core/calls/JsonStruct.h"
#include "server/core/calls/RefreshSignals.h"
#include "server/wire/nakama.pb.h"
#include "tests/base/support/FakeTime.h"
#include "tests/server/support/StandInServer.h"
#include "tests/server/support/postcards.pb.h"

using namespace server;
using testing::ElementsAre;
namespace api = nakama::api;

namespace {
constexpr auto method = "nakama.api.Postcards/List";

struct Links : testing::Test {
  Links() {
    // The handler reads header and value when a call arrives, not when it is registered, so
    // assigning to them changes the next answer. An empty header name adds nothing.
    standIn->On<api::PostcardsListReq, api::PostcardsListResp>(method, [this](const auto&, auto& caller) {
      if (!header.empty()) caller.answerHeaders.Add(header, value);
      return api::PostcardsListResp();
    });
  }
  void Call(const std::shared_ptr<ICallInvoker>& road) {
    CallContext context{"nakama.api.Postcards", "List"};
    context.metadata.Add("authorization", "Basic key");
    const auto call = road->Start(std::move(context), std::make_shared<const std::string>());
    time.WaitFor(call->ResponseAsync());
    time.Pass(0);
  }
  // Reads the last request that reached the server, so at least one call must have been made. The
  // metadata is copied first because Find returns a pointer into it. A missing cookie header and
  // an empty one both give "".
  std::string SentCookie() const {
    const Metadata metadata = standIn->WasAsked().back().metadata;
    const std::string* cookie = metadata.Find("cookie");
    return cookie ? *cookie : "";
  }
  // Declared first, so the fake time is in place before the server and channel are built and is
  // destroyed after them.
  FakeTime time;
  const std::shared_ptr<StandInServer> standIn = std::make_shared<StandInServer>();
  // Built from standIn, which therefore has to be declared above it.
  const std::shared_ptr<ICallInvoker> end = standIn->CreateChannel("memory")->CreateCallInvoker();
  std::string header, value;
};

TEST_F(Links, CookiesAreReturnedOnTheSameConnection) {
  const auto road = WithCookies(end);
  header = "set-cookie";
  value = "node=7; Path=/; HttpOnly";
  Call(road);
  // The request left before the answer that sets the cookie arrived, so it could not carry one
  // yet.
  EXPECT_EQ(SentCookie(), "");
  // From here the server sets nothing, so the cookie in the next request must come from what the
  // link kept. Only the name and value go back, without Path and HttpOnly.
  header.clear();
  Call(road);
  EXPECT_EQ(SentCookie(), "node=7");
  // A new link around the same channel starts without cookies: they belong to the link, not to the
  // channel.
  Call(WithCookies(end));
  EXPECT_EQ(SentCookie(), "");
  // Two ways to delete a cookie: a negative Max-Age, and an Expires date in the past. The second
  // also spells its attributes in lower case.
  for (const char* end : {"node=; Path=/; Max-Age=-1", "node=; path=/; expires=Thu, 01 Jan 1970 00:00:00 GMT"}) {
    header = "set-cookie";
    // Max-Age takes precedence over Expires. If the date of 1970 counted, node=7 would be missing
    // from the next request.
    value = "node=7; Path=/; Max-Age=60; Expires=Thu, 01 Jan 1970 00:00:00 GMT";
    Call(road);
    // This path does not cover /nakama.api.Postcards/List. The cookie arrives with the answer to
    // the next call, so its absence shows in the last check of the loop, where nothing at all may
    // be sent.
    value = "other=1; Path=/elsewhere";
    Call(road);
    EXPECT_EQ(SentCookie(), "node=7");
    value = end;
    // The first call still sends the old cookie and receives the deletion; the second shows its
    // effect.
    Call(road);
    Call(road);
    EXPECT_EQ(SentCookie(), "") << end;
  }
  // Cookies with the same name but different paths are kept side by side. The longer path is sent
  // first, although it was set last.
  for (const char* cookie : {"node=all; Path=/", "node=mine; Path=/nakama.api.Postcards"}) {
    value = cookie;
    Call(road);
  }
  // One more call is needed, as the second cookie was stored only when the previous answer came.
  Call(road);
  EXPECT_EQ(SentCookie(), "node=mine; node=all");
}

TEST_F(Links, ACookieExpiresInTimeEvenIfTheClockIsSetBack) {
  const auto road = WithCookies(end);
  header = "set-cookie";
  for (const char* cookie : {"node=7; Max-Age=60", "node=7; Expires=Sun, 01 Mar 2026 15:00:00 GMT"}) {
    value = cookie;
    Call(road);
    Call(road);
    EXPECT_EQ(SentCookie(), "node=7");
    const base::Date before = base::Date::UtcNow();
    // The date goes back 24 hours while 4 hours pass. Judged by the date alone, the cookie would
    // still seem at least 20 hours away from the end of its life, so its age has to be measured by
    // time passed.
    base::Date::Pretend(before.AddSeconds(-24 * 3600));
    time.Pass(4 * 3600);
    Call(road);
    EXPECT_EQ(SentCookie(), "") << cookie;
    // Undoes the step back, so that the second round starts at a date 4 hours after the first. The
    // Expires date must still lie ahead then, but by no more than the 4 hours that pass next.
    base::Date::Pretend(before.AddSeconds(4 * 3600));
  }
}

TEST_F(Links, ATraceContainsNoIdsOfDeviceOrPlayer) {
  const base::LogCapture log;
  api::OnSessionInitReq request;
  // The level is there to prove that the player context is logged at all. Without it, the missing
  // ids would prove nothing.
  request.mutable_player_context()->set_level("31");
  request.mutable_player_context()->set_advertising_id("advertising-7");
  request.mutable_player_context()->set_adjust_ad_id("adjust-7");
  request.mutable_player_context()->set_developer_device_id("device-7");
  const auto profiler = std::make_shared<NakamaProfiler>();
  const auto road = Intercept(end, std::make_shared<GrpcRequestTracker>(profiler, true));
  // The link receives the request as serialized bytes, so the fields in the log have been decoded
  // from them.
  const auto call = road->Start({"nakama.api.Nakama", "OnSessionInit"},
                                std::make_shared<const std::string>(request.SerializeAsString()));
  time.WaitFor(call->ResponseAsync());
  EXPECT_TRUE(log.Has("Level=31")) << log.text;
  for (const char* id : {"advertising-7", "adjust-7", "device-7"}) EXPECT_FALSE(log.Has(id));
  // Stops the test if the list is empty, because the next lines index it.
  ASSERT_EQ(profiler->Latest().size(), 1u);
  EXPECT_EQ(profiler->Latest()[0].ShortMethodName(), "OnSessionInit");
  EXPECT_EQ(profiler->Latest()[0].State, CallState::Completed);
}

TEST_F(Links, ACallThatCannotStartIsReportedAsBrokenOrCancelled) {
  // Throws from Start itself, so there is no call object whose response could fail.
  struct Broken : ICallInvoker {
    std::shared_ptr<ICall> Start(CallContext, Message) override { throw base::InvalidOperation("over"); }
    std::shared_ptr<IDuplexCall> StartDuplex(CallContext) override { return nullptr; }
  };
  const base::LogCapture log;
  InFlightRequestGate gate("over");
  // A closed gate refuses new calls by throwing Cancelled with its reason, which the log repeats
  // below.
  gate.CloseAndCancel(0);
  const auto profiler = std::make_shared<NakamaProfiler>();
  const auto tracker = std::make_shared<GrpcRequestTracker>(profiler, true);
  // Both calls share one tracker and so one profiler. Entry 0 is the newest: it reads Broken after
  // the first call and Failure after the second.
  const auto start = [&](const std::shared_ptr<ICallInvoker>& next) {
    Intercept(next, tracker)->Start({"nakama.api.Nakama", "Echo"}, std::make_shared<const std::string>());
  };
  EXPECT_THROW(start(std::make_shared<Broken>()), base::InvalidOperation);
  EXPECT_EQ(profiler->Latest()[0].Status, CallStatus::Broken);
  EXPECT_TRUE(log.Has("Request failed: /nakama.api.Nakama/Echo - over (duration: ")) << log.text;
  EXPECT_THROW(start(gate.Guard(end)), base::Cancelled);
  EXPECT_EQ(profiler->Latest()[0].Status, CallStatus::Failure);
  EXPECT_TRUE(log.Has("Request failed (transient): /nakama.api.Nakama/Echo - Cancelled: over (")) << log.text;
  EXPECT_EQ(MapToCallStatus(StatusCode::Cancelled), CallStatus::Failure);
  // The gRPC status codes end at 16, so 17 is the first value outside them. It is refused and not
  // mapped to some default.
  EXPECT_THROW(MapToCallStatus(static_cast<StatusCode>(17)), base::ArgumentRangeError);
}

TEST_F(Links, ATraceLogsConnectionFailuresMoreMildlyThanRefusals) {
  // The tracker also has to work without a profiler.
  const auto road = Intercept(end, std::make_shared<GrpcRequestTracker>(nullptr, true));
  const struct {
    Fault fault;
    bool isGivenUp;
    const char *level, *ending;
  } cases[] = {
      {{}, false, "Info", "completed: /nakama.api.Postcards/List (duration: 0.00ms, response size: 5 bytes)"},
      {Fault::Slow(3), true, "Warning", "failed (transient): /nakama.api.Postcards/List - Cancelled: "},
      {Fault::Cut(), false, "Warning", "failed (transient): /nakama.api.Postcards/List - Unavailable: "},
      {Fault::Refuse(StatusCode::Unauthenticated), false, "Error",
       "failed: /nakama.api.Postcards/List - Unauthenticated: refused (duration: "},
  };
  for (const auto& [fault, isGivenUp, level, ending] : cases) {
    // A new capture for each case, so that a line logged by an earlier case cannot satisfy the
    // checks.
    const base::LogCapture log;
    standIn->Next(method, fault);
    const base::CancellationSource caller;
    CallContext context{.service = "nakama.api.Postcards", .method = "List", .token = caller.Token()};
    context.metadata.Add("authorization", "Basic key");
    const auto call = road->Start(std::move(context), std::make_shared<const std::string>());
    // Cancels only after Start, while the slowed call is on its way.
    if (isGivenUp) caller.Cancel();
    // Three of the four calls fail, and only the log matters here, so the wait is for the end and
    // not for success.
    time.WaitFor(base::Settled(call->ResponseAsync()));
    EXPECT_TRUE(log.Has(std::string(level) + ": NakamaLogger.Tracking: [")) << log.text;
    EXPECT_TRUE(log.Has(std::string("] Request ") + ending)) << log.text;
  }
}

TEST_F(Links, ARefreshSignalIsRaisedOnceForEachNewState) {
  // Spaces and a plus sign are accepted. Dropped are "+-5" and "x", which are no numbers, the
  // empty state of 2, the 4 without a state, and the second entry for 3, as the first one wins.
  EXPECT_THAT(RefreshHeader::Parse("3=abc, +1 = spring,+-5=x,x=1,2=,3=late,4"),
              ElementsAre(std::pair(3, "abc"), std::pair(1, "spring")));
  const auto signals = std::make_shared<RefreshSignalService>();
  const auto road = Intercept(end, std::make_shared<RefreshSignalInterceptor>(signals));
  std::vector<std::string> heard;
  // A handler that throws must neither fail the call nor keep the other handler from hearing the
  // signal.
  signals->OnRefreshSignal.Add("broken", [](int, const std::string&) { throw std::runtime_error("no"); });
  signals->OnRefreshSignal.Add(
      "test", [&](int scope, const std::string& state) { heard.push_back(std::to_string(scope) + state); });
  const base::LogCapture log;
  header = "X-Refresh";
  // Each scope is compared with its own last state. The repeated text raises nothing, nor does the
  // one that differs by a space. Then 1 changes to c and back to a, which counts as new again,
  // while the missing 2 raises nothing.
  for (const char* text : {"1=a,2=b", "1=a,2=b", "1=a, 2=b", "1=c,2=b", "1=a"}) {
    value = text;
    Call(road);
  }
  EXPECT_THAT(heard, ElementsAre("1a", "2b", "1c", "1a"));
  // A refused call raises no signal, so the count stays at 4.
  value = "1=unseen";
  standIn->Next(method, Fault::Refuse(StatusCode::Internal));
  Call(road);
  EXPECT_EQ(heard.size(), 4u);
}

TEST(SaveData, ConvertsBetweenJsonAndProtobufStructures) {
  const std::string json = R"({"coins":12,"list":[1,"a",null,{"x":true}]})";
  EXPECT_EQ(StructFromJson(json).fields().at("coins").number_value(), 12);
  EXPECT_EQ(StructFromJson(JsonFromStruct(StructFromJson(json))).fields().at("list").list_value().values_size(), 4);
  // The wrapper object marks bytes inside a structure and is replaced by its plain base64 text on
  // the way back.
  EXPECT_EQ(JsonFromStruct(StructFromJson(R"({"b":{"@nakamabytes":"AQI="}})")), R"({"b":"AQI="})");
  // Text that is not base64 leaves the object as it was, so ordinary data that happens to use this
  // key is not lost.
  EXPECT_EQ(JsonFromStruct(StructFromJson(R"({"b":{"@nakamabytes":"?"}})")), R"({"b":{"@nakamabytes":"?"}})");
  // A space within the base64 is tolerated, and the text is written anew without it.
  EXPECT_EQ(JsonFromStruct(StructFromJson(R"({"b":{"@nakamabytes":"AQ I="}})")), R"({"b":"AQI="})");
  // A structure holds named fields without duplicates, so a list at the top, unfinished text and a
  // repeated key are refused rather than partly read.
  for (const char* lost : {"[1]", "{", R"({"a":1,"a":2})"})
    EXPECT_THROW(StructFromJson(lost), base::InvalidData) << lost;
  for (const char* value : {"12", R"("a")", "true", "null", R"([1,null,"a"])", R"({"a":[]})", "{}"})
    EXPECT_EQ(JsonFromValue(ValueFromJson(value)), value);
  // The bytes 1 and 2 give the six-bit groups 0, 16 and 8, which are A, Q and I, plus one padding
  // sign.
  EXPECT_EQ(JsonFromValue(WrapBytes("\1\2")), R"("AQI=")");
  EXPECT_EQ(JsonFromValue({}), "null");
  EXPECT_EQ(JsonFromStruct({}), "{}");
  // Indexing the map creates an entry whose value has no kind set. It has to be written as null,
  // since JSON has no word for it.
  google::protobuf::Struct withoutKind;
  (*withoutKind.mutable_fields())["a"];
  EXPECT_EQ(JsonFromStruct(withoutKind), R"({"a":null})");
  // Numbers are doubles. At this size neighbouring doubles are 128 apart, so the final 1 is lost.
  EXPECT_EQ(StructFromJson(R"({"ticks":638000000000000001})").fields().at("ticks").number_value(), 638e15);
  // JSON survives the conversion both ways, up to the depth of nested lists that the protocol allows.
  const std::string deep =
      R"({"a":)" + std::string(48, '[') + R"(-0.5,1e+16,"\"\n\u0001ü")" + std::string(48, ']') + "}";
  // Protobuf parses messages up to 100 levels deep by default. Each list takes two, its ListValue
  // and a Value, so 48 lists use 96 and leave a few for the structure around them.
  google::protobuf::Struct arrived;
  ASSERT_TRUE(arrived.ParseFromString(StructFromJson(deep).SerializeAsString()));
  EXPECT_EQ(JsonFromStruct(arrived), deep);
}

TEST(InFlightRequests, AreAwaitedInRealTimeAtTheEnd) {
  FakeTime time;  // stands still, like the game's clock at the end
  const auto standIn = std::make_shared<StandInServer>();
  InFlightRequestGate gate("over");
  const auto invoker = gate.Guard(standIn->CreateChannel("")->CreateCallInvoker());
  const auto call = invoker->Start({"nakama.api.Postcards", "List"}, std::make_shared<const std::string>());
  // Has to return after 10 ms of real time. Measured by the fake clock, which nobody moves here,
  // the wait would not end.
  gate.WaitForShortRequests(0.01);
  EXPECT_FALSE(call->ResponseAsync().HasEnded());
  // Lets the call end before the gate and the server are destroyed.
  time.WaitFor(base::Settled(call->ResponseAsync()));
}

TEST(InFlightRequests, CallsRefusedByALaterInterceptorAreNotCounted) {
  FakeTime time;
  const auto standIn = std::make_shared<StandInServer>();
  InFlightRequestGate process("quitting"), connection("shut down");
  // The process gate is the outer one, so it sees the call before the connection gate refuses it.
  const auto invoker = process.Guard(connection.Guard(standIn->CreateChannel("")->CreateCallInvoker()));
  time.WaitFor(connection.CloseAsync());
  EXPECT_THROW(invoker->Start({"nakama.api.Postcards", "List"}, std::make_shared<const std::string>()),
               base::Cancelled);
  // The outer gate must have taken the refused call off its count again, or shutting down would
  // wait for a call that does not exist.
  EXPECT_EQ(process.CloseAndCancel(0).StillAlive, 0);
}

TEST(InFlightRequests, AllAreCancelledEvenIfOneThrows) {
  // A call whose Dispose throws the first time. The counter is shared by all calls of one Road, so
  // just one of the two fails, whichever is cancelled first.
  struct Stubborn : IDuplexCall {
    explicit Stubborn(int& ends) : ends_(ends) {}
    base::FreeTask<> WriteAsync(Message) override { return over_.Task(); }
    base::SharedTask<Message> ReadAsync() override { return {}; }
    base::SharedTask<> CompleteAsync() override { return over_.Task(); }
    base::SharedTask<Metadata> ResponseHeadersAsync() const override { return {}; }
    base::SharedTask<> EndedAsync() const override { return over_.Task(); }
    void Dispose() override {
      // Counts before throwing, so that the failed attempt is included in the total.
      if (++ends_ == 1) throw std::runtime_error("not now");
      over_.TrySucceed();
    }
    int& ends_;
    base::SharedCompletion<> over_{base::Waiters::RunInside};
  };
  struct Road : ICallInvoker {
    std::shared_ptr<ICall> Start(CallContext, Message) override { return nullptr; }
    std::shared_ptr<IDuplexCall> StartDuplex(CallContext) override { return std::make_shared<Stubborn>(ends); }
    int ends = 0;
  };
  const auto road = std::make_shared<Road>();
  InFlightRequestGate gate("over");
  const auto invoker = gate.Guard(road);
  const auto first = invoker->StartDuplex({}), second = invoker->StartDuplex({});
  const DrainOutcome outcome = gate.CloseAndCancel(0);
  EXPECT_EQ(road->ends, 2);
  // The call that threw has not ended and is still counted. Its error comes back in the outcome
  // instead of leaving CloseAndCancel, which had the other call to cancel as well.
  EXPECT_EQ(outcome.StillAlive, 1);
  EXPECT_THAT(base::Describe(outcome.CancelError), testing::HasSubstr("not now"));
  first->Dispose();  // succeeds this time
}
}  // namespace
