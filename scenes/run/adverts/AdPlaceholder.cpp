#include <utility>

#include "engine/input/Input.h"
#include "engine/platform/AppEvents.h"
#include "engine/platform/Clock.h"
#include "engine/render/Graphics.h"
#include "engine/scene/GameObject.h"
#include "engine/scene/Scene.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Group.h"
#include "game/common/Game.h"
#include "game/common/helpers/Orders.h"
#include "game/run/adverts/VortelAdsManager.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/adverts/AdvertTemplates.h"
#include "sdk/ads/AdScreen.h"
#include "sdk/ads/MorvikAds.h"

namespace scenes {
using namespace game;

namespace {
constexpr float dissolveSeconds = 0.2f;

class AdPlaceholder : public Component, public sdk::AdScreen {
 public:
  Ref<GameObject> advert, banner, waiting, owed;
  Ref<Label> kind, hint, waitingHint, owedHint;
  Ref<Slider> progress;

  void ShowAd(sdk::AdFormat format, const std::string&, std::function<void(bool)> closed) override {
    const bool isVideo = format == sdk::AdFormat::RewardedVideo;
    closed_ = std::move(closed);
    end_ = Clock::RealTime() + (length_ = isVideo ? 5 : 3);
    kind->SetText(Say(isVideo ? "SKINS_RV" : "ADVERT"));
    hint->SetText(Say(isVideo ? "ADVERT_VIDEO_HINT" : "ADVERT_HINT"));
    Graphics::Dissolve(dissolveSeconds);
    advert->SetActive(true);
  }
  bool IsShowing() const override { return closed_ != nullptr; }
  void ShowWaiting(std::function<void()> stopped) override {
    stopped_ = std::move(stopped);
    waitingHint->SetText(Say("LOADING"));
    Graphics::Dissolve(dissolveSeconds);
    waiting->SetActive(true);
  }
  void HideWaiting() override {
    stopped_ = nullptr;
    Uncover();
  }
  void ShowOwed() override {
    owedHint->SetText(Say("ADVERT_OWED"));
    owed->SetActive(true);
    kit::PopIn(*owed->Get<Rect>());
    owedUntil_ = Clock::RealTime() + 4;
  }
  void ShowBanner(std::function<void()> clicked) override {
    bannerClicked_ = std::move(clicked);
    banner->SetActive(true);
  }
  void HideBanner() override { banner->SetActive(false); }

  void CloseEarly() { Close(false); }
  void StopWaiting() {
    const auto stopped = std::exchange(stopped_, nullptr);
    Uncover();
    if (stopped) stopped();
  }
  void ClickBanner() {
    if (bannerClicked_) bannerClicked_();
  }

 private:
  void OnCreated() override {
    sdk::AdScreen::Current = this;
    AppEvents::Frame.Add(this, &AdPlaceholder::HearBackKey);
  }
  void OnDestroyed() override { sdk::AdScreen::Current = nullptr; }
  void OnFrame() override {
    if (owedUntil_ > 0 && Clock::RealTime() > owedUntil_) {
      owedUntil_ = 0;
      Sequence()
          .Then(owed->Get<Group>()->FadeTo(0, 0.25f))
          .Call([note = owed] { note->SetActive(false); })
          .InRealTime()
          .Play(owed->Get<Rect>());
    }
    if (!closed_) return;
    const double left = end_ - Clock::RealTime();
    progress->SetValue(static_cast<float>(1 - left / length_));
    if (left <= 0) Close(true);
  }
  // The back key closes nothing below an advert, or while the player waits for a video.
  void HearBackKey() {
    const bool isBusy = closed_ || stopped_ || sdk::MorvikAds::RewardedVideo::IsUnderWay();
    if (isBusy && Input::TakeBackPress() && stopped_ && !closed_) StopWaiting();
  }
  void Uncover() {
    if (!waiting || !waiting->IsActive()) return;
    if (!closed_) Graphics::Dissolve(dissolveSeconds);
    waiting->SetActive(false);
  }
  void Close(bool watched) {
    if (!closed_) return;
    Graphics::Dissolve(dissolveSeconds);
    advert->SetActive(false);
    std::exchange(closed_, nullptr)(watched);
  }

