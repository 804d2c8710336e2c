/*
 * Follows one player card through a search, in which it shows random names and its animator is
 * disabled. The search is ended in several ways, and each must enable the animator again. The
 * steps build on each other, as the same card is used throughout.
 */
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "spare/parts/PlayerCard.h"
#include "tests/game/common/helpers/KitTest.h"

namespace game {
namespace {

TEST_F(KitTest, ACardShowsRandomPlayersUntilOneIsFound) {
  GameObject& object = AddObject("Card");
  PlayerCard& card = object.Add<PlayerCard>();
  card.username = object.AddChild("Name").Add<Label>();
  card.picture = object.AddChild("Picture").Add<Picture>();
  card.score = object.AddChild("Score").Add<Label>();
  std::set<std::string> names;
  card.SetSearching(true);
  for (int i = 0; i < 10; ++i) {
    // Repeating the call during a search must not hold up the change of names.
    card.SetSearching(true);
    Run(0.21);
    names.insert(card.GetName());
  }
  // Names are random and may repeat, so 10 samples need not give 10 names.
  EXPECT_GT(names.size(), 5u);
  card.SetSearching(false);
  const std::string found = card.GetName();
  Run(1);
  EXPECT_EQ(card.GetName(), found);
  card.SetScore(2'500'000);
  EXPECT_EQ(card.score->Text(), "2.5M");

  PlayerCard& dead = AddObject("Dead").Add<PlayerCard>();
  dead.picture = dead.Object().Add<Picture>();
  dead.picture->SetColor(Color::Black);
  card.SetUser(dead);
  EXPECT_EQ(card.GetName(), found) << "the other card has no name, so the name must stay";
  EXPECT_EQ(card.picture->Color(), Color::White)
      << "only the picture must be taken from the other card, not its colour";
  // Neither picture has a sprite yet, so there is no skin to report.
  EXPECT_EQ(card.GetSkin(), "");
  dead.picture->SetSprite("icons/coin");  // set by the scene
  card.SetUser(dead);
  EXPECT_EQ(card.GetSkin(), "icons/coin");

  card.anim = object.Add<Animator>();
  card.SetSearching(true);
  EXPECT_FALSE(card.anim->IsEnabled());
  object.SetActive(false);  // the list is closed during the search
  // The animator must be enabled at once, since an inactive object gets no more updates.
  card.SetSearching(false);
  EXPECT_TRUE(card.anim->IsEnabled());

  object.SetActive(true);
  card.SetSearching(true);
  card.SetSearching(false);
  object.SetActive(false);  // closed before the last player was shown for the full time
  EXPECT_TRUE(card.anim->IsEnabled());

  card.username->SetText("");
  card.SetSearching(true);  // while its list is filled, before it opens
  object.SetActive(true);
  // No time has passed since the activation, so the card must show a name immediately and not
  // after the first interval.
  EXPECT_NE(card.GetName(), "");
  EXPECT_FALSE(card.anim->IsEnabled());

  card.SetEnabled(false);  // its object stays visible
  card.username->SetText("");
  // The search goes on although the component is disabled, so the emptied name must be filled
  // again.
  Run(0.25);
  EXPECT_NE(card.GetName(), "");
  // Taken before the card is destroyed, because its fields must not be read afterwards. The search
  // is still running at this point.
  const Ref<Animator> bouncing = card.anim;
  card.Destroy();
  EXPECT_TRUE(bouncing->IsEnabled());
}

}  // namespace
}  // namespace game
