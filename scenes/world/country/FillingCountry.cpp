#include "scenes/world/country/FillingCountry.h"

#include <algorithm>

#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/parts/widgets/Confetti.h"
#include "game/world/country/CountryMilestonesPrizeBubbleView.h"
#include "game/world/country/PrizeReel.h"
#include "game/world/country/WorldV3CountryFillIndicatorView.h"
#include "game/world/country/WorldV3CountryFillView.h"
#include "scenes/kit/Kit.h"

namespace scenes {
using namespace game;

namespace {
constexpr float width = 144;  // width of a gift's bubble
constexpr float height = CountryMilestonesPrizeBubbleView::overCoast;

// A pointer to the coast, which also marks the remaining way.
Rect& AddPointer(Rect& bubble) {
  Drawing& pointer = bubble.AddChild<Drawing>("Pointer", Layout::Fill());
  pointer.SetPainter([](Brush& brush, Vec2 size) {
    const float coast = size.y / 2 - height;
    for (const float below : {14.0f, 44.0f, 74.0f}) {
      const Vec2 foot = {size.x / 2 - 4, coast - below - 17};
      brush.Box(foot, foot + Vec2{8, 17}, {.rounding = 4});
    }
  });
  return pointer.Area();
}

Ref<GameObject> AddGround(Rect& bubble, const char* name, Color top, Color bottom) {
  Drawing& ground = bubble.AddChild<Drawing>(name, Layout::Fill());
  ground.SetPainter([top, bottom](Brush& brush, Vec2 size) {
    Moulded(brush).Shadow({4, -8}, size, size.x / 2, 12, kit::Ink.WithAlpha(0.35f));
    constexpr Vec2 tip = {42, 42};
    const Vec2 foot = Vec2{size.x / 2, 7} - tip * 0.5f;
    brush.Box(foot, foot + tip, {.top = bottom, .bottom = bottom, .rounding = 6, .turn = 45});
    brush.Box({}, size, {.top = top, .bottom = bottom, .rounding = size.x / 2, .edge = 7});
  });
  return ground.Object();
}

CountryMilestonesPrizeBubbleView& AddGift(Rect& country) {
  const Vec2 foot = {0.5f, 0.5f - height / width};
  Rect& bubble = country.AddPanel("Gift", {{0, 0}, {0, 0}, foot, {}, {width, width}});
  CountryMilestonesPrizeBubbleView& view = bubble.Object().Add<CountryMilestonesPrizeBubbleView>();
  view.scrollDuration = 1.5f;
  view.amountBeforeEnd = view.prizeLeavesAfter = 0;
  view.checkmarkAfter = 0.75f;
  view.amountFormat = "+{0}";
  view.line = AddPointer(bubble);
  view.closed = AddGround(bubble, "Closed", Color::White, Color::Hex("F1ECFF"));
  kit::AddSpark(*view.closed->Get<Rect>(), {62, 66}, 44);
  kit::AddSpark(*view.closed->Get<Rect>(), {-76, 30}, 30);
  view.opened = AddGround(bubble, "Opened", Hue::Leaf.top, Hue::Leaf.bottom);
  view.reel = bubble.AddChild<PrizeReel>("Prize", Layout::Center({96, 96}, {0, 6}));
  view.amount = kit::AddText(bubble, "Amount", Layout::Center({140, 50}, {0, -40}), kit::Title(42, Hue::Leaf));
  Rect& tick = view.opened->Get<Rect>()->AddPanel("Checkmark", Layout::Center({56, 56}, {52, 52}));
  kit::AddTick(tick, Layout::Center({56, 56}));
  view.checkmark = tick.Object().Add<Group>();
  view.hitParticles = bubble.AddChild<Confetti>("Hit", Layout::Center({10, 10}));
  view.hitParticles->count = 24;
  return view;
}
}  // namespace

float RoomForCountry() { return std::clamp(Canvas::ScreenSize().y - leastHomeHeight, 0.0f, 300.0f); }

WorldV3CountryFillView& AddFillingCountry(Rect& parent, const Layout& layout, bool hasGifts) {
  WorldV3CountryFillView& view = parent.AddChild<WorldV3CountryFillView>("Country", layout);
  view.visualFillOffset = 0;
  if (hasGifts) view.milestoneLineContainer = view.Area().AddPanel("Gift lines", Layout::Fill());
  for (int i = 0; i < (hasGifts ? 2 : 0); ++i) view.prizeViews.push_back(AddGift(view.Area()));
  return view;
}

WorldV3CountryFillIndicatorView& AddFillIndicator(Rect& country) {
  constexpr Vec2 size = {226, 128};
  constexpr float tip = 30;  // points at the coast
  Rect& flag = country.AddPanel("Share", {{0, 0}, {0, 0}, {0.5f, 1}, {}, size});
  Rect& body = flag.AddPanel("Body", Layout::Fill());
  kit::AddGround(body, [](Brush& brush, Vec2 area) {
    const Vec2 top = {area.x, area.y - tip * 0.6f}, corner = Vec2{area.x / 2, top.y - 4} - Vec2{tip, tip} * 0.5f;
    Moulded(brush).Shadow({4, -8}, top, 40, 12, kit::Ink.WithAlpha(0.35f));
    brush.Box(corner, corner + Vec2{tip, tip}, {.rounding = 6, .turn = 45});
    brush.Box({}, top, {.bottom = Color::Hex("F1ECFF"), .rounding = 40, .edge = 5, .edgeColor = Color::White});
  });
  WorldV3CountryFillIndicatorView& view = country.Object().Add<WorldV3CountryFillIndicatorView>();
  view.target = flag;
  view.scaleParent = body.Place();
  const Layout inside = Layout::Center({size.x - 32, 110}, {0, -tip * 0.3f});
  view.text = kit::AddText(body, "Percent", inside, ShareStyle(86));
  flag.Object().SetActive(false);
  return view;
}

engine::TextStyle ShareStyle(float size) {
  TextStyle style = kit::Outlined(size, "9A4300", "6E3004");
  style.outline = size * 0.1f;
  style.bottomColor = Color::Hex("FFEFCB");
  style.bevel = size * 0.025f;
  return style;
}

}  // namespace scenes
