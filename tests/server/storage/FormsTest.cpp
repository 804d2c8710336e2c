#include <google/protobuf/struct.pb.h>
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "base/RecordSet.h"
#include "base/Time.h"
#include "server/core/calls/JsonStruct.h"
#include "server/core/session/NakamaLoginType.h"
#include "server/liveops/dailyrewards/DailyRewardData.h"
#include "server/offers/common/OfferDiscardedPaidClaim.h"
#include "server/storage/StorageAncestorHash.h"
#include "server/storage/StorageDates.h"
#include "server/storage/StorageKeyValueStore.h"
#include "server/storage/StorageObjectNotes.h"
#include "tests/server/support/TestStorage.h"

using namespace server;
using Forms = SyncedStorageSerializer;

enum class Ware { Any = 0, Hat = 1, Ball = 2 };
ENUM_NAMES(Ware, Any, Hat, Ball)

class Prices : public StorageObject<Prices> {
 public:
  Ware ware = Ware::Hat;
  std::map<std::string, int> coins{{"hat", 5}, {"ball", 7}};
  static const base::Record& Fields();
};
RECORD_FIELDS(Prices, ware, coins)

class Shelf : public StorageObject<Shelf> {
 public:
  std::optional<Ware> top;
  std::vector<Ware> others;
  static const base::Record& Fields();
};
RECORD_FIELDS(Shelf, top, others)

class Tags : public StorageObject<Tags> {
 public:
  std::set<std::string> all{"new"};
  std::map<std::string, std::set<int>> byName;
  static const base::Record& Fields();
};
RECORD_FIELDS(Tags, all, byName)

class Dated : public StorageObject<Dated> {
 public:
  std::vector<base::Date> all;
  std::optional<base::Date> next;
  static const base::Record& Fields();
};
RECORD_FIELDS(Dated, all, next)

class Rated : public StorageObject<Rated> {
 public:
  double average = 3;
  std::map<std::string, double> byName;
  static const base::Record& Fields();
};
RECORD_FIELDS(Rated, average, byName)

class Ends : public StorageObject<Ends> {
 public:
  std::int64_t at = 0;
  static const base::Record& Fields();
};
RECORD_FIELDS(Ends, at)

class Logins : public StorageObject<Logins> {
 public:
  std::optional<NakamaLoginType> latest;
  std::vector<NakamaLoginType> all;
  static const base::Record& Fields();
};
RECORD_FIELDS(Logins, latest, all)

