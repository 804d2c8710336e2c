/*
 * Builds the panels laid over the world map and joins them to the map controller through events.
 * The panels don't call one another: a button raises its panel's event, a handler here passes that
 * on to the map, and the map's own events open, close or refill the panels. AddWorldMapPanels
 * first makes the pieces and only then connects them, because the handlers keep references to them
 * and to the map. The shield views need no such handlers: one polls the golden shield on each
 * frame, the other subscribes to the rivals' simulation itself.
 */
#include <algorithm>
#include <utility>

#include "engine/audio/Sound.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "engine/ui/Picture.h"
#include "game/common/config/Config.h"
#include "game/common/config/WorldConfigs.h"
#include "game/parts/vibration/HapticController.h"
#include "game/world/ServiceLocator.h"
#include "game/world/map/WorldV3MapController.h"
#include "game/world/map/WorldV3MapView.h"
#include "game/world/quests/WorldV3QuestController.h"
#include "game/world/rivals/WorldV3GoldenShieldController.h"
#include "game/world/rivals/WorldV3SimulationController.h"
#include "game/world/state/WorldV3EconomyController.h"
#include "scenes/kit/Say.h"
#include "scenes/run/hud/Purse.h"
#include "scenes/world/WorldTemplates.h"
#include "scenes/world/panels/ActivityLog.h"
#include "scenes/world/panels/ClaimPanel.h"
#include "scenes/world/panels/PanelPieces.h"
#include "scenes/world/panels/QuestPanel.h"
#include "scenes/world/panels/UpgradePanel.h"

namespace scenes {
using namespace game;

namespace {
// Shown beside the map while the golden shield is active.
class WorldV3GoldenShieldSmallView : public Component {
 public:
  // A separate object from the one that holds this component, so hiding it doesn't switch off the
  // polling in OnFrame.
  Ref<GameObject> content;
  Ref<Label> timerText;

 private:
  void OnFrame() override {
    const auto shield = WorldV3GoldenShieldController::Instance();
    const bool isActive = shield && shield->IsGoldenShieldActive() && Config<GoldenShieldConfig>().IsEnabled;
    // Zero stands for a missing or disabled shield as well as for one whose time is up, so the
    // test of `left` below covers all these cases.
    const double left = isActive ? shield->MissingTime() : 0;
    // std::exchange stores the new state and returns the old one before the right side of && is
    // read. So the dissolve runs only in the frame in which the badge goes from shown to hidden,
    // e.g. when `left` falls from 0.01 to 0, and it is requested before the content is switched
    // off.
    if (std::exchange(isShown_, left > 0) && !isShown_) Graphics::Dissolve(0.2f);
    content->SetActive(isShown_);
    if (isShown_) timerText->SetText(ServiceLocator::TimeSpanToString(left));
  }
  bool isShown_ = false;
};

// Shown when the chosen country was protected by a rival's shield: explains why the country was not taken, and that the
// player can choose again.
class BrokenShieldView : public Component {
 public:
  Ref<Group> note;
  Ref<Label> text;

