#include <gtest/gtest.h>

#include "base/Text.h"
#include "engine/render/Skins.h"

TEST(Skins, AListWithTooManyIncompleteSkinsStillGivesDrawableSkins) {
  std::string list;
  for (int id = 0; id <= engine::Skin::most; ++id) list += base::Format("{}{{\"id\": {}}}", id ? "," : "", id);
  const std::vector<engine::Skin> skins = engine::Skin::Read("{\"skins\": [" + list + "]}");
  ASSERT_EQ(skins.size(), engine::Skin::most);
  EXPECT_EQ(skins.back().pose.size(), 3);
  EXPECT_FALSE(skins.back().splat.empty());
}
