#include <algorithm>
#include <utility>

#include "engine/scene/Template.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Group.h"
#include "game/parts/popups/BoundPopupView.h"
#include "game/parts/popups/GamePopupRequests.h"
#include "game/parts/popups/PopupContentScale.h"
#include "game/parts/widgets/Confetti.h"
#include "game/parts/widgets/CurrencyFlyFx.h"
#include "game/parts/widgets/RVLoadingSprite.h"
#include "game/run/ballskins/BallDresser.h"
#include "game/run/finish/ExoticLevelEndScreen.h"
#include "game/run/finish/NewWinPanel.h"
#include "scenes/PopupTemplates.h"
#include "scenes/kit/Kit.h"
#include "scenes/kit/Say.h"
#include "scenes/run/ball/BallSkins.h"
#include "scenes/run/ballskins/BallPictures.h"
#include "scenes/run/hud/Purse.h"
#include "scenes/run/missions/MissionWidget.h"

namespace scenes {
using namespace game;

namespace {
constexpr Vec2 frameSize = {960, 1650};  // the scaled content fits every screen
constexpr float missionTop = 10;

// The player's ball, in the colours of the won level.
class WinningBall : public Component {
 public:
  Ref<Picture> picture;

 private:
  void OnEnabled() override {
    const Ref<BallDresser> skins = BallDresser::Instance();
    const SkinData* const worn = skins ? skins->GetSkinData() : nullptr;
    if (!worn) return;
    const Template ball = BallAsPlayed(*worn);
    const bool isSame = std::exchange(shown_, ball) == ball;
    // Only a ball with its own colours looks the same after each level.
    if (isSame && ball == worn->meshSkinData.meshSkinPrefab) return;
    constexpr int pixels = 512;
    ShowBall(*picture, "winning ball", ball, pixels);
  }
  Template shown_;
};

void AddBall(NewWinPanel& panel, Rect& perfect) {
  constexpr float ball = 310;
  perfect.AddChild<Drawing>("Glow", Layout::Top({900, 900}, -180)).SetPainter([](Brush& brush, Vec2 size) {
    const Color light = Color::Hex("FFDFA8").WithAlpha(0.75f);
    brush.Box(size * 0.25f, size * 0.75f, {.top = light, .bottom = light, .rounding = size.x, .softness = 220});
  });
  kit::AddRays(perfect, Layout::Top({1900, 1900}, -680), 0.5f);
  const Vec2 top{0.5f, 1}, foot{0.5f, 0};  // the ball stands on the word, whatever the size of the ball
  Rect& trophy = perfect.AddPanel("Trophy", {top, top, foot, {0, -125 - ball}, {ball, ball}});
  trophy.AddChild<Drawing>("Light", Layout::Fill()).SetPainter([](Brush& brush, Vec2 size) {
    const Color light = Color::White.WithAlpha(0.7f);
    brush.Box(size * -0.05f, size * 1.05f, {.top = light, .bottom = light, .rounding = size.x, .softness = 90});
  });
  trophy.Object().Add<WinningBall>().picture = AddBallPicture(trophy, ball);
  Picture& crown = kit::AddPicture(trophy, "Crown", Layout::Center({200, 200}, {66, 168}), "icons/crown!");
  crown.Place().SetLocalRotation(Rotation::Euler(0, 0, -12));
  panel.trophy = trophy.Place();
}

// Prizes beside the ball after a bonus or boss level.
GameObject& AddPrizes(Rect& place, const char* name, const char* picture) {
  Rect& prizes = place.AddPanel(name, Layout::Top({900, 180}, 185));
  float turn = 12;
  for (const float x : {-330.0f, 330.0f}) {
    Picture& prize = kit::AddPicture(prizes, "Prize", Layout::Center({180, 180}, {x, 0}), picture);
    prize.Place().SetLocalRotation(Rotation::Euler(0, 0, std::exchange(turn, -12)));
  }
  prizes.AddChild<Confetti>("Confetti", Layout::Center({10, 10}, {0, 200})).count = 90;
  prizes.Object().SetActive(false);
  return prizes.Object();
}

void AddExoticEnd(Rect& perfect) {
  Rect& place = perfect.AddPanel("Exotic end", Layout::Fill());
  ExoticLevelEndScreen& end = place.Object().Add<ExoticLevelEndScreen>();
  end.bonusEndScreen = AddPrizes(place, "Bonus end", "icons/wrapped-gift!");
  end.bossEndScreen = AddPrizes(place, "Boss end", "icons/crossed-swords!");
  end.exoticLevelWonSound = SagaMapSoundEffectType::BigStar;
}

Rect& AddScorePanel(NewWinPanel& panel, Rect& frame) {
  Rect& score = kit::AddPanel(frame, "Score", Layout::Top({840, 540}, 690), "");
  const Vec2 top{0.5f, 1};
  Rect& ribbon = score.AddPanel("Ribbon", {top, top, {0.5f, 0.5f}, {}, {400, 104}});
  kit::AddGround(ribbon, [](Brush& brush, Vec2 size) { Moulded(brush).Ribbon({}, size, Hue::Coral); });
  panel.levelText = kit::AddText(ribbon, "Level", Layout::Fill(20), kit::Title(54, Hue::Coral));
  panel.scoreTitle =
      kit::AddText(score, "Word", Layout::Top({500, 50}, 82), kit::Grouped(kit::Plain(38)), "", kit::Muted);
  const TextStyle digits = kit::Grouped(kit::Number());
  panel.scoreText = kit::AddText(score, "Digits", Layout::Top({700, 150}, 130), digits, "", kit::NumberTop);

  Rect& best = score.AddPanel("Best", Layout::Top({210, 80}, 30));  // beside the ribbon, above the digits
  best.SetPosition({318, -30});
  best.Place().SetLocalRotation(Rotation::Euler(0, 0, -6));
  kit::AddGround(best, [](Brush& brush, Vec2 size) { Moulded(brush).Ribbon({}, size, Hue::Lagoon); });
  panel.highScoreLabel = best.Object();
  panel.beatsOlderRecordsOnly = true;
  panel.highScoreText =
      kit::AddText(best, "Text", Layout::Fill(16), kit::Title(40, Hue::Lagoon), Say("NEW_BEST"), Color::Hex("FFF3B0"));
  return score;
}

// The part that sinks when the button is pressed.
Rect& ContentOf(const Button& button) {
  const Transform& body = *button.Place().Children().back();
  return *body.Children().back()->Get<Rect>();
}

void AddButtons(NewWinPanel& panel, Rect& frame) {
  Button& video = kit::AddButton(frame, "Double", Layout::Top({720, 172}, 1254), Hue::Grape, "", "");
  Rect& face = ContentOf(video);
  RVLoadingSprite& loading = video.Object().Add<RVLoadingSprite>();
  loading.colorOnGrey = kit::Soft;
  loading.defaultImage =
      kit::AddPicture(face, "Clapper", Layout::Center({116, 116}, {-250, 0}), "icons/clapper-board!");
  kit::AddText(face, "Times", Layout::Center({160, 120}, {-110, 0}), kit::Title(100, Hue::Grape), "x2");
  panel.rvCoinText = kit::AddPurse(face, "Coins", Layout::Center({270, 92}, {170, 0}), "icons/coin");
  panel.rvButton = video;
  panel.nextButton = kit::AddButton(frame, "Next", Layout::Top({470, 150}, 1480), Hue::Mango, Say("NEXT"));
}

// Keeps wallet and buttons at the edges of the screen. The wallet is above the mission, or below a mission at the top.
// NEXT has the same place as in the league popup that follows, so that quick taps do not hit the video button of that
// popup.
class EdgePlaces : public Element {
 public:
  Ref<Rect> wallet, buttons;