 private:
  void OnStart() override {
    if (const auto world = WorldV3SimulationController::Instance()) {
      world->ShieldsChange.Add(this, [this](const WorldV3CountryModel& country) {
        // The owner is looked up when the event comes, so the text fits the shields that are left
        // now. An owner without shields and a country without an owner get the same text.
        const auto* const owner = WorldV3SimulationController::Instance()->GetCountryOwner(country);
        text->SetText(Say(owner && owner->shields > 0 ? "SHIELD_TAP_AGAIN" : "SHIELD_GONE"));
        Show();
      });
    }
  }
  void Show() {
    // Another hit may come within the 1.7 seconds of a showing. Without this stop, the older
    // sequence would go on fading the note and switch it off in the middle of the new showing.
    showing_.Stop();
    HapticController::Play(HapticPreset::Medium);
    Get<Sound>()->PlayOnce("SHIELD_IMPACT");
    note->Object().SetActive(true);
    // The last showing ended with alpha 0 and full scale, so both are set back before the note
    // grows again.
    note->SetAlpha(1);
    note->Place().SetScale(0.6f);
    showing_ = Sequence()
                   .Then(note->Place().ScaleTo(1, 0.25f).Ease(Ease::OutBack))
                   .Pause(1.2f)
                   .Then(note->FadeTo(0, 0.25f))
                   .Call([this] { note->Object().SetActive(false); })
                   .Play(this);
  }
  Playback showing_;
};

void AddBrokenShieldNote(Rect& screen) {
  Rect& area = screen.AddPanel("Broken shield", Layout::Bottom({900, 250}, 36));  // below the offered countries
  Group& note = area.Object().Add<Group>();
  note.SetBlocksTouches(false);
  kit::AddPicture(area, "Shield", Layout::Top({150, 150}, 0), "icons/shield!");
  TextStyle style = kit::Title(54, Hue::Coral);
  style.smallestSize = 30;
  Label& text = kit::AddText(area, "Text", Layout::Bottom({880, 90}, 0), style, "");
  area.Object().SetActive(false);
  // Show gets this Sound from its own object. Both components sit on the screen and not on the
  // note, because the note is inactive between showings.
  screen.Object().Add<Sound>();
  BrokenShieldView& view = screen.Object().Add<BrokenShieldView>();
  view.note = note;
  view.text = text;
}

// Shows one country's panel in place of the income of all countries.
void ConnectUpgrades(WorldV3UpgradePanelView& panel, WorldV3ClaimPanelView& income, WorldV3MapController& map) {
  panel.SetPipCount(WorldV3EconomyController::maxCountryUpgradeCount);
  panel.NavigateClick.Add(&map, &WorldV3MapController::LookAfterNext);
  // The button only tells the map. The panel is hidden by the handler below, once the map reports
  // that no country is chosen.
  panel.CloseClick.Add(&map, [&map] { map.LookAfter(nullptr); });
  map.OwnCountryChange.Add(&panel, [&panel, &income](const WorldV3CountryModel* country, int direction) {
    // A swipe from one country to the next: the income is already hidden, so only the panel moves.
    // With direction 0 the change goes through the lines below.
    if (country && panel.IsShowing() && direction != 0) return panel.ShowBySwipe(*country, direction);
    // The income is toggled only when the panel appears or disappears, not on a change from one
    // country to another. IsShowing must be read before SetEnabled is called with the new state.
    if (panel.IsShowing() != (country != nullptr)) income.ToggleShow(!country, false);
    panel.SetEnabled(country != nullptr, false);
    if (country) panel.SetState(*country);
  });
}

void ConnectQuest(WorldV3StartQuestPanelView& panel, WorldV3MapController& map) {
  map.QuestClick.Add(&panel, [&panel](const WorldV3CountryModel&) { panel.Show(); });
  panel.CloseClick.Add(&panel, &WorldV3StartQuestPanelView::Hide);
  panel.StartClick.Add(&panel, [&panel, &map] {
    // Fetched before the panel hides. It may be null, and then the start button does no more than
    // close the panel.
    const WorldV3CountryModel* const country = WorldV3QuestController::QuestCountry();
    panel.Hide();
    if (country) map.FillCountryClick.Raise(*country, map.WorldOpenModel());
  });
}

void ConnectLog(WorldV3ActivityLogPanelView& panel, WorldV3MapController& map) {
  using Entries = WorldV3ActivityLogPanelView::Entries;
  map.ActivityLogOpen.Add(&panel, [&panel](const Entries& known, const Entries& news, bool isAutomaticPrompt) {
    // std::ranges::all_of is true for an empty range, so without the first test a log without news
    // would count as a series of prevented attacks.
    const bool isPrevented = !news.empty() && std::ranges::all_of(news, [](const WorldV3AttackLogEntryModel& entry) {
      return entry.type == WorldV3AttackLogEntryTypes::AttackGoldenShield;
    });
    panel.SetEnabled(true);
    panel.SetTitle(Say(!isAutomaticPrompt ? "ACTIVITY_LOG" : isPrevented ? "SHIELD_HOLDS" : "YOU_WERE_ATTACKED"));
    panel.SetEntries(known);
    // Three attacks that the golden shield stopped are animated as one entry. If only two of the
    // three were stopped, all three are animated.
    panel.AnimateNewEntries(news, isPrevented ? 1 : news.size());  // prevented attacks all look the same
  });
  map.ActivityLogClose.Add(&panel, [&panel] { panel.SetEnabled(false); });
  panel.CloseClick.Add(&panel, [&panel, &map] {
    panel.SetEnabled(false);
    map.OnActivityPanelCloseClicked();
  });
}
}  // namespace

void AddWorldMapPanels(Rect& area, WorldV3MapController& map) {
  Rect& header = area.AddPanel("Header", Layout::Fill());
  header.Object().Add<WorldV3HeaderView>();
  Picture& coins = AddCoinPurse(header, Layout::TopRight({290, 72}, {290, 80}));
  AddGemPurse(header, Layout::TopRight({220, 72}, {40, 80}));

  WorldV3GoldenShieldSmallView& badge = area.Object().Add<WorldV3GoldenShieldSmallView>();
  badge.timerText = AddPill(area, "Golden shield", Layout::TopLeft({236, 66}, {36, 320}), Hue::Mango, "glyphs/shield");
  // AddPill returns the label, so the whole pill, which has to be hidden with it, is reached as
  // the label's parent.
  badge.content = badge.timerText->Place().Parent()->Object();
  badge.content->FindBelow<Picture>()->SetTint(Color::Hex("F0950F"));  // to distinguish it from the blue shields

  WorldV3ClaimPanelView& income = AddClaimPanel(area);
  WorldV3UpgradePanelView& country = AddUpgradePanel(area);
  // Above everything else on the map.
  Rect& popups = area.FindAbove<Canvas>()->Place().Parent()->Object().AddChild("Popups").Add<Canvas>().SafeArea();
  // The popups' canvas is a sibling of the canvas that holds `area`, so switching the area off
  // doesn't hide them.
  AddBrokenShieldNote(popups);
  WorldV3StartQuestPanelView& quest = AddQuestPanel(popups);
  WorldV3ActivityLogPanelView& log = AddActivityLog(popups);
  income.purse = coins;
  income.coinsParticles = AddCurrencyFly(area);

  ConnectUpgrades(country, income, map);
  ConnectQuest(quest, map);
  ConnectLog(log, map);
  // The two popups come before the country panel, which lies beneath them.
  map.closeButtons = {log.closeButton, quest.closeButton, country.closeButton};
}

}  // namespace scenes
