/*
 * Builds the row of tabs for both the new and the old navigation bar. AddTabs makes each tab with
 * its button component first, then its look, its press area, and its badges or lock, and last
 * enters it in TabRow. The width of a tab is the shared state: TabRow and TabLook both turn it
 * into a focus from 0 to 1, and derive places, sizes and the rise of the icon from it.
 */
#include <algorithm>
#include <numbers>
#include <vector>

#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "game/home/leagues/LeagueNavbarNotif.h"
#include "game/home/sagamap/SagaMapButton.h"
#include "game/home/sagamap/SagaMapShopButton.h"
#include "game/home/tabs/NavBarLegacyGenericButton.h"
#include "game/island/LockObject.h"
#include "game/parts/widgets/ButtonTween.h"
#include "game/run/missions/MissionNavBarButton.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/navbarandclouds/NavBarTemplates.h"
#include "scenes/world/WorldTemplates.h"

namespace scenes {
using namespace game;

namespace {

struct Tab {
  NavBarButtonType type;
  const char* text;
  const char* picture;
  bool hasScreen;  // tabs without a screen are not shown
};

// From left to right. When a new screen is ready, set its `hasScreen`; badges and locks are in AddExtras below.
constexpr Tab tabs[] = {
    {NavBarButtonType::Skins, "SKINS", "icons/artist-palette!", true},
    {NavBarButtonType::Challenges, "MISSIONS", "icons/bullseye!", true},
    {NavBarButtonType::Map, "MAP", "icons/desert-island!", true},
    {NavBarButtonType::League, "LEAGUE", "icons/trophy!", true},
    {NavBarButtonType::World, "WORLD", "icons/globe-showing-americas!", false},
    {NavBarButtonType::Tower, "BASE", "icons/castle!", true},
};

constexpr float tipWidth = 320;

// The focus of a tab, from 0 to 1, by its width: the button widens while it gets the focus.
constexpr float usualWidth = 170, focusWidth = 190;
// A width of 180 gives 0.5. Widths outside 170 to 190 are clamped, so an overshooting animation
// can't push the focus past its ends.
float FocusAt(float width) { return std::clamp((width - usualWidth) / (focusWidth - usualWidth), 0.0f, 1.0f); }

// ---- a row of tabs; the one with the focus is wider ----

class TabRow : public Element {
 public:
  struct Entry {
    // The tip is null for a tab without a lock; the other three must be set, as Arranges uses them
    // unchecked.
    Ref<Rect> tab, text, press, tip;
  };
  std::vector<Entry> entries;
  float widestText = 166;

 private:
  // These are shares of the row, not the width of the tab itself, which stays near 170 to 190 and
  // only tells the focus.
  static constexpr float focused = 216, widest = 270;

  static float FocusOf(const Entry& entry) { return FocusAt(entry.tab->GetLayout().size.x); }

  // Gives each active tab a share of the row and centres the whole. In a row of 1000 with five
  // tabs the others get (1000 - 216) / 4 = 196, and 4 * 196 + 216 fills the row. With three tabs
  // 392 is cut to 270, so the row is 756 wide and starts at -378.
  void Arranges(Vec2 size) override {
    there_.clear();
    for (const Entry& entry : entries) {
      if (entry.tab->Object().IsActive()) there_.push_back(&entry);
    }
    if (there_.empty()) return;
    // With a single tab there are no others, and the 1 avoids a division by zero.
    const auto others = static_cast<float>(std::max<std::size_t>(there_.size() - 1, 1));
    const float least = std::min((size.x - focused) / others, widest);
    float width = 0;
    // The sum is taken from the present focus of each tab, so the row stays centred even while the
    // focus passes from one tab to another.
    for (const Entry* entry : there_) width += std::lerp(least, focused, FocusOf(*entry));
    float left = -width / 2;
    for (const Entry* entry : there_) {
      const float share = std::lerp(least, focused, FocusOf(*entry)), x = left + share / 2;
      // Only x is set here; the tab keeps its own y.
      entry->tab->SetPosition({x, entry->tab->Position().y});
      // The press area takes the full share and height, so neighbouring tabs leave no dead gap
      // between them.
      entry->press->SetSize({share, size.y});
      entry->text->SetSize({std::min(share - 4, widestText), entry->text->GetLayout().size.y});
      // Keeps the tip 20 inside the row. In a row of 1000 the room is 500 - 160 - 20 = 320, so the
      // tip of a tab at 402 is shifted by -82. The result is relative to the tab, hence the
      // subtraction of x. With a tip the row must be at least 360 wide, or the bounds of the clamp
      // would cross.
      const float room = (size.x - (entry->tip ? tipWidth : 0)) / 2 - 20;
      if (entry->tip) entry->tip->SetPosition({std::clamp(x, -room, room) - x, 0});
      left += share;
    }
  }

