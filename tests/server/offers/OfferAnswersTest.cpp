// The server's answers are parsed entry by entry: a bad entry does not affect the others.
#include <google/protobuf/stubs/logging.h>
#include <gtest/gtest.h>

#include <random>

#include "base/Log.h"
#include "server/offers/endless/EndlessOffer.h"
#include "server/offers/endless/EndlessOfferProtoMapper.h"
#include "server/offers/single/SingleOffer.h"
#include "server/offers/single/SingleOfferProtoMapper.h"
#include "server/wire/endless_offer.pb.h"
#include "server/wire/single_offer.pb.h"
#include "tests/base/support/FakeTime.h"

using namespace server;
namespace api = nakama::api;
using google::protobuf::FieldDescriptor;
using google::protobuf::Message;

namespace {
// The fixed seed repeats the same damage in each run, so a failure can be reproduced. The helpers
// all draw from this one generator: an added Roll, or running one test alone, changes what later
// rolls give.
std::mt19937 dice(7);
// Gives 0 to sides - 1. The number of sides must not be 0, because the remainder would divide by
// zero, so sizes that can be 0 are tested before the roll.
int Roll(int sides) { return static_cast<int>(dice() % static_cast<unsigned>(sides)); }

// Clears a random field at any depth, or sets it to an unexpected value.
void Spoil(Message& message) {
  const auto* fields = message.GetDescriptor();
  const auto* access = message.GetReflection();
  const FieldDescriptor* field = fields->field(Roll(fields->field_count()));
  constexpr int numbers[] = {-1, 0, 1, 7, INT_MAX, INT_MIN};
  // 1e999 is beyond the range of a double, "12,5" has a decimal comma, and \xff\xfe is not valid
  // UTF-8.
  constexpr const char* texts[] = {"", " ", "1e999", "nan", "-5", "\xff\xfe", "12,5", "a long one, a long one"};
  const int number = numbers[Roll(std::size(numbers))];
  const std::string text = texts[Roll(std::size(texts))];
  if (field->is_repeated()) {
    // Reflection shows a map as repeated entry messages, so rewards and presentation are spoiled
    // here too. The size is tested before it is rolled with. A filled field changes one entry in
    // two of three cases and otherwise loses all of them.
    if (const int size = access->FieldSize(message, field); size > 0 && Roll(3) > 0) {
      if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
        return Spoil(*access->MutableRepeatedMessage(&message, field, Roll(size)));
      }
      // Repeated fields that are not messages are taken to be strings. A repeated number would
      // need its own branch, because protobuf treats the wrong setter as a fatal error.
      return access->SetRepeatedString(&message, field, Roll(size), text);
    }
    return access->ClearField(&message, field);
  }
  if (Roll(6) == 0) return access->ClearField(&message, field);
  switch (field->cpp_type()) {
    case FieldDescriptor::CPPTYPE_MESSAGE:
      // MutableMessage creates an absent submessage, so a nested part can also appear where there
      // was none.
      return Spoil(*access->MutableMessage(&message, field));
    case FieldDescriptor::CPPTYPE_STRING:
      return access->SetString(&message, field, text);
    case FieldDescriptor::CPPTYPE_ENUM:
      // SetEnumValue takes a plain number, so numbers that the enum does not name can be tried as
      // well.
      return access->SetEnumValue(&message, field, number);
    case FieldDescriptor::CPPTYPE_INT32:
      return access->SetInt32(&message, field, number);
    case FieldDescriptor::CPPTYPE_INT64:
      // Half of the rolls move the number into the upper 32 bits: 7 becomes 30,064,771,072 and
      // INT_MIN becomes the lowest 64-bit value.
      return access->SetInt64(&message, field, Roll(2) ? number : std::int64_t(number) << 32);
    case FieldDescriptor::CPPTYPE_BOOL:
      return access->SetBool(&message, field, !access->GetBool(message, field));
    default:
      // A field type that is new to the messages fails the test here instead of staying unspoiled
      // unnoticed. FAIL needs a function that returns void.
      FAIL() << field->full_name();
  }
}

// Changes, adds and removes single bytes, like a transmission error.
void Damage(std::string& bytes) {
  // Makes one to four changes. Erasing can use up all bytes, and then there is no position left to
  // roll.
  for (int i = Roll(4); i >= 0 && !bytes.empty(); --i) {
    const auto at = static_cast<std::size_t>(Roll(static_cast<int>(bytes.size())));
    const int kind = Roll(4);
    // Only one kind applies in each round, which matters because the position can lie past the end
    // after an erase. An erase takes 0 to 4 bytes and stops at the end of the string. Two of the
    // four kinds overwrite a byte and keep the length.
    if (kind == 0) bytes.erase(at, static_cast<std::size_t>(Roll(5)));
    if (kind == 1) bytes.insert(at, 1, static_cast<char>(Roll(256)));
    if (kind > 1) bytes[at] = static_cast<char>(Roll(256));
  }
}

