/*
 * Builds the profile popup and the button that shows the player's portrait. Build stacks a head,
 * the statistics and the account rows in one list, and fills the fields of the popup's view and of
 * the account section as it goes. At layout, HoldsList measures that list and resizes the panel
 * around it. The popup and the button share the code that makes the portrait.
 */
#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "engine/ui/Stack.h"
#include "engine/ui/TextField.h"
#include "game/accounts/profilescreen/PlayerPortrait.h"
#include "game/accounts/profilescreen/PlayerProfileAccountSection.h"
#include "game/accounts/profilescreen/PlayerProfileButton.h"
#include "game/accounts/profilescreen/PlayerProfilePopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupFrameFit.h"
#include "game/parts/popups/PopupTransition.h"
#include "scenes/PopupTemplates.h"
#include "scenes/accounts/AccountTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"

namespace scenes {
using namespace game;

namespace {
// The rows leave 54 free on each side of the panel. The value top both places the list and counts
// in the panel's height, so the two stay in step when it changes.
constexpr float panelWidth = 920, rowWidth = 812, top = 104, bottom = 66;

// ---- the face ----

void FillDisc(Brush& brush, Vec2 size, Color above, Color below) {
  // The rounding is half the width, so the result is a circle only when the size is square.
  brush.Box({}, size, {.top = above, .bottom = below, .rounding = size.x / 2});
}

Rect& AddPortrait(Rect& parent, const std::string& name, const Layout& layout) {
  Rect& area = parent.AddPanel(name, layout);
  // All parts are derived from the layout's width, so the layout needs a fixed, square size and
  // not one that stretches with its parent. At 252 the ring is 229.3 and the face 201.6, which
  // leaves 11.3 of white edge and 13.9 of frame on each side.
  const float width = layout.size.x, ring = width * 0.91f, face = width * 0.8f;
  area.AddChild<Drawing>("Edge", Layout::Fill()).SetPainter([](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({0, -8}, size, size.x / 2, 12, kit::Ink.WithAlpha(0.3f));
    FillDisc(brush, size, Color::White, Color::White);
  });
  PlayerPortrait& portrait = area.Object().Add<PlayerPortrait>();
  portrait.placeholder = "avatars/fox";
  portrait.frame = area.AddChild<Picture>("Frame", Layout::Center({ring, ring}));
  portrait.frame->SetRounding(ring / 2);
  portrait.frame->SetMoulded(true);
  // Lies between the frame and the picture, so that it shows through where a picture is
  // transparent.
  area.AddChild<Drawing>("Ground", Layout::Center({face, face})).SetPainter([](Brush& brush, Vec2 size) {
    FillDisc(brush, size, kit::FaceTop, kit::FaceBottom);
  });
  portrait.picture = area.AddChild<Picture>("Face", Layout::Center({face, face}));
  portrait.picture->SetRounding(face / 2);
  return area;
}

// ---- face and name ----

void AddFace(PlayerProfilePopupView& view, Rect& head) {
  Rect& face = AddPortrait(head, "Portrait", Layout::At({0, 0.5f}, {252, 252}, {0, 0}));
  // Leaves 76 free at the left and 88 at the bottom for the round buttons, which hang over the
  // edge. The trash button reaches 88 - 14 = 74 inward and the plus button 88 - 6 = 82 upward, so
  // neither overlaps this one.
  view.pictureButton = face.AddChild<Button>("Picture", Layout::TopRight({176, 164}, {0, 0}));
  Button& choose =
      kit::AddRoundButton(face, "Choose picture", Layout::At({1, 0}, {88, 88}, {-6, -6}), Hue::Lagoon, "glyphs/plus");
  // Passes its click on to the picture button, so that a listener on that one button hears both.
  choose.Clicked.Add(&choose, [button = view.pictureButton] { button->Clicked.Raise(); });
  view.removePictureButton =
      kit::AddRoundButton(face, "Remove picture", Layout::At({0, 1}, {88, 88}, {-14, -14}), Hue::Coral, "glyphs/trash");
}

void AddName(PlayerProfilePopupView& view, Rect& head) {
  Rect& row = kit::AddRow(head, "Name row", Layout::TopRight({520, 118}, {0, 4}));
  // The anchors span the row: the field starts at 36 and is 520 - 168 = 352 wide. It ends at 388,
  // before the edit button, which starts at 520 - 16 - 88 = 416.
  view.nameField = row.AddChild<TextField>("Name", {{0, 0}, {1, 1}, {0, 0.5f}, {36, 0}, {-168, -20}});
  TextStyle letters = kit::Left(kit::Plain(58));
  // Lets a long name shrink from 58 down to 20 to fit the field.
  letters.smallestSize = 20;
  view.nameField->SetStyle(letters, kit::Ink);
  view.nameField->SetHint(Say("PROFILE_NAME"));
  view.nameEditButton = kit::AddRoundButton(row, "Edit name", Layout::At({1, 0.5f}, {88, 88}, {16, 0}), Hue::Milk,
                                            "glyphs/pencil-simple");
}

void AddLeague(PlayerProfilePopupView& view, Rect& head) {
  Rect& row = head.AddPanel("League", Layout::At({1, 0}, {520, 110}, {0, 4}));
  view.league.icon = kit::AddPicture(row, "Medal", Layout::At({0, 0.5f}, {116, 116}, {0, 0}), "");
  view.league.valueLabel = kit::AddText(row, "Value", {{0, 0}, {1, 1}, {0, 0.5f}, {130, 0}, {-130, 0}},
                                        kit::Left(kit::Plain(48)), "", kit::Soft);
}

// ---- progress ----

PlayerProfileStatView AddStat(Rect& stats, const char* name, Vec2 corner, const char* sprite) {
  // The name serves as the object's name and as the key of the caption. Two tiles of 394 leave 24
  // between them in the width of 812, and two of 146 leave 24 in the height of 316.
  Rect& row = kit::AddRow(stats, name, Layout::At(corner, {394, 146}, {}));
  Picture& picture = kit::AddPicture(row, "Picture", Layout::At({0, 0.5f}, {108, 108}, {16, 0}), sprite);
  const auto beside = [](float height, float y) {
    // The text starts at 136, past the picture, which ends at 16 + 108 = 124, and is 394 - 168 =
    // 226 wide.
    return Layout{{0, 0.5f}, {1, 0.5f}, {0, 0.5f}, {136, y}, {-168, height}};
  };
  TextStyle caption = kit::Left(kit::Note(30));
  caption.wraps = false;
  Label& label = kit::AddText(row, "Name", beside(40, 34), caption, Say(name), kit::Soft);
  const TextStyle number = kit::Grouped(kit::Left(kit::Plain(58)));
  return {picture, label, kit::AddText(row, "Value", beside(64, -20), number, "", kit::Ink)};
}

void AddStats(PlayerProfilePopupView& view, Rect& stats) {
  view.highestScore = AddStat(stats, "PROFILE_HIGHEST_SCORE", {0, 1}, "icons/crown!");
  view.totalScore = AddStat(stats, "PROFILE_TOTAL_SCORE", {1, 1}, "icons/star!");
  view.firstTryWins = AddStat(stats, "PROFILE_FIRST_TRY_WINS", {0, 0}, "icons/bullseye!");
  view.skinsUnlocked = AddStat(stats, "PROFILE_SKINS", {1, 0}, "icons/artist-palette!");
}

// ---- account ----

void AddMark(Rect& row, const Layout& layout) {
  Picture& mark = kit::AddPicture(row, "Saved", layout, "glyphs/cloud-check");
  mark.SetTint(Hue::Leaf.lip);
}

Rect& AddInvitation(Rect& list) {
  Rect& row = kit::AddRow(list, "Save progress", Layout::Center({rowWidth, 132}), Hue::Leaf);
  AddMark(row, Layout::At({0, 0.5f}, {92, 92}, {40, 0}));
  const auto beside = [](float height, float y) {
    return Layout{{0, 0.5f}, {1, 0.5f}, {0, 0.5f}, {160, y}, {-190, height}};
  };
  kit::AddText(row, "Title", beside(60, 24), kit::Left(kit::Plain(48)), Say("SAVE_PROGRESS"), Hue::Leaf.outline);
  kit::AddText(row, "Text", beside(44, -30), kit::Left(kit::Note(34)), Say("PLAY_ANYWHERE"), Hue::Leaf.lip);
  return row;
}

void AddStatus(PlayerProfileAccountSection& account, Rect& list) {
  Rect& row = list.AddPanel("Status", Layout::Center({rowWidth, 92}));
  // The green layer covers the plain ground, and the text comes after both. Switching off
  // savedMark therefore uncovers the plain row with its text, while statusRow switches the whole.
  kit::AddRow(row, "Ground", Layout::Fill());
  Rect& saved = kit::AddRow(row, "Saved", Layout::Fill(), Hue::Leaf);
  AddMark(saved, Layout::At({0, 0.5f}, {64, 64}, {28, 0}));
  account.statusRow = row.Object();
  account.savedMark = saved.Object();
  account.status =
      kit::AddText(row, "Text", {{0, 0}, {1, 1}, {0.5f, 0.5f}, {0, 0}, {-204, -12}}, kit::Note(34), "", kit::Soft);
}

void AddAccount(Rect& list) {
  // The section sits on the list's own object. The order of the calls below is the order of the
  // rows in the stack.
  PlayerProfileAccountSection& account = list.Object().Add<PlayerProfileAccountSection>();
  account.header = AddInvitation(list).Object();
  AddStatus(account, list);
  const auto add = [&](const char* name, const Hue& hue, const char* text, const char* sprite) -> Button& {
    return kit::AddButton(list, name, Layout::Center({rowWidth, 112}), hue, Say(text), sprite);
  };
  account.googleButton = add("Google", Hue::Milk, "ACCOUNT_SIGN_IN_GOOGLE", "glyphs/google-logo");
  // AddButton returns just the button, so the label that it made is looked up below it.
  account.googleLabel = account.googleButton->FindBelow<Label>();
  account.appleButton = add("Apple", Hue::Milk, "ACCOUNT_SIGN_IN_APPLE", "glyphs/apple");
  account.appleLabel = account.appleButton->FindBelow<Label>();
  account.deleteButton = add("Delete account", Hue::Milk, "ACCOUNT_DELETE", "glyphs/trash");
  account.deleteButton->FindBelow<Label>()->SetColor(Hue::Coral.lip);
  // Needs the picture that the sprite argument gave the button.
  account.deleteButton->FindBelow<Picture>()->SetColor(Hue::Coral.lip);
  account.userIdRow = list.AddChild<Button>("User id", Layout::Center({rowWidth, 44}));
  account.userIdLabel = kit::AddText(account.userIdRow->Area(), "Id", Layout::Fill(), kit::Note(), "ID ", kit::Muted);
}

// Fits the height of the panel to its visible content, and the panel to the screen.
class HoldsList : public Element {
 public:
  // All three have to be set before the first layout, because Arranges uses them straight away;
  // Build does so right after adding the component.
  Ref<Rect> panel;
  Ref<Stack> list;
  Ref<PopupFrameFit> fit;