namespace {
const StorageType purse = StorageType::Of<Purse>();

std::shared_ptr<Purse> Read(const std::string& local) {
  return std::static_pointer_cast<Purse>(Forms::DeserializeLocalSave(purse, local));
}

TEST(Forms, OnlyTheLocalFormContainsDataOfTheDevice) {
  Purse object;
  object.coins = 5;
  object.counts["b"] = 2;
  object.SetSequence(7);
  object.InstallationId = "a";
  const Forms::Forms forms = Forms::Serialize(object);
  EXPECT_EQ(forms.Remote, R"({"coins":5,"name":"","skins":[1,2],"counts":{"b":2}})");
  EXPECT_EQ(forms.Local, forms.Remote.substr(0, forms.Remote.size() - 1) +
                             R"(,"sequence":7,"_installationId":"a","_ancestorHash":null})");
  const auto again = Read(forms.Local);
  EXPECT_EQ(again->Sequence(), 7);
  EXPECT_EQ(again->InstallationId, "a");
  EXPECT_EQ(Forms::Serialize(*again).Local, forms.Local);
}

TEST(Forms, ValuesOfOtherClientsAreRead) {
  const std::pair<const char*, const char*> texts[] = {
      {R"({"coins":4.0})", R"({"coins":4,"name":"","skins":[1,2],"counts":{}})"},
      {R"({"coins":"12","name":null})", R"({"coins":12,"name":"","skins":[1,2],"counts":{}})"},
      {R"({"skins":[3],"counts":{"a":"1","b":null},"new":{}})",
       R"({"coins":0,"name":"","skins":[3],"counts":{"a":1,"b":0}})"},
      {R"({"coins":" +12 "})", R"({"coins":12,"name":"","skins":[1,2],"counts":{}})"},
      {R"({"coins":250.5,"skins":null})", R"({"coins":250,"name":"","skins":[],"counts":{}})"},
  };
  for (const auto& [text, expected] : texts) EXPECT_EQ(Forms::Serialize(*Read(text)).Remote, expected);
  for (const char* bad : {"", "{", "[]", R"({"coins":true})", R"({"coins":1} {})", R"({"skins":["x"]})"}) {
    EXPECT_THROW(Read(bad), base::InvalidData) << bad;
  }
}

TEST(Forms, TheLargestNumbersSurviveTheServersFormat) {
  for (const std::int64_t at : {std::numeric_limits<std::int64_t>::max(), std::numeric_limits<std::int64_t>::min()}) {
    Ends ends;
    ends.at = at;
    const std::string row = JsonFromStruct(StructFromJson(Forms::Serialize(ends).Remote));
    EXPECT_EQ(std::static_pointer_cast<Ends>(Forms::Deserialize(ends.Type(), row))->at, at) << row;
  }
}

TEST(Forms, InvalidValuesAreNamedInTheError) {
  const std::tuple<StorageType, const char*, const char*> cases[] = {
      {purse, R"({"coins":true})", "Unexpected token type 'Boolean' when parsing number."},
      {purse, R"({"coins":"many"})", "Error converting value 'many' to type 'Int32'."},
      {purse, R"({"counts":{"a":3000000000}})", "Error converting value '3000000000' to type 'Int32'."},
      {StorageType::Of<Ends>(), R"({"at":"never"})", "Error converting value 'never' to type 'Int64'."},
      {StorageType::Of<Prices>(), R"({"ware":true})", "Unexpected token type 'Boolean' when parsing enum."},
      {purse, R"({"coins":-2147483648,"counts":{"a":2147483647.5}})",
       "Error converting value '2147483647.5' to type 'Int32'."},
      {purse, R"({"skins":5})", "Purse has values of a wrong type."},
      {StorageType::Of<Dated>(), R"({"all":["2024-03-05","soon"]})",
       "Could not convert string 'soon' to DateTime at 'all[1]'."},
      {StorageType::Of<Dated>(), R"({"next":"30/2/2024"})",
       "Could not convert string '30/2/2024' to DateTime at 'next'."},
      {StorageType::Of<Dated>(), R"({"all":[5]})", "Unexpected token Integer when parsing DateTime at 'all[0]'."},
  };
  for (const auto& [type, text, expected] : cases) {
    try {
      Forms::Deserialize(type, text);
      ADD_FAILURE() << text;
    } catch (const base::InvalidData& error) {
      EXPECT_STREQ(error.what(), expected);
    }
  }
}

TEST(Forms, EmptyDatesAndNullValuesKeepTheirEntries) {
  const auto dated = Forms::Deserialize(StorageType::Of<Dated>(), R"({"all":[" "],"next":" "})");
  EXPECT_EQ(Forms::Serialize(*dated).Remote, R"({"all":["0001-01-01T00:00:00.0000000Z"],"next":null})");
  const auto values = Forms::Deserialize(StorageType::Of<StorageKeyValueStore>(),
                                         R"({"StringValues":{"a":null},"BoolValues":{"a":null}})");
  EXPECT_EQ(Forms::Serialize(*values).Remote,
            R"({"StringValues":{"a":""},"IntValues":{},"DoubleValues":{},"BoolValues":{"a":false}})");
}

TEST(Forms, ARefreshedObjectHasTheValuesThatTheNextStartReads) {
  Rated live, fresh;
  live.average = 4;
  live.byName = {{"old", 1}};
  fresh.average = std::nan("");
  fresh.byName = {{"a", 2}, {"b", std::nan("")}};
  Forms::RefreshCachedInstance(live, fresh);
  EXPECT_EQ(Forms::Serialize(live).Remote, R"({"average":0.0,"byName":{"a":2.0}})");
}

TEST(Forms, SavedEntriesAreAddedToTheDefaultEntries) {
  const auto object = Forms::Deserialize(StorageType::Of<Prices>(), R"({"coins":{"hat":9,"cape":1}})");
  EXPECT_EQ(Forms::Serialize(*object).Remote, R"({"ware":"Hat","coins":{"ball":7,"cape":1,"hat":9}})");
}

TEST(Forms, UnknownEnumNamesBecomeTheLowestValue) {
  for (const auto& [text, expected] :
       {std::pair(R"("ball")", Ware::Ball), std::pair(R"("Cape")", Ware::Any), std::pair("2", Ware::Ball),
        std::pair("7.0", Ware::Any), std::pair("null", Ware::Any)}) {
    const auto object = Forms::Deserialize(StorageType::Of<Prices>(), R"({"ware":)" + std::string(text) + "}");
    EXPECT_EQ(static_cast<Prices&>(*object).ware, expected) << text;
  }
  const auto shelf = Forms::Deserialize(StorageType::Of<Shelf>(), R"({"top":"Cape","others":["Hat","Cape",7,"ball"]})");
  EXPECT_EQ(Forms::Serialize(*shelf).Remote, R"({"top":"Any","others":["Hat","Any","Any","Ball"]})");
}

TEST(Forms, LoginTypesMayHaveTheNamesOfEarlierReleases) {
  const std::string text = R"({"latest":"","all":["Email","google","EmailCode",6]})";
  for (const auto& object : {Forms::Deserialize(StorageType::Of<Logins>(), text),
                             Forms::DeserializeLocalSave(StorageType::Of<Logins>(), text)}) {
    EXPECT_EQ(Forms::Serialize(*object).Remote,
              R"({"latest":null,"all":["EmailPassword","GooglePlayGames","EmailCode","GoogleSignIn"]})");
  }
}

TEST(Forms, FieldsMayBeMissingInAnOptionalRecord) {
  const std::string text = R"({"DataByContainerId":{"a":{"Streak":{"CurrentCycleTiming":null}}}})";
  const auto object = Forms::DeserializeLocalSave(StorageType::Of<DailyRewardDataCache>(), text);
  EXPECT_TRUE(static_cast<DailyRewardDataCache&>(*object).DataByContainerId.at("a").Streak);
}

TEST(Forms, LocalOnlyDataAreReadAsFarAsPossible) {
  using Cache = SingleOffersDiscardedPaidClaimsCache;
  const std::string text =
      R"({"Claims":[{"ClaimId":"a"},5,null,{"ClaimId":"b","Rewards":{"gems":"many","coins":2}}],"sequence":3})";
  EXPECT_THROW(Forms::DeserializeLocalSave(StorageType::Of<Cache>(), text), base::InvalidData);
  const auto object = Forms::DeserializeLocalSave(StorageType::Of<Cache>(), text, Forms::Damage::IsLeftOut);
  const auto& claims = static_cast<Cache&>(*object).Claims;
  ASSERT_EQ(claims.size(), 3u);  // null becomes an empty entry
  EXPECT_EQ(claims[0].ClaimId + claims[2].ClaimId, "ab");
  EXPECT_EQ(claims[2].Rewards, (std::map<std::string, int>{{"coins", 2}}));
  EXPECT_EQ(object->Sequence(), 3);

  const auto rewards = Forms::DeserializeLocalSave(
      StorageType::Of<DailyRewardDataCache>(),
      R"({"DataByContainerId":{"a":{"Streak":{"StreakLength":4}},"b":7,"c":{"Tracks":{}}}})", Forms::Damage::IsLeftOut);
  const auto& containers = static_cast<DailyRewardDataCache&>(*rewards).DataByContainerId;
  ASSERT_EQ(containers.size(), 2u);
  EXPECT_EQ(containers.at("a").Streak->StreakLength, 4);
  EXPECT_TRUE(containers.at("c").Tracks.empty());
}

TEST(Forms, DatesOfOtherClientsAreRead) {
  const std::pair<const char*, const char*> texts[] = {
      {"2024-03-05T10:00:00Z", "2024-03-05 10:00:00"},
      {"2024-03-05T10:00:00", "2024-03-05 10:00:00"},
      {"0001-01-01T00:00:00", "0001-01-01 00:00:00"},
      {"2024-03-05T10:00+02:00", "2024-03-05 08:00:00"},
      {"5/3/2024 10:00:00", "2024-03-05 10:00:00"},
      {"5/3/2024 10:00:00 +02:00", "2024-03-05 08:00:00"},
      {" 05.03.2024", "2024-03-05 00:00:00"},
      {"2024/03/05 10:00:00", "2024-03-05 10:00:00"},
      {"3/25/2024 1:02", "2024-03-25 01:02:00"},
      {"3/5/2024 10:00:00 AM", "2024-03-05 10:00:00"},
      {"3/5/2024 12:30 am", "2024-03-05 00:30:00"},
      {"25/3/2024 11:00:00 PM", "2024-03-25 23:00:00"},
      {" 2024-03-05T10:00:00Z ", "2024-03-05 10:00:00"},
      {"2024-03-05 10:00:00 +02:00", "2024-03-05 08:00:00"},
      {"5. 3. 2024 10:00:00", "2024-03-05 10:00:00"},
      {"1/1/0001 12:00:00 AM", "0001-01-01 00:00:00"},
      {"0001/01/01 00:00:00", "0001-01-01 00:00:00"},
  };
  for (const auto& [text, expected] : texts) {
    EXPECT_EQ(base::Date::Parse(ReadableDate(text)).ToText(), expected) << text;
  }
  for (const char* bad : {"yesterday", "5/3/24 10:00", "30/2/2024", "5/3/2024 10:00 XM"}) {
    EXPECT_THROW(base::Date::Parse(ReadableDate(bad)), std::invalid_argument) << bad;
  }
}

TEST(Forms, AMergeTakesTheServersMembersButNotItsSequence) {
  const std::string local = R"({"coins":1,"name":"Ann","skins":[5],"sequence":7,"_ancestorHash":"F"})";
  const auto merged = Forms::DeserializeAndMerge(purse, local, R"({"coins":2,"sequence":99,"Sequence":98})");
  EXPECT_EQ(merged->Sequence(), 7);
  EXPECT_EQ(merged->AncestorHash, "F");
  EXPECT_EQ(Forms::Serialize(*merged).Remote, R"({"coins":2,"name":"Ann","skins":[5],"counts":{}})");
  EXPECT_EQ(Read(R"({"Sequence":7})")->Sequence(), 7) << "members must be read in any letter case";
}

TEST(Forms, TheHashDependsOnTheContentOnly) {
  const std::string hash = StorageAncestorHash::Compute(R"({"a":{"x":1,"y":[1,2]},"B":"z"})");
  EXPECT_EQ(hash, StorageAncestorHash::Compute(R"({"B":"z","a":{"y":[1,2],"x":1}})"));
  EXPECT_NE(hash, StorageAncestorHash::Compute(R"({"B":"z","a":{"y":[2,1],"x":1}})"));
  EXPECT_EQ(hash, "129FE6ABA23B679E0BCB9F918830F673A59EEEC1")
      << "the hash must be the same on all devices and releases";
  EXPECT_EQ(StorageAncestorHash::Compute(R"({"a":-0.0})"), StorageAncestorHash::Compute(R"({"a":0.0})"));
  // In UTF-16 order the astral character comes before the private one.
  EXPECT_EQ(StorageAncestorHash::Compute("{\"\xEE\x80\x80\":2,\"\xF0\x9F\x98\x80\":1}"),
            "C7A9B6CE707ED4E6005EA711E958749F0C1A0639");
}

TEST(Forms, TheOrderOfASetDoesNotMatter) {
  const auto read = [](const char* text) { return Forms::Deserialize(StorageType::Of<Tags>(), text); };
  const auto tags = read(R"({"all":["b","a","b"],"byName":{"x":[10,9]}})");
  EXPECT_EQ(Forms::Serialize(*tags).Remote, R"({"all":["a","b","new"],"byName":{"x":[9,10]}})");
  EXPECT_EQ(StorageAncestorHash::Compute(*tags),
            StorageAncestorHash::Compute(*read(R"({"all":["a","b"],"byName":{"x":[9,10]}})")));
  EXPECT_EQ(Forms::Serialize(*read(R"({"all":null})")).Remote, R"({"all":[],"byName":{}})");
}

TEST(Forms, ConflictsAreClassifiedByTheLastAgreedVersion) {
  using enum StorageConflictClassification;
  struct Case {
    int local, remote;
    const char* ancestor;
    const char* own;
    StorageConflictClassification expected;
    const char* overridden = "";  // the hash of the agreed version with the server's override
  };
  const auto of = [](int coins) {
    const auto object = std::make_shared<Purse>();
    object->coins = coins;
    return object;
  };
  const auto hash = [&](const char* coins) { return *coins ? StorageAncestorHash::Compute(*of(*coins - '0')) : ""; };
  for (const Case& one :
       {Case{1, 1, "", "", ContentIdentical}, Case{1, 2, "", "", RealConflict},
        Case{1, 2, "1", "", AncestorFastForward}, Case{1, 2, "2", "", RemoteUnchangedSinceAncestor},
        Case{1, 2, "3", "", RealConflict}, Case{1, 2, "3", "2", RemoteUnchangedSinceAncestor},
        Case{1, 2, "3", "", RemoteUnchangedSinceAncestor, "2"}, Case{1, 2, "1", "", RemoteUnchangedSinceAncestor, "2"},
        Case{1, 2, "2", "", RemoteUnchangedSinceAncestor, "1"}, Case{1, 2, "3", "", AncestorFastForward, "1"},
        Case{1, 2, "3", "", RealConflict, "4"}}) {
    const auto local = of(one.local);
    local->AncestorHash = hash(one.ancestor);
    local->Notes().AncestorOverrideHash = hash(one.overridden);
    EXPECT_EQ(StorageConflictClassifier::Classify(*local, *of(one.remote), hash(one.own)), one.expected);
  }
  EXPECT_EQ(StorageConflictClassifier::TryGetTrackingReason(AncestorFastForward), "AncestorFastForward");
  EXPECT_FALSE(StorageConflictClassifier::TryGetTrackingReason(RealConflict));
  EXPECT_TRUE(StorageConflictClassifier::IsFastForwardable(ContentIdentical));
  EXPECT_FALSE(StorageConflictClassifier::IsFastForwardable(RemoteUnchangedSinceAncestor));
}
}  // namespace
