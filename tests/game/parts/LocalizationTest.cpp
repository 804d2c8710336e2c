#include <gtest/gtest.h>

#include "base/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/Files.h"
#include "game/parts/texts/AbbrevationUtility.h"
#include "game/parts/texts/LocalizationManager.h"

namespace game {
namespace {

TEST(Localization, UsesTheLanguageOfTheDevice) {
  engine::Device::Pretend("fr_FR", true);
  EXPECT_EQ(LocalizationManager::GetString("LEVEL", "7"), "NIVEAU 7");
  EXPECT_EQ(LocalizationManager::GetString("NO_THANKS"), "NON MERCI");
  for (const char* other : {"sv", "rue_UA"}) {  // Rusyn is not Russian
    engine::Device::Pretend(other, true);
    EXPECT_EQ(LocalizationManager::GetString("NO_THANKS"), "NO, THANKS") << other;
  }
  const base::LogCapture log;
  EXPECT_EQ(LocalizationManager::GetString("NOTHING"), "String not found!");
  EXPECT_TRUE(log.Has("NOTHING"));
}

TEST(Localization, ReportsALineWithoutTheRequestedLanguage) {
  const std::string table = "ONE,one,eins\nTWO,\"two, three\"\nFOUR,four,vier\n";
  const base::LogCapture log;
  EXPECT_EQ(LocalizationManager::Read(table, 0).at("TWO"), "two, three");
  EXPECT_EQ(LocalizationManager::Read(table, 1).size(), 1u);
  EXPECT_EQ(LocalizationManager::Read("ONE,\"say \"\"hi\"\", you\"", 0).at("ONE"), "say \"hi\", you");
  EXPECT_EQ(LocalizationManager::Read("ONE,24\" wide,24\" breit", 1).at("ONE"), "24\" breit");
  EXPECT_TRUE(log.Has("TWO"));
}

TEST(Localization, AMissingTextFileIsLoggedAndTheGameContinues) {
  const base::LogCapture log;
  engine::Files::SetAssetFolder("missing");
  engine::Device::Pretend("pt", true);
  EXPECT_EQ(LocalizationManager::GetString("NO_THANKS"), "String not found!");
  engine::Files::SetAssetFolder("assets");
  EXPECT_TRUE(log.Has("Localization.csv"));
  engine::Device::Pretend("en", true);
  EXPECT_EQ(LocalizationManager::GetString("NO_THANKS"), "NO, THANKS");
}

TEST(Localization, FormatsNumbersForThePlayersRegion) {
  const std::pair<const char*, const char*> cases[] = {
      {"en", "12.1k"},    {"ko", "12.1k"},    {"de_AT", "12,1k"}, {"de_CH", "12.1k"},  {"es_ES", "12,1k"},
      {"es_MX", "12.1k"}, {"tr", "12,1k"},    {"pl_PL", "12,1k"}, {"fil_PH", "12.1k"}, {"af_ZA", "12,1k"},
      {"ar_DZ", "12,1k"}, {"ar_EG", "12.1k"}, {"en_DE", "12,1k"}, {"en_GB", "12.1k"}};
  for (const auto& [language, text] : cases) {
    engine::Device::Pretend(language, true);
    EXPECT_EQ(AbbrevationUtility::AbbreviateNumber(12099, true, 4), text) << language;
  }
  EXPECT_EQ(AbbrevationUtility::AbbreviateNumber(0.125, true, 4), "0.125") << "a short number must not be abbreviated";
}

TEST(Localization, ConvertsTextToCapitals) {
  EXPECT_EQ(LocalizationManager::Capitals("Anéis: 3, à casser, Ö ß, cœur, разбей клён"),
            "ANÉIS: 3, À CASSER, Ö SS, CŒUR, РАЗБЕЙ КЛЁН");
  EXPECT_EQ(LocalizationManager::Capitals("<color=#ff>a</color> <3"), "<color=#ff>A</color> <3");
}

// Fails if a line of the table is missing in any language.
TEST(Localization, EveryTextExistsInEveryLanguage) {
  const base::LogCapture log;
  const std::string table = engine::Files::ReadAsset("texts/Localization.csv");
  const int languages = static_cast<int>(LocalizationManager::Languages(table).size());
  EXPECT_GE(languages, 9);
  for (int language = 0; language < languages; ++language) {
    for (const auto& [key, text] : LocalizationManager::Read(table, language)) EXPECT_NE(text, "") << key;
  }
  EXPECT_EQ(log.text, "");
}

}  // namespace
}  // namespace game