constexpr auto EntriesOf = OfferBatchReader::EntriesOf;
// Builds one map entry in protobuf's wire format by hand: tag 0x0a for the entry and, inside it,
// 0x0a for the id and 0x12 for the message. Entry("a", "xy") gives 0a 07, then 0a 01 a, then 12 02
// x y. The lengths fit whatever bytes the message holds, so damage stays inside its own entry, and
// joined entries form one answer.
std::string Entry(const std::string& id, const std::string& message) {
  const auto length = [](std::size_t size) {
    std::string bytes;
    // Lengths are varints, with the lowest seven bits first and 128 added while more bytes follow:
    // 300 gives 44 + 128 = 172, then 2.
    for (; size > 127; size /= 128) bytes += static_cast<char>(size % 128 + 128);
    return bytes + static_cast<char>(size);
  };
  const std::string entry = "\x0a" + length(id.size()) + id + "\x12" + length(message.size()) + message;
  return "\x0a" + length(entry.size()) + entry;
}

// Spoils one to three times and, in one of three cases, damages the serialized bytes too. The
// other answers keep their wire structure, so the mapper's own checks are reached and not only the
// protobuf parser.
template <class Wire>
std::string Spoiled(Wire message) {
  for (int i = Roll(3); i >= 0; --i) Spoil(message);
  std::string bytes = message.SerializeAsString();
  if (Roll(3) == 0) Damage(bytes);
  return bytes;
}

// A valid paid offer. It must stay acceptable as it is, because the refusal cases each change a
// part of it and expect the reason for that change.
api::SingleOfferServerConfig Config() {
  api::SingleOfferServerConfig config;
  config.set_cost_type(api::SINGLE_OFFER_COST_PAID);
  config.mutable_product_ids()->set_android("gems");
  (*config.mutable_rewards())["coins"] = 100;
  config.set_timer_mode(api::SINGLE_OFFER_TIMER_MODE_RELATIVE);
  config.set_relative_duration_seconds(60);
  (*config.mutable_presentation())["title"] = "Gems";
  config.add_triggers("map");
  config.set_claim_limit(2);
  config.set_cooldown_after_claim_seconds(5);
  config.mutable_conditions()->set_join(api::SingleOfferConditionGroup::AND);
  // Spaces around a number and an exponent are accepted, so both rules are valid.
  for (const char* value : {"5", " 1e3 "}) {
    api::SingleOfferConditionRule& rule = *config.mutable_conditions()->add_rules();
    rule.set_field("level");
    rule.set_operator_(api::SingleOfferConditionRule::GREATER_THAN);
    rule.set_value(value);
  }
  return config;
}