  std::function<void(bool)> closed_;
  std::function<void()> bannerClicked_, stopped_;
  double end_ = 0, length_ = 1, owedUntil_ = 0;
};

void AddAdvert(Rect& screen, AdPlaceholder& placeholder) {
  Drawing& advert = screen.AddChild<Drawing>("Advert", Layout::Fill());
  advert.SetPainter([](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::Hex("2E1C7A"), .bottom = Color::Hex("7442F0")});
  });
  advert.SetTakesTouches(true);
  advert.Object().SetActive(false);
  placeholder.advert = advert.Object();
  Rect& area = advert.Area();
  kit::AddPicture(area, "Rays", Layout::Center({1500, 1500}, {0, 120}), "sprites/rays")
      .SetColor(Color::White.WithAlpha(0.15f));
  kit::AddPicture(area, "Picture", Layout::Center({420, 420}, {0, 120}), "icons/television");
  placeholder.kind = kit::AddText(area, "Kind", Layout::Center({1000, 180}, {0, 480}), kit::Title(130));
  placeholder.hint = kit::AddText(area, "Hint", Layout::Center({960, 80}, {0, -190}), kit::Title(44));
  placeholder.progress = kit::AddBar(area, "Progress", Layout::Center({800, 60}, {0, -320}));
  kit::AddRoundButton(area, "CloseAdvert", Layout::TopRight({112, 112}, {40, 180}), Hue::Milk, "glyphs/x")
      .Clicked.Add(&placeholder, &AdPlaceholder::CloseEarly);
}

void AddWaiting(Rect& screen, AdPlaceholder& placeholder) {
  Picture& cover = screen.AddChild<Picture>("VideoOnItsWay", Layout::Fill());
  cover.SetColor(Color::Black.WithAlpha(0.75f));
  cover.SetTakesTouches(true);
  cover.Object().SetActive(false);
  placeholder.waiting = cover.Object();
  // Hides the loading text of the screen below.
  Drawing& card = cover.Area().AddChild<Drawing>("Card", Layout::Center({720, 580}, {0, 30}));
  card.SetPainter([](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::Hex("2E1C7A"), .bottom = Color::Hex("7442F0"), .rounding = 72});
  });
  kit::Breathe(kit::AddPicture(cover.Area(), "Picture", Layout::Center({300, 300}, {0, 110}), "icons/television"),
               1.08f, 0.6f);
  placeholder.waitingHint = kit::AddText(cover.Area(), "Hint", Layout::Center({660, 120}, {0, -150}), kit::Title(64));
  kit::AddRoundButton(cover.Area(), "StopWaiting", Layout::TopRight({112, 112}, {40, 180}), Hue::Milk, "glyphs/x")
      .Clicked.Add(&placeholder, &AdPlaceholder::StopWaiting);
}

void AddOwed(Rect& screen, AdPlaceholder& placeholder) {
  Drawing& note = screen.AddChild<Drawing>("VideoOwed", Layout::Top({980, 130}, 100));
  note.SetPainter([](Brush& brush, Vec2 size) {
    brush.Box({}, size, {.top = Color::Hex("2E1C7A"), .bottom = Color::Hex("7442F0"), .rounding = 50});
  });
  note.Object().SetActive(false);
  placeholder.owed = note.Object();
  placeholder.owedHint = kit::AddText(note.Area(), "Hint", Layout::Fill(30), kit::Title(40));
}

void AddBanner(Rect& screen, AdPlaceholder& placeholder) {
  Picture& banner = screen.AddChild<Picture>("Banner", Layout::Bottom({1080, VortelAdsManager::bannerHeight}, 0));
  banner.SetColor(kit::Ink);
  banner.Object().SetActive(false);
  banner.Object().Add<Button>().Clicked.Add(&placeholder, &AdPlaceholder::ClickBanner);
  kit::AddText(banner.Area(), "Text", Layout::Fill(), kit::Title(48), "BANNER");
  placeholder.banner = banner.Object();
}

}  // namespace

void AddAdPlaceholder(Scene& scene) {
  GameObject& object = scene.AddObject("Adverts");
  object.KeepBetweenScenes();
  Canvas& canvas = object.Add<Canvas>();
  canvas.SetOrder(CanvasOrder::Adverts);
  AdPlaceholder& placeholder = object.Add<AdPlaceholder>();
  AddBanner(canvas.Area(), placeholder);
  AddWaiting(canvas.Area(), placeholder);
  AddAdvert(canvas.Area(), placeholder);
  AddOwed(canvas.Area(), placeholder);
}

}  // namespace scenes