  // The pointers lead into `entries` and are collected anew in each call, so don't use them after
  // `entries` has grown.
  std::vector<const Entry*> there_;  // a member to avoid allocations in each frame
};

// ---- badges and locks ----

Ref<GameObject> AddBadge(Rect& icon, const char* name, Vec2 place = {46, 42}) {
  Label& sign = kit::AddBadge(icon, name, Layout::Center({46, 46}, place));
  sign.SetText("!");
  // The kit returns the label, but its parent is the badge, so that one is hidden and returned;
  // hiding the label alone would leave the ground visible.
  GameObject& badge = sign.Place().Parent()->Object();
  badge.SetActive(false);
  return badge;
}

Ref<GameObject> AddPictureBadge(Rect& icon, const char* name, Vec2 place, const char* picture) {
  GameObject& badge = kit::AddPicture(icon, name, Layout::Center({60, 60}, place), picture).Object();
  badge.SetActive(false);
  return badge;
}

// Lock must be LockObject or derive from it, because the press is connected to LockObject::OnLock.
// The tip is anchored to the top of the tab by its own lower edge, 35 above it.
template <class Lock>
void AddLock(Rect& tab, Rect& icon, Button& press) {
  Lock& lock = tab.Object().Add<Lock>();
  lock.lockObject = kit::AddPicture(icon, "Lock", Layout::Center({62, 62}, {42, -16}), "icons/locked!").Object();
  constexpr Vec2 top{0.5f, 1};
  Group& tip = tab.AddChild<Group>("Tip", {top, top, {0.5f, 0}, {0, 35}, {tipWidth, 96}});
  lock.lockToolTip = tip;
  lock.lockToolTipText = kit::AddTip(tip.Area(), "Bubble", Layout::Fill(), "");
  press.Clicked.Add(&lock, &LockObject::OnLock);
}

// Needs the NavBarLegacyGenericButton on the tab already, since it is dereferenced at once.
void AddExtras(Rect& tab, Rect& icon, Button& press, NavBarButtonType type, NavBarCanvasSwitcher::Bar& bar) {
  NavBarLegacyGenericButton& button = *tab.Get<NavBarLegacyGenericButton>();
  // Returns before ButtonPressed is connected, so here a press goes to the lock. The World tab
  // below does the same.
  if (type == NavBarButtonType::Tower) return AddLock<LockObject>(tab, icon, press);
  if (type == NavBarButtonType::World) {
    tab.Object().Add<SagaMapButton>();
    return AddLock<LockObjectWM>(tab, icon, press);
  }
  press.Clicked.Add(&button, &NavBarLegacyGenericButton::ButtonPressed);
  if (type == NavBarButtonType::Map) {
    tab.Object().Add<SagaMapButton>().staysOnMap = true;  // keeps its highlight
    bar.RaceOver = AddPictureBadge(icon, "Race over", {-60, 36}, "icons/chequered-flag!");
    bar.rvIcon = AddPictureBadge(icon, "Video", {60, 36}, "icons/clapper-board!");
  } else if (type == NavBarButtonType::Skins) {
    SagaMapShopButton& shop = tab.Object().Add<SagaMapShopButton>();
    shop.newSkinNotification = AddBadge(icon, "New skin");
    shop.clearsWhenSeen = true;
  } else if (type == NavBarButtonType::Challenges) {
    bar.challengeButtonTransform = tab.Place();
    bar.newChallengeAvailableObject = AddBadge(icon, "New mission");
  } else if (type == NavBarButtonType::League) {
    const Ref<GameObject> badge = AddBadge(icon, "Leagues");
    // AddBadge hides its badge, but this one carries its own LeagueNavbarNotif and is switched on
    // again.
    badge->SetActive(true);
    LeagueNavbarNotif& news = badge->Add<LeagueNavbarNotif>();
    news.leagueButton = press;
    news.comesBack = false;
  }
}

// ---- the new bar: the tab with the focus rises, and its icon grows ----

class TabLook : public Element {
 public:
  Ref<Rect> raised, icon;
  Ref<Transform> picture;