 private:
  void Arranges(Vec2 size) override {
    constexpr float belowNext = 20, belowNextOfClimb = 92;
    const float edge = (size.y - frameSize.y) / 2, mission = edge + missionTop, above = mission - 84;
    wallet->SetPosition({-40, above < 10 ? -mission - 218 : -std::clamp(above - 16, 10.0f, 60.0f)});
    buttons->SetPosition({0, std::min(belowNextOfClimb - belowNext - edge, 0.0f)});
  }
};

void AddWallet(NewWinPanel& panel, Rect& content, Rect& buttons) {
  panel.walletText = kit::AddPurse(content, "Wallet", Layout::TopRight({290, 72}, {}), "icons/coin");
  Rect& purse = *panel.walletText->Place().Parent()->Get<Rect>();
  EdgePlaces& places = content.Object().Add<EdgePlaces>();
  places.wallet = purse;
  places.buttons = buttons;
  panel.wallet = purse.Object();
  panel.walletIcon = purse.Object().FindBelow<Picture>()->Area();
  panel.coinFly = AddCurrencyFly(content);
  panel.coinFly->defaultConfig.emitDuration = 0.2f;
  panel.coinFly->defaultConfig.lifetime = {0.5f, 0.65f};
}

// A button that covers the screen.
Button& AddSkipArea(Rect& parent, const char* name) { return parent.AddChild<Button>(name, Layout::Fill(-600)); }

void AddConfetti(NewWinPanel& panel, Rect& content, int count) {
  Confetti& confetti = content.AddChild<Confetti>("Confetti", Layout::Center({10, 10}, {0, 300}));
  confetti.count = count;
  panel.confetti.emplace_back(confetti);
}

void Build(GameObject& object) {
  PopupContentScale& scale = object.Add<PopupContentScale>();
  scale.matchWidthOrHeight = 0.3f;  // so that the growing score fits on the narrowest screens
  scale.leastHeight = frameSize.y;
  object.Add<Group>();
  Rect& content = scale.Area().AddPanel("Content", Layout::Fill());
  scale.content = content;
  content.Object().Add<Group>();
  NewWinPanel& panel = content.Object().Add<NewWinPanel>();
  AddConfetti(panel, content, 110);
  Rect& frame = content.AddPanel("Frame", Layout::Center(frameSize));

  Rect& title = frame.AddPanel("Title phase", Layout::Fill());
  panel.titlePhase = title.Object();
  panel.skipButton = AddSkipArea(title, "Skip title");
  TextStyle large = kit::Gold(190);
  large.arch = 2100;
  panel.title =
      kit::AddText(title, "Title", Layout::Center({880, 300}, {0, 160}), large, Say("WELL_DONE"), kit::GoldTop).Place();
  panel.skipHint = kit::AddText(title, "Hint", Layout::Bottom({800, 70}, 60), kit::Title(44), Say("TAP_TO_SKIP"));

  Rect& reward = frame.AddPanel("Reward phase", Layout::Fill());
  panel.rewardPhase = reward.Object();
  Rect& perfect = reward.AddPanel("Perfect", Layout::Fill());
  panel.perfectPanel = perfect.Object();
  AddBall(panel, perfect);
  AddExoticEnd(perfect);
  panel.praiseText = kit::AddText(perfect, "Word", Layout::Top({780, 230}, 424), large, "", kit::GoldTop);
  Rect& score = AddScorePanel(panel, reward);
  panel.scorePanel = score.Object();
  panel.coinText = kit::AddCoinPrize(score, Layout::Bottom({720, 190}, 54));
  panel.coinGroup = panel.coinText->Place().Parent()->Get<Rect>();
  panel.coinPileImage = panel.coinGroup->Object().FindAllBelow<Picture>().back();
  panel.missionPileSprite = "icons/money-bag!";
  panel.coinFormat = "+{}";
  panel.scoreCountTime = 1.2f;
  panel.waitsForShop = true;
  SingularMissionProgressView& mission = AddMissionWidget(reward, Layout::Top({900, 150}, missionTop));
  mission.isWinScreenCopy = true;
  panel.missionView = mission;
  panel.missionSlideOffset = 1100;
  panel.missionCoinGroupShift = 0;  // the ball moves instead
  Rect& buttons = reward.AddPanel("Buttons", Layout::Fill());
  AddButtons(panel, buttons);
  panel.rewardSkipButton = AddSkipArea(reward, "Skip reward");

  AddConfetti(panel, content, 50);
  AddWallet(panel, content, buttons);
  object.Add<BoundPopupView>().backButton = panel.nextButton;
}
}  // namespace

void AddWinPopup(Templates& templates) { templates.Add(GamePopupRequests::WinFlow, Build); }

}  // namespace scenes
