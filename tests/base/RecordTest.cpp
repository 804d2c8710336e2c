#include <gtest/gtest.h>

#include "base/Log.h"
#include "base/Record.h"

using namespace base;

namespace {

enum class Rarity : signed char { Cursed = -1, Common, Rare };
const EnumNames& NamesOf(Rarity);
ENUM_NAMES(Rarity, Cursed, Common, Rare)

class Prize {
 public:
  virtual ~Prize() = default;
  virtual int Worth() const = 0;
  static const Record& Fields();
  int count = 1;

 protected:
  std::string what = "coin";
};
RECORD_FIELDS(Prize, what, count)

struct Plain {
  int padding = 5;
};
class Chest : public Plain, public Prize {  // its base record has another address
 public:
  int Worth() const override { return count; }
  const std::string& What() const { return what; }
  static const Record& Fields();
  Rarity rarity = Rarity::Common;
  std::vector<float> odds = {0.1f, 1};
  std::vector<Chest> inner;

 private:
  bool open = false;
};
RECORD_FIELDS_WITH_BASE(Chest, Prize, rarity, odds, inner, open)

struct Forgetful {
  int kept = 1;
  bool lost = false;
  std::string alsoLost;
  static const Record& Fields();
};
RECORD_FIELDS(Forgetful, kept)

TEST(Record, ReadsValidFieldsAndLogsInvalidOnes) {
  Chest chest;
  EXPECT_TRUE(UnlistedFields(chest) == "" && UnlistedFields(Forgetful()) == "lost alsoLost");
  EXPECT_TRUE(ToJson(chest) ==
              R"({"what":"coin","count":1,"rarity":"Common","odds":[0.1,1.0],"inner":[],"open":false})");
  {
    const LogCapture log;
    EXPECT_TRUE(FromJson(R"({"count":"ten","what":"gem","odds":[1,"x"],"rarity":"Epic","unknown":1,"open":true,
                       "inner":[{"count":2.0,"rarity":-1},{"count":0.5}]})",
                         chest));
    EXPECT_TRUE(log.text ==
                "Warning: Chest.count: must be a whole number, not \"ten\"\n"
                "Warning: Chest.rarity: must be one of Cursed, Common, Rare, not \"Epic\"\n"
                "Warning: Chest.odds[1]: must be a number, not \"x\"\n");
  }
  EXPECT_TRUE(chest.count == 1 && chest.What() == "gem" && chest.odds == std::vector{1.0f});
  EXPECT_TRUE(chest.inner.size() == 2 && chest.inner[0].count == 2 && chest.inner[0].rarity == Rarity::Cursed);
  EXPECT_TRUE(chest.inner[1].count == 0 && chest.padding == 5 && ReadMember(chest, "open") == "true");

  EXPECT_TRUE(ReadMember(chest, "inner.0.rarity") == "\"Cursed\"" && WriteMember(chest, "inner.1.odds.0", "4"));
  EXPECT_EQ(chest.inner[1].odds[0], 4);
  const std::string before = ToJson(chest);
  Chest copy;
  EXPECT_TRUE(FromJson(before, copy) && ToJson(copy) == before);
  {
    const LogCapture log;
    EXPECT_TRUE(!FromJson("[1]", chest) && !FromJson("{\"count\":", chest) &&
                !WriteMember(chest, "count", "9999999999"));
    EXPECT_TRUE(!WriteMember(chest, "inner.2.count", "1") && !WriteMember(chest, "count.x", "1"));
    EXPECT_TRUE(log.Has("Chest.inner.2.count: there is no such member") && ToJson(chest) == before);
  }
  EXPECT_TRUE(NameOf(Rarity::Rare) == "Rare" && NameOf(static_cast<Rarity>(9)) == "9");
}

struct Store {
  std::int64_t best = 1;
  float speed = 1;
  std::vector<Rarity> cards;
  std::vector<std::string> names;
  std::map<std::string, int> counts;
  static const Record& Fields();
};
RECORD_FIELDS(Store, best, speed, cards, names, counts)