 private:
  // At focus 0 the raised panel sits 240 lower, more than its height of 234, and the icon is at
  // 19. At 1 the panel is at 0 and the icon at 61. The hop is zero at both ends and 12 halfway,
  // where the icon is at 19 + 21 + 12 = 52.
  void Arranges(Vec2 size) override {
    const float up = FocusAt(size.x);
    const float hop = 12 * std::sin(up * std::numbers::pi_v<float>);
    raised->SetPosition({0, (up - 1) * 240});
    icon->SetPosition({0, 19 + 42 * up + hop});
    // The icon is laid out at 136 and shrunk to 96 without the focus, so it reaches its full size
    // without being enlarged.
    picture->SetScale(std::lerp(96 / 136.0f, 1.0f, up));
  }
};

void PaintRaised(Brush& brush, Vec2 size) {
  Moulded(brush).Shadow({0, -10}, size, 60, 16, kit::Ink.WithAlpha(0.3f));
  const Hue& hue = Hue::Grape;
  brush.Box({}, size, {.top = hue.top, .bottom = hue.bottom, .rounding = 60, .edge = 8, .light = 0.4f});
}

Rect& AddLook(Rect& tab, const Tab& what) {
  const std::string text = Say(what.text);
  TextStyle flat = kit::Note(29), outlined = kit::Title(40);
  flat.wraps = false;
  outlined.outline = 5;
  outlined.drop = 0;
  // The width of 166 equals the first value of TabRow::widestText; change both together.
  Label& below = kit::AddText(tab, "Text", Layout::Center({166, 40}, {0, -51}), flat, text, Color::Hex("7468A6"));
  Rect& raised = tab.AddPanel("Raised", Layout::Center({216, 234}));
  // Reaches from 139 down to -395, while the panel ends at -117. The lower rounded corners thus
  // stay far below the visible part.
  raised.AddChild<Drawing>("Ground", Layout::Center({216, 534}, {0, -128})).SetPainter(PaintRaised);
  Label& inFocus = kit::AddText(raised, "Text", Layout::Center({196, 56}, {0, -41}), outlined, text);
  Rect& icon = tab.AddPanel("Icon", Layout::Center({136, 136}));
  TabLook& look = tab.Object().Add<TabLook>();
  // AddTabs must have added the button component before this call.
  tab.Get<NavBarLegacyGenericButton>()->buttonSelectedMarker = raised.Object();
  look.raised = raised;
  look.icon = icon;
  Picture& picture = kit::AddPicture(icon, "Picture", Layout::Fill(), what.picture);
  look.picture = picture.Place();
  if (what.type == NavBarButtonType::Map) AddHomeSign(picture, {below, inFocus});
  return icon;
}

// ---- the old bar: a dark field for each tab, which turns blue and shorter with the focus ----

constexpr float widestOldText = 138;
Rect& AddOldLook(Rect& tab, const Tab& what) {
  // The pivot is on the upper edge too, so a change of height moves only the lower edge.
  tab.SetLayout({{0.5f, 1}, {0.5f, 1}, {0.5f, 1}, {0, -16}, {usualWidth, 170}});  // attached to its upper edge
  Picture& field = tab.Object().Add<Picture>();
  field.SetColor({0, 0, 0, 0.33f});
  field.SetRounding(32);
  Label& text = kit::AddText(tab, "Text", Layout::Top({widestOldText, 36}, 106), kit::Title(28), Say(what.text));
  Picture& picture = kit::AddPicture(tab, "Icon", Layout::Top({96, 96}, 10), what.picture);
  if (what.type == NavBarButtonType::Map) AddHomeSign(picture, {text});
  return picture.Area();
}

}  // namespace

void AddTabs(Rect& area, NavBarCanvasSwitcher::Bar& bar, bool isNewBar, bool everyTab) {
  // In a level no visible tab has the focus. This invisible one takes it.
  area.AddPanel("Level", {}).Object().Add<NavBarLegacyGenericButton>().buttonType = NavBarButtonType::Play;
  Rect& row = area.AddPanel("Tabs", Layout::Fill());
  TabRow& tabRow = row.Object().Add<TabRow>();
  // The label of the old look is narrower, so the row must not stretch it to the width meant for
  // the new one.
  if (!isNewBar) tabRow.widestText = widestOldText;
  for (const Tab& what : tabs) {
    if (!what.hasScreen && !everyTab) continue;
    Rect& tab = row.AddPanel("Tab", Layout::Center({usualWidth, 170}));
    // Comes before the look and the extras, which both fetch this component from the tab.
    tab.Object().Add<NavBarLegacyGenericButton>().buttonType = what.type;
    Rect& icon = isNewBar ? AddLook(tab, what) : AddOldLook(tab, what);
    // Has no size yet, because TabRow sets it whenever it arranges the row.
    Button& press = tab.AddChild<Button>(what.text, isNewBar ? Layout::Center({}) : Layout::Top({}, 0));
    // The press area has no picture of its own, so the tween moves the icon instead.
    press.Object().Add<ButtonTween>().target = icon.Place();
    AddExtras(tab, icon, press, what.type, bar);
    const Ref<LockObject> lock = tab.Get<LockObject>();
    const Ref<Label> text = tab.Object().FindBelow<Label>();
    // A tab without a lock gives null, and TabRow then skips the tip. Otherwise the parent of the
    // tip's text is what the row shifts.
    const Ref<Transform> tip = lock ? lock->lockToolTipText->Place().Parent() : nullptr;
    tabRow.entries.push_back({tab, text->Area(), press.Area(), tip ? tip->Get<Rect>() : nullptr});
  }
}

}  // namespace scenes
