#include <gtest/gtest.h>

#include <cstdlib>
#include <map>

#include "engine/platform/Device.h"

using namespace engine;

TEST(DeviceTest, KnownLanguageIsEmptyWithoutASystemLanguage) {
  unsetenv("LANGUAGE");
  for (const auto& [set, known] : std::map<std::string, std::string>{
           {"de_AT.UTF-8", "de_AT"}, {"pt", "pt"}, {"C.UTF-8", ""}, {"C", ""}, {"POSIX", ""}, {"", ""}}) {
    setenv("LANG", set.c_str(), 1);
    EXPECT_EQ(Device::KnownLanguage(), known) << set;
  }
}