TEST(Record, AnInvalidEntryLeavesTheOtherEntriesIntact) {
  Store store;
  const LogCapture log;
  EXPECT_TRUE(FromJson(R"({"best":2e16,"speed":1e300,"cards":["rare","Epic","Common"],"names":["a",null,3,"b"],
                           "counts":{"a":null,"b":250.5,"c":"x","d":251.5}})",
                       store));
  EXPECT_EQ(ToJson(store), R"({"best":20000000000000000,"speed":1.0,"cards":["Rare","Common"],"names":["a","","b"],)"
                           R"("counts":{"a":0,"b":250,"d":252}})");
  EXPECT_TRUE(log.Has("Store.speed") && log.Has("Store.cards[1]") && log.Has("Store.names[2]") &&
              log.Has("Store.counts.c"));
  EXPECT_TRUE(FromJson(R"({"best":1e19})", store) && store.best == 20000000000000000);
  EXPECT_TRUE(FromJson(R"({"best":-9.2233720368547758e+18})", store));  // in the format of the server
  EXPECT_EQ(store.best, std::numeric_limits<std::int64_t>::min());
  Store largest;
  largest.speed = std::numeric_limits<float>::max();
  EXPECT_TRUE(FromJson(ToJson(largest), store) && store.speed == largest.speed) << ToJson(largest);
}

TEST(Record, LogsNoInvalidValueThatMayBeASecret) {
  Store store;
  const LogCapture log;
  EXPECT_TRUE(FromJson(R"({"names":["a",{"key":"s3cret"},["s3cret"]],"counts":"s3cret","cards":"s3cret"})", store));
  EXPECT_TRUE(log.Has("Store.names[1]: must be a text, but its type is object") && log.Has("Store.counts: "));
  EXPECT_FALSE(log.Has("s3cret")) << log.text;
}

struct Lamp {
  std::optional<int> watts = 60;
  std::optional<Rarity> shade;
  std::optional<Forgetful> bulb;
  static const Record& Fields();
};
RECORD_FIELDS(Lamp, watts, shade, bulb)

TEST(Record, OptionalFieldsReadAndWriteNull) {
  Lamp lamp;
  EXPECT_EQ(ToJson(lamp), R"({"watts":60,"shade":null,"bulb":null})");
  const LogCapture log;
  EXPECT_TRUE(FromJson(R"({"watts":null,"shade":"Rare","bulb":{"kept":2}})", lamp));
  EXPECT_TRUE(!lamp.watts && lamp.shade == Rarity::Rare && lamp.bulb->kept == 2 && log.text.empty());
  EXPECT_TRUE(FromJson(R"({"watts":0,"shade":"Epic"})", lamp));
  EXPECT_TRUE(lamp.watts == 0 && lamp.shade == Rarity::Rare && log.Has("Lamp.shade"));
}

TEST(Record, SplitsUnknownJsonIntoMembersAndLocatesMistakes) {
  const auto members = JsonMembers(R"({"b": {"x": [1, 2.5]}, "a": "t\u00e4\n"})");
  ASSERT_EQ(members.size(), 2u);
  EXPECT_EQ(members[0], std::pair(std::string("b"), std::string(R"({"x":[1,2.5]})")));
  std::string text;
  EXPECT_TRUE(FromJsonValue(members[1].second, text) && text == "tä\n");
  EXPECT_EQ(JsonOf(text), members[1].second);
  EXPECT_TRUE(JsonMembers("[1]").empty() && JsonMembers("{").empty());
  EXPECT_EQ(JsonSlip("{\n  \"a\": 1,\n  \"b\": tru\n}"), "3:11");  // the position at which the text stops being JSON
  EXPECT_EQ(JsonSlip("x"), "1:1");
  EXPECT_EQ(JsonSlip("[1e999]"), "1:6") << "no number can be that large";
  EXPECT_EQ(JsonSlip("{}"), "");
  const LogCapture log;
  int number = 3;
  EXPECT_FALSE(FromJsonValue("\"x\"", number) || FromJsonValue("nonsense", number));
  EXPECT_EQ(number, 3);

  const std::string deep = "{\"a\":" + std::string(500'000, '[') + std::string(500'000, ']') + "}";
  EXPECT_TRUE(JsonMembers(deep).empty());  // must not overflow the stack
}

}  // namespace