 private:
  void Arranges(Vec2) override {
    constexpr float outside = 160;  // ribbon and shadow, and the same at the other end
    // A list 1000 long gives a panel of 1000 + 104 + 66 = 1170 and a design height of 1170 + 160 =
    // 1330.
    const float height = list->Length() + top + bottom;
    panel->SetSize({panelWidth, height});
    fit->designSize = {1080, height + outside};
  }
};

void Build(GameObject& object) {
  Rect& screen = object.Add<Group>().Area();
  PlayerProfilePopupView& view = object.Add<PlayerProfilePopupView>();
  // A child of the screen and not of the content, so that fitting the content to the screen leaves
  // it alone.
  view.backgroundButton = screen.AddChild<Button>("Background", Layout::Fill(-600));
  Rect& content = screen.AddPanel("Content", Layout::Center({1080, 1500}));
  // The height of 900 is a start value, which HoldsList replaces at layout.
  Rect& panel = kit::AddPanel(content, "Panel", Layout::Center({panelWidth, 900}), Say("PROFILE"));
  // Hangs from the panel's top edge, 104 down, and is shorter than the panel by the same amount.
  Stack& list = panel.AddChild<Stack>("List", {{0, 0}, {1, 1}, {0.5f, 1}, {0, -top}, {0, -top}});
  list.gap = 36;
  HoldsList& height = object.Add<HoldsList>();
  height.panel = panel;
  height.list = list;
  height.fit = object.Add<PopupFrameFit>();
  height.fit->content = content;
  Rect& head = list.Area().AddPanel("Head", Layout::Center({rowWidth, 252}));
  view.head = head.Object().Add<Group>();
  AddFace(view, head);
  AddName(view, head);
  AddLeague(view, head);
  AddStats(view, list.Area().AddPanel("Stats", Layout::Center({rowWidth, 316})));
  AddAccount(list.Area());
  view.closeButton = kit::AddCloseButton(panel);
  object.Add<PopupTransition>().target = panel.Place();
}
}  // namespace

void AddProfilePopup(Templates& templates) { templates.Add(GamePopupRequests::PlayerProfile, Build); }

void AddProfileButton(Rect& screen, const Layout& layout) {
  Group& place = screen.AddChild<Group>("You", layout);
  PlayerProfileButton& opens = place.Object().Add<PlayerProfileButton>();
  opens.button = place.Area().AddChild<Button>("Profile", Layout::Fill());
  // Takes only the size, since the group already has the place. The layout that the caller gives
  // must therefore have a real width and height.
  AddPortrait(opens.button->Area(), "Portrait", Layout::Center(layout.size));
}

}  // namespace scenes
