#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <optional>

#include "base/RecordSet.h"
#include "game/common/helpers/Table.h"

namespace game {
namespace {

struct Prize {
  int coins = 0;
  static const base::Record& Fields();
};
RECORD_FIELDS(Prize, coins)

struct BallPrize : Prize {
  std::string ball;
  static const base::Record& Fields();
};
RECORD_FIELDS_WITH_BASE(BallPrize, Prize, ball)

struct Prizes {
  std::vector<BallPrize> prizes;
  std::map<std::string, Prize> byName;
  std::optional<Prize> first;
  std::set<int> days;
  static const base::Record& Fields();
};
RECORD_FIELDS(Prizes, prizes, byName, first, days)

TEST(Table, LogsWhereAFileIsWrong) {
  const std::string folder = testing::TempDir() + "tables";
  std::filesystem::create_directories(folder);
  engine::Files::SetAssetFolder(folder);
  const std::pair<const char*, const char*> slips[] = {
      {"{\n  \"prizes\": [{\"coins\": 2,5}]\n}", "assets/t.json:2:26 is no JSON object"},
      {"[]", "assets/t.json is no JSON object"},
      {R"({"prizes": [{"coins": "2,5"}]})", R"(coins: must be a whole number, not "2,5")"},
      {R"({"prizes": [{"coins": 1}, {"coin": 1}]})", "assets/t.json: prizes[1].coin is an unknown field"},
      {R"({"byName": {"big": {"coins": 1, "bal": "Sunny"}}})", "byName.big.bal is an unknown field"},
      {R"({"first": {"ball": "Sunny"}})", "first.ball is an unknown field"},
      {R"({"prizes": [{"coins": 1, "ball": "Sunny"}], "byName": {"big": {}}, "first": null, "days": [1], "other": 1})",
       ""},
  };
  for (const auto& [text, message] : slips) {
    engine::Files::Write(folder + "/t.json", text);
    const base::LogCapture log;
    ReadTable<Prizes>("t.json");
    EXPECT_TRUE(*message ? log.Has(message) : log.text.empty()) << text << "\n" << log.text;
  }
  engine::Files::SetAssetFolder("assets");
}

}  // namespace
}  // namespace game