// The expiry is 60 seconds after the first showing, which matches the relative duration in Config.
api::SingleOfferRunState State() {
  api::SingleOfferRunState state;
  state.set_server_time_unix(1'800'000'000);
  state.set_first_shown_unix(1'800'000'000);
  state.set_expires_at_unix(1'800'000'060);
  state.set_last_claim_unix(1'800'000'000);
  state.set_claim_count(1);
  return state;
}

// Entries a and z must be accepted, and m must be in exactly one of the two maps. With three
// verdicts in total, a failure reason can only belong to m. An ASSERT leaves only this function,
// so the loops ask HasFatalFailure before they go on.
template <class T>
void ExpectOneVerdict(const OfferBatch<T>& batch, int& refused) {
  ASSERT_TRUE(batch.Values.contains("a") && batch.Values.contains("z"));
  ASSERT_EQ(batch.Values.contains("m") + batch.FailureReasons.contains("m"), 1);
  ASSERT_EQ(batch.Values.size() + batch.FailureReasons.size(), 3u);
  if (!batch.FailureReasons.empty()) {
    ++refused;
    ASSERT_FALSE(batch.FailureReasons.at("m").empty());
  }
}

// An offer made from accepted values works in all calls.
void Use(const SingleOfferServerConfig& config, const SingleOfferRunState& run) {
  SingleOffer offer("m", config);
  offer.Apply({}, run);
  offer.AddClaim("1", base::Date::UtcNow());
  offer.ApplyClaimReport("1", run);
  // An offer without an end, a limit or a cooldown has no value here and passes as 0. Extreme
  // numbers from the server must not lead to a negative rest.
  ASSERT_GE(offer.SecondsLeft().value_or(0), 0);
  ASSERT_GE(offer.ClaimsLeft().value_or(0), 0);
  ASSERT_GE(offer.TryGetCooldownRemaining().value_or(0), 0);
}

TEST(OfferAnswers, ADamagedSingleOfferDoesNotAffectOtherEntries) {
  FakeTime time;
  const google::protobuf::LogSilencer silence;
  const std::string good = Config().SerializeAsString(), goodState = State().SerializeAsString();
  // Parsed without a damaged neighbour, so the comparison with z shows any influence of m.
  const SingleOfferServerConfig expected =
      SingleOfferProtoMapper().MapConfigs(EntriesOf(Entry("a", good))).Values.at("a");
  constexpr int answers = 50'000;  // for each kind
  int refused = 0, refusedStates = 0;
  for (int i = 0; i < answers && !HasFatalFailure(); ++i) {
    const base::LogCapture log;
    SingleOfferProtoMapper mapper;
    // The damaged entry stands between two good ones, so an effect on earlier or later entries
    // would show.
    const auto configs =
        mapper.MapConfigs(EntriesOf(Entry("a", good) + Entry("m", Spoiled(Config())) + Entry("z", good)));
    ExpectOneVerdict(configs, refused);
    ASSERT_EQ(configs.Values.at("z"), expected);
    const auto states =
        mapper.MapStates(EntriesOf(Entry("a", goodState) + Entry("m", Spoiled(State())) + Entry("z", goodState)));
    ExpectOneVerdict(states, refusedStates);
    for (const auto& [id, config] : configs.Values) config.Check();
    // Use needs both halves, and the config and the state of m are refused independently of each
    // other.
    if (configs.Values.contains("m") && states.Values.contains("m")) Use(configs.Values.at("m"), states.Values.at("m"));
  }
  EXPECT_GT(refused, answers / 4);  // enough entries were really damaged
  // Some spoiled configs must be accepted too, or Use would never run. If the loop has stopped
  // early, these counts can fail as well, and the first failure is the one to read.
  EXPECT_LT(refused, answers);
  EXPECT_GT(refusedStates, answers / 20);
}

api::EndlessOfferServerConfig EndlessConfig() {
  api::EndlessOfferServerConfig config;
  for (const char* id : {"free", "paid"}) {
    api::EndlessOfferSlotServerConfig& slot = *config.add_slots();
    slot.set_slot_id(id);
    slot.set_cost_type(api::ENDLESS_OFFER_SLOT_COST_FREE);
    (*slot.mutable_rewards())["coins"] = 5;
  }
  // The loop made both slots free. The second one becomes paid here and therefore gets a product
  // id.
  config.mutable_slots(1)->set_cost_type(api::ENDLESS_OFFER_SLOT_COST_PAID);
  config.mutable_slots(1)->mutable_product_ids()->set_android("gems");
  config.set_loop_return_slot_id("paid");
  config.add_triggers("map");
  api::EndlessOfferConditionRule& rule = *config.mutable_conditions()->add_rules();  // a single rule needs no join
  rule.set_field("level");
  rule.set_operator_(api::EndlessOfferConditionRule::EQUAL);
  rule.set_value("5");
  return config;
}

TEST(OfferAnswers, ADamagedEndlessOfferDoesNotAffectOtherEntries) {
  FakeTime time;
  const google::protobuf::LogSilencer silence;
  const std::string good = EndlessConfig().SerializeAsString();
  constexpr int answers = 20'000;
  int refused = 0;
  for (int i = 0; i < answers && !HasFatalFailure(); ++i) {
    const base::LogCapture log;
    // Unlike the single offer mapper, this one takes the bytes of the whole answer, without
    // EntriesOf.
    const auto batch = EndlessOfferProtoMapper().MapConfigs(Entry("a", good) + Entry("m", Spoiled(EndlessConfig())) +
                                                            Entry("z", good));
    ExpectOneVerdict(batch, refused);
    if (!batch.Values.contains("m")) continue;
    // The cursor names the slot "paid", which the spoiled config may no longer contain, and an
    // extreme cycle: a step on from INT_MAX must not wrap around to a negative number.
    EndlessOffer offer(
        {{"paid", Roll(2) ? INT_MAX : -1}, {"m", OfferState::Active, {}, {}}, false, batch.Values.at("m")}, true);
    // Read back from the offer, which need not keep the given cursor, and copied before
    // ApplyServerCursor moves it.
    const EndlessOfferCursor before = offer.Record().Position();
    const EndlessOfferCursor next = offer.Config().Next(before);
    offer.ApplyServerCursor(next);
    ASSERT_GE(offer.CurrentCycle(), before.Cycle);
    ASSERT_FALSE(offer.Product().SlotId.empty());
  }
  EXPECT_GT(refused, answers / 10);
  EXPECT_LT(refused, answers);
}

TEST(OfferAnswers, AnInvalidOfferIsRefusedWithTheFirstReason) {
  // An empty reason stands for an accepted offer. Each change is applied to a fresh Config, so the
  // cases do not depend on their order.
  struct Case {
    const char* reason;
    std::function<void(api::SingleOfferServerConfig&)> change;
  };
  // Some changes are wrong only together with the rest of Config: the absolute timer is refused
  // because the 60 seconds are still set. A claim limit of 0 is refused, while a cleared one means
  // no limit.
  const Case cases[] = {
      {"", [](auto&) {}},
      {"", [](auto& c) { c.set_cost_type(api::SINGLE_OFFER_COST_FREE), c.clear_product_ids(); }},
      {"Single offer 'm' has an unspecified or unrecognized cost type ('9').",
       [](auto& c) { c.set_cost_type(static_cast<api::SingleOfferCost>(9)); }},
      {"Single offer 'm' is paid but the server did not send product ids.", [](auto& c) { c.clear_product_ids(); }},
      {"Single offer 'm' is missing a product id for the current platform.",
       [](auto& c) { c.mutable_product_ids()->set_android(" "); }},
      {"An absolute timer cannot declare a relative duration.",
       [](auto& c) { c.set_timer_mode(api::SINGLE_OFFER_TIMER_MODE_ABSOLUTE); }},
      {"A relative timer requires a positive duration.", [](auto& c) { c.clear_relative_duration_seconds(); }},
      {"A claim limit must be positive, or null for no limit.", [](auto& c) { c.set_claim_limit(0); }},
      {"", [](auto& c) { c.clear_claim_limit(); }},
      {"A cooldown must be positive, or null for none.", [](auto& c) { c.set_cooldown_after_claim_seconds(0); }},
      {"Reward amounts cannot be negative.", [](auto& c) { (*c.mutable_rewards())["coins"] = -1; }},
      {"Offer triggers cannot be null, empty, or whitespace.", [](auto& c) { c.add_triggers(""); }},
      {"Single offer condition 'level' has a non-numeric value ('12,5'); only numeric comparisons are supported.",
       [](auto& c) { c.mutable_conditions()->mutable_rules(1)->set_value("12,5"); }},
      {"Single offer condition group carries 2 rule(s) but no join (AND or OR).",
       [](auto& c) { c.mutable_conditions()->clear_join(); }},
      {"", [](auto& c) { c.mutable_conditions()->Clear(); }},
  };
  const base::LogCapture log;
  for (const Case& one : cases) {
    api::SingleOfferServerConfig config = Config();
    one.change(config);
    const auto batch = SingleOfferProtoMapper().MapConfigs(EntriesOf(Entry("m", config.SerializeAsString())));
    const auto reason = batch.FailureReasons.find("m");
    EXPECT_EQ(reason == batch.FailureReasons.end() ? "" : reason->second, one.reason);
  }
  // The length byte announces 127 bytes and none follow. Such a break belongs to no single entry,
  // so the whole answer is refused with an exception instead of a failure reason.
  EXPECT_THROW(SingleOfferProtoMapper().MapConfigs(EntriesOf("\x0a\x7f")), base::InvalidData);
  EXPECT_EQ((OfferConditionRule{"level", OfferConditionOperator::GreaterThanOrEqual, 5}).ToText(),
            "level GreaterThanOrEqual 5");
}

TEST(OfferConditions, InvalidConditionsAreRefused) {
  using enum OfferConditionOperator;
  const OfferConditionRule good{"level", Equal, -1};
  // Only ArgumentError counts as a refusal. Another exception leaves the lambda and fails the
  // test.
  const auto isFine = [](OfferConditionGroup group) {
    try {
      group.Check();
      return true;
    } catch (const base::ArgumentError&) {
      return false;
    }
  };
  EXPECT_TRUE(isFine({}) && isFine({{}, {good}}) && isFine({OfferConditionJoin::Or, {good, good}}));
  EXPECT_FALSE(isFine({{}, {good, good}}));
  // An unknown join is refused even with a single rule, which could do without one.
  EXPECT_FALSE(isFine({static_cast<OfferConditionJoin>(3), {good}}));
  // Each bad rule follows a good one, so Check has to look beyond the first rule. A number is
  // refused if it is infinite, while the negative one in the good rule is fine.
  for (const OfferConditionRule& bad : {OfferConditionRule(),
                                        {" ", Equal, 1},
                                        {"level", static_cast<OfferConditionOperator>(6), 1},
                                        {"level", Unspecified, 1},
                                        {"level", Equal, INFINITY}}) {
    EXPECT_FALSE(isFine({OfferConditionJoin::And, {good, bad}})) << bad.ToText();
  }
}
}  // namespace
