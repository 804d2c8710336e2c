#include "scenes/startup/AdPlaceholder.h"

#include <utility>

#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "game/flow/GamePause.h"
#include "scenes/kit/Kit.h"
#include "sdk/ads/SimulatedAds.h"

namespace scenes {
using namespace base;
using namespace engine;
using game::GamePause;

namespace {
constexpr float length = 3;  // seconds

class AdPlaceholder : public Component, public sdk::AdScreen {
 public:
  Ref<GameObject> screen;
  Ref<Label> kind;
  Ref<Picture> progress;

  void ShowAd(sdk::AdFormat format, const std::string&, std::function<void(bool watched)> closed) override {
    if (IsShowing()) return closed(false);
    closed_ = std::move(closed);
    kind->SetText(format == sdk::AdFormat::RewardedVideo ? "Watch it for your reward" : "The game goes on in a moment");
    screen->SetActive(true);
    GamePause::Hold(GamePause::Reason::Advert);
    progress->SetFill(0);
    Sequence advert;
    advert.Then(progress->FillTo(1, length).Ease(Ease::Linear)).Call([this] { End(true); });
    advert.InRealTime().Play(this);
  }
  bool IsShowing() const override { return closed_ != nullptr; }
  void Close() { End(false); }

 private:
  void OnCreated() override { sdk::SimulatedAds::SetScreen(this); }
  void OnDestroyed() override { sdk::SimulatedAds::SetScreen(nullptr); }

  void End(bool watched) {
    if (!IsShowing()) return;
    StopTweens(this);
    screen->SetActive(false);
    GamePause::Release(GamePause::Reason::Advert);
    std::exchange(closed_, nullptr)(watched);
  }

  std::function<void(bool)> closed_;
};
}  // namespace

void AddAdPlaceholder(Scene& scene) {
  GameObject& object = scene.AddObject("Adverts");
  object.KeepBetweenScenes();
  AdPlaceholder& adverts = object.Add<AdPlaceholder>();
  GameObject& screen = object.AddChild("Screen");
  adverts.screen = screen;
  Canvas& canvas = screen.Add<Canvas>();
  canvas.SetOrder(5000);
  Picture& cover = canvas.Area().AddChild<Picture>("Cover", Layout::Fill());
  cover.SetColor(kit::Ink);
  cover.SetTakesTouches(true);
  Rect& area = canvas.SafeArea();
  kit::AddPicture(area, "Clapper", Layout::Center({300, 300}, {0, 330}), "icons/clapper-board!");
  kit::AddText(area, "Title", Layout::Center({900, 180}, {0, 60}), kit::Title(130), "ADVERT");
  adverts.kind = kit::AddText(area, "Kind", Layout::Center({900, 70}, {0, -70}), kit::Note(46));
  Picture& track = area.AddChild<Picture>("Track", Layout::Center({720, 42}, {0, -200}));
  track.SetColor(Color::Black.WithAlpha(0.35f));
  track.SetRounding(21);
  Picture& progress = track.Area().AddChild<Picture>("Progress", Layout::Fill(6));
  progress.SetColor(Hue::Mango.top);
  progress.SetRounding(15);
  adverts.progress = progress;
  kit::AddRoundButton(area, "Close", Layout::TopRight({112, 112}, {40, 60}), Hue::Coral, "glyphs/x")
      .Clicked.Add(&adverts, &AdPlaceholder::Close);
  screen.SetActive(false);
}

}  // namespace scenes
